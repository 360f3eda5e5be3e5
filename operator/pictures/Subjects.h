#pragma once
#include <filesystem>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/Json.h"
#include "operator/pictures/Colour.h"

enum class PictureKind { Card, Logo, Avatar, Background, CardBack, Sleeve, Taunt, Banner, Icon, Other };

// What a picture shows.
struct Subject {
  PictureKind kind = PictureKind::Other;
  std::string album;  // or another landscape
  Colour colour;
  std::string drawing;
  int splendour = 0;         // 0 for common cards to 4 for the rarest
  std::string scenery = {};  // its own; else the album's
};

// Finds what a picture's key means: a card's, collection's or cosmetic's code, or one with the kind before
// it ("sleeve_SEA", "banner_summer_event"). Any other key gets something of its own all the same.
class Subjects {
 public:
  Subjects(const std::filesystem::path& words, const std::filesystem::path& content);
  Subject Find(const std::string& key) const;

 private:
  std::unordered_map<std::string, std::string> drawingOf;
  std::unordered_map<std::string, Subject> known;  // by key in lower case
  std::vector<Subject> albums;
  std::vector<Subject> faces;  // all avatars

  void AddContent(const std::filesystem::path& content);
  void Add(const std::string& key, Subject subject);
  std::string DrawingFor(const std::string& name, const std::vector<std::string>& fallbacks) const;
  const Subject& AlbumFor(const std::string& name, size_t otherwise) const;
  Subject Invent(PictureKind kind, const std::string& name) const;
};
