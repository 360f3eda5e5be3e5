#pragma once
#include <filesystem>
#include <string>

#include "engine/data/Random.h"
#include "operator/Message.h"
#include "operator/pictures/Drawings.h"
#include "operator/pictures/Subjects.h"

// A picture for any key: a file in content/pictures/ when there is one ("<key>.png", "/" as "_"), else one
// drawn from what the key means. Keys that end in "_r" or "_q" get it small and tiny.
class Pictures {
 public:
  // The operator's folder.
  explicit Pictures(const std::filesystem::path& files);
  Response Find(const std::string& key) const;

 private:
  std::filesystem::path pictures;
  Drawings drawings;
  Subjects subjects;

  std::optional<Response> FindFile(const std::string& key) const;
  std::string Draw(const std::string& key, double scale) const;
  std::string DrawNews(const std::string& key, double scale) const;
  std::string DrawTier(const std::string& key, double scale) const;
  void DrawScenery(SvgCanvas& canvas, const Subject& subject, Random& random) const;
  void DrawScene(SvgCanvas& canvas, const Subject& subject, Random& random) const;
  void DrawCard(SvgCanvas& canvas, const Subject& subject, Random& random) const;
  void DrawMedal(SvgCanvas& canvas, const Subject& subject) const;
  void DrawPattern(SvgCanvas& canvas, const Subject& subject) const;
};
