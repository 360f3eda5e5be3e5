#include "operator/pictures/Pictures.h"

#include <gtest/gtest.h>

#include <pugixml.hpp>

#include "engine/data/Files.h"
#include "engine/data/Records.h"
#include "operator/TestOperator.h"
#include "operator/pictures/Subjects.h"

namespace {

const std::filesystem::path files = ProjectRoot() / "operator";

int WidthOf(const Response& picture) {
  pugi::xml_document document;
  EXPECT_TRUE(document.load_string(picture.body.c_str())) << picture.body.substr(0, 200);
  return document.child("svg").attribute("width").as_int();
}

bool StandsSomewhere(const Subject& subject) {
  return std::filesystem::exists(files / "pictures/scenery" / (subject.album + "1.svg"));
}

TEST(Pictures, DrawsEveryCardAndAnythingElse) {
  const Pictures pictures(files);
  const Subjects subjects(files / "pictures/subjects.txt", files / "content");
  for (const auto& file : std::filesystem::directory_iterator(files / "content/cards")) {
    const Json collection = ParseJson(ReadFile(file.path()));
    for (const Json& card : collection.at("cards")) {
      const std::string code = ValueOr(card, "code", "");
      EXPECT_EQ(WidthOf(pictures.Find(code)), 975) << card;
      EXPECT_TRUE(StandsSomewhere(subjects.Find(code))) << card;
    }
  }
  EXPECT_GT(WidthOf(pictures.Find("news_" + std::string(300, 'x') + "_" + std::string(300, 'x'))), 0);
  for (const char* key : {"", "_", "_r", "x", "pack_SEA", "card_back_", "avatar/no such one.png", "tier_",
                          "tier_x_../gold", "../../main.cpp", "\xff<&\"", "0f3a9b5577e1c2"})
    EXPECT_GT(WidthOf(pictures.Find(key)), 0) << key;
}

TEST(Pictures, GivesEveryAvatarAFace) {
  const Subjects subjects(files / "pictures/subjects.txt", files / "content");
  std::set<std::string> faces;
  for (const Json& cosmetic : ParseJson(ReadFile(files / "content/cosmetics.json"))) {
    if (ValueOr(cosmetic, "type", "") != "avatar") continue;
    const Subject subject = subjects.Find(ValueOr(cosmetic, "key", ""));
    faces.insert(subject.drawing);
    EXPECT_TRUE(StandsSomewhere(subject)) << cosmetic;
  }
  for (int number = 1; number <= 55; ++number) {
    const std::string key = fmt::format("avatar/av_{:02}.png", number);
    EXPECT_TRUE(faces.contains(subjects.Find(key).drawing)) << key;
  }
}

TEST(Pictures, TellCollectionsApart) {
  const TestOperator test;
  const Subjects subjects(files / "pictures/subjects.txt", files / "content");
  std::set<std::string> drawings;
  for (const auto& collection : test.host.catalogue->Collections()) {
    const Json assets = test.host.catalogue->Record(*collection, "en")[5];
    EXPECT_TRUE(drawings.insert(subjects.Find(assets["team_logo"]).drawing).second) << collection->code;
  }
}

TEST(Pictures, TellFreeSleevesApart) {
  const Subjects subjects(files / "pictures/subjects.txt", files / "content");
  std::set<std::string> drawings;
  for (const char* sleeve : {"Standard", "Ocean", "Forest", "Sunset", "Night"})
    drawings.insert(subjects.Find(fmt::format("deck_sleeve_images/{}DeckImage_3.png", sleeve)).drawing);
  EXPECT_EQ(drawings.size(), 5);
}

TEST(Pictures, ShowNothingOldOnABackgroundThatIsChosen) {
  const Pictures pictures(files);
  std::set<std::string> known;
  const auto isNew = [&](const std::string& key) {
    pugi::xml_document document;
    document.load_string(pictures.Find(key).body.c_str());
    std::set<std::string> shapes;
    for (const auto& shape : document.select_nodes("//path/@d")) shapes.insert(shape.attribute().value());
    known.merge(shapes);
    return shapes.empty();
  };
  for (int number = 1; number <= 9; ++number) EXPECT_TRUE(isNew(fmt::format("bg_images/{}.jpg", number)));
  for (const Json& cosmetic : ParseJson(ReadFile(files / "content/cosmetics.json"))) {
    if (cosmetic["type"] != "background") continue;
    const std::string key = cosmetic["key"];
    EXPECT_TRUE(isNew(key)) << key;
  }
}

TEST(Pictures, ComeInSizes) {
  TestOperator test;
  const Response whole = test.Ask("GET", "cdn/filekey/CL/OW/NFISH");
  EXPECT_EQ(whole.contentType, "image/svg+xml");
  EXPECT_EQ(WidthOf(whole), 975);
  EXPECT_EQ(WidthOf(test.Ask("GET", "cdn/filekey/CL/OW/NFISH_r")), 390);
  EXPECT_EQ(WidthOf(test.Ask("GET", "cdn/filekey/CL/OW/NFISH_q")), 162);
  EXPECT_EQ(WidthOf(test.Ask("GET", "cdn/deck_sleeve_images/Any_3_q.png")), 160);
  EXPECT_EQ(test.Ask("GET", "cdn/filekey/CL/OW/NFISH").body, whole.body);
}

}  // namespace
