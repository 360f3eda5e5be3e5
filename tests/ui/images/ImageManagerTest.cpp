#include "ui/images/ImageManager.h"

#include "app/AppStaticData.h"
#include "engine/data/Files.h"
#include "engine/draw/Pictures.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Templates.h"
#include "services/TestWorld.h"
#include "social/avatars/AvatarHelper.h"
#include "store/shop/ProductImage.h"
#include "ui/images/TarvoRawImage.h"

namespace {

struct ImageManagerTest : testing::Test, TestWorld {
  ImageManagerTest() {
    InstallPlatform();
    AppStaticData::Get().configuration.cdnPath = services->network->Address() + "cdn";
  }
  TarvoRawImage& MakeView() { return world->Root().AddChild("view").Add<TarvoRawImage>(); }
  std::filesystem::path FileOf(const std::string& key) const { return folder.path / "game/images" / key; }
  void WaitForAll() {
    WaitUntil([] { return ImageManager::Instance()->Loading() == 0; });
  }
};

TEST_F(ImageManagerTest, APictureIsFetchedOnceAndSharedByAllViewsOfItsKey) {
  TarvoRawImage &one = MakeView(), &other = MakeView();
  int answers = 0;
  ImageManager::LoadImageForKey("CLOWNFISH_q", &one, [&](const TexturePtr& texture) {
    EXPECT_TRUE(texture);
    ++answers;
  });
  ImageManager::LoadImageForKey("CLOWNFISH_q", &other);
  WaitForAll();
  EXPECT_EQ(answers, 1);
  ASSERT_TRUE(one.ShownTexture());
  EXPECT_EQ(one.ShownTexture(), other.ShownTexture());
  EXPECT_EQ(one.fileKey, "CLOWNFISH_q");

  ImageManager::Instance()->WaitUntilSaved();  // its thread held the picture too
  SharedTextures& textures = ImageManager::Instance()->textures;
  const long shared = textures.Count("CLOWNFISH_q");
  one.RemoveTexture();
  EXPECT_LT(textures.Count("CLOWNFISH_q"), shared);
  EXPECT_TRUE(other.ShownTexture());
  other.object().Destroy();
  world->Step(0.1);
  ImageManager::Instance()->WaitUntilSaved();
  EXPECT_EQ(textures.Count("CLOWNFISH_q"), 0);

  // From the disk, without a network.
  world->lowMemory();
  services->network->faults.offline = true;
  ImageManager::LoadImageForKey("CLOWNFISH_q", &one);
  WaitForAll();
  EXPECT_TRUE(one.ShownTexture());
}

TEST_F(ImageManagerTest, NoPicture) {
  TarvoRawImage& view = MakeView();
  int answers = 0;
  const auto none = [&](const TexturePtr& texture) {
    EXPECT_FALSE(texture);
    ++answers;
  };
  for (const char* key : {"", "_r", "_q"}) EXPECT_FALSE(ImageManager::LoadImageForKey(key, &view, none));
  EXPECT_EQ(answers, 3);
  services->network->faults.offline = true;
  ImageManager::LoadImageForKey("OCTOPUS", &view, none);
  WaitForAll();
  EXPECT_EQ(answers, 4);
  EXPECT_FALSE(ImageLoader::filekeysSaving.Contains(FileOf("OCTOPUS")));
}

TEST_F(ImageManagerTest, WhatDidntComeIsAskedForAgain) {
  TarvoRawImage &view = MakeView(), &reused = MakeView();
  bool heard = false;
  services->network->faults.offline = true;
  for (TarvoRawImage* each : {&view, &reused})
    ImageManager::LoadImageForKey("OCTOPUS", each,
                                  [&](const TexturePtr& texture) { heard = texture != nullptr; });
  WaitForAll();
  EXPECT_FALSE(view.ShownTexture());
  reused.LoadTextureResource("Sprites/Currency/0");
  services->network->faults.offline = false;
  WaitUntil([&] { return view.ShownTexture() != nullptr; });
  EXPECT_TRUE(heard);
  EXPECT_FALSE(reused.ShownTexture());
}

TEST_F(ImageManagerTest, AReusedViewShowsNothingOfBefore) {
  const auto sizeOf = [&](const char* sprite) { return world->Get<Sprites>().Find(sprite)->size; };
  const Vec2 coin = sizeOf("Currency/0"), wheel = sizeOf("Rewards/goldSpinnerV2");
  Image& plain = world->Root().AddChild("plain").Add<Image>();
  TarvoRawImage &raw = MakeView(), &withStandIn = MakeView();
  withStandIn.standIn = "Rewards/goldSpinnerV2";
  for (const auto& [view, nothing] :
       {std::pair<Image*, Vec2>(&plain, {}), {&raw, {}}, {&withStandIn, wheel}}) {
    StoreImage::Show(*view, "OCTOPUS");
    WaitForAll();
    const Vec2 picture = view->NaturalSize();
    for (const char* next : {"CLOWNFISH", ""}) {
      StoreImage::Show(*view, "Sprites/Currency/0");
      EXPECT_EQ(view->NaturalSize(), coin) << next;
      ImageManager::LoadImageForKey(next, view);
      EXPECT_EQ(view->NaturalSize(), nothing) << next;
      StoreImage::Show(*view, "OCTOPUS");
      EXPECT_EQ(view->NaturalSize(), picture) << "it is in memory";
      ImageManager::LoadImageForKey(next, view);
      EXPECT_EQ(view->NaturalSize(), nothing) << next;
    }
  }
}

TEST_F(ImageManagerTest, APlayerWithoutAnAvatarGetsNobodyElses) {
  Object& face = Templates::Create("Battle/Avatar", world->Root());
  AvatarHelper& avatar = *face.Get<AvatarHelper>();
  services->network->faults = {.delay = 1, .only = "filekey"};
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"fk_OCTOPUS", [&] { avatar.LoadAvatarForBot(""); }},
      {"fk_CLOWNFISH", [&] { avatar.LoadAvatarForUser("nobody"); }},
  };
  for (const auto& [former, showNext] : cases) {
    avatar.LoadAvatarForBot(former);
    world->Step(0.1);
    showNext();
    WaitForAll();
    EXPECT_FALSE(face.Find("avatarImage")->ActiveSelf()) << former;
  }
}

TEST_F(ImageManagerTest, ALateAnswerLeavesAViewAloneThatShowsSomethingElse) {
  TarvoRawImage &reused = MakeView(), &cleared = MakeView(), &given = MakeView();
  Image& plain = world->Root().AddChild("plain").Add<Image>();
  bool late = false;
  services->network->faults = {.delay = 2, .only = "OP/US"};  // OCTOPUS
  for (Image* view : std::initializer_list<Image*>{&reused, &cleared, &given, &plain})
    ImageManager::LoadImageForKey("OCTOPUS", view, [&](const TexturePtr&) { late = true; });
  world->Step(0.1);
  ImageManager::LoadImageForKey("CLOWNFISH", &reused);
  cleared.RemoveTexture();
  given.LoadTextureResource("Sprites/Currency/0");
  plain.SetSprite("Currency/4000");
  WaitForAll();
  EXPECT_EQ(reused.fileKey, "CLOWNFISH");
  EXPECT_FALSE(cleared.ShownTexture());
  EXPECT_FALSE(given.ShownTexture());
  EXPECT_EQ(plain.NaturalSize(), world->Get<Sprites>().Find("Currency/4000")->size);
  EXPECT_FALSE(late);
}

TEST_F(ImageManagerTest, AnAnswerMayAskForAnotherPictureInAViewThatWaitsToo) {
  TarvoRawImage &first = MakeView(), &second = MakeView();
  ImageManager::LoadImageForKey(
      "OCTOPUS", &first, [&](const TexturePtr&) { ImageManager::LoadImageForKey("CLOWNFISH", &second); });
  ImageManager::LoadImageForKey("OCTOPUS", &second);
  WaitForAll();
  EXPECT_EQ(first.fileKey, "OCTOPUS");
  EXPECT_EQ(second.fileKey, "CLOWNFISH");
}

TEST_F(ImageManagerTest, AHalfWrittenFileIsFetchedAgain) {
  TarvoRawImage& view = MakeView();
  WriteFile(FileOf("OCTOPUS_q"), "\x89PNG\r\n\x1a\n");
  ImageManager::LoadImageForKey("OCTOPUS_q", &view);
  WaitForAll();
  EXPECT_TRUE(view.ShownTexture());
  ImageManager::Instance()->WaitUntilSaved();
  EXPECT_TRUE(LoadPicture(FileOf("OCTOPUS_q").string()));
}

TEST_F(ImageManagerTest, APictureThatWasDrawnAnewComesOnceForTheNextTime) {
  bool known = false;
  services->remoteSettings.Fetch(0, [&](bool) { known = true; });
  WaitUntil([&] { return known; });
  const std::filesystem::path file = FileOf("OCTOPUS_q");
  TarvoRawImage& view = MakeView();
  const auto widthShown = [&] {
    view.RemoveTexture();
    world->lowMemory();
    ImageManager::LoadImageForKey("OCTOPUS_q", &view);
    WaitForAll();
    ImageManager::Instance()->WaitUntilSaved();
    return view.NaturalSize().x;
  };
  SavePng(file.string(), Texture(1, 1));
  std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) - std::chrono::years(9));
  EXPECT_EQ(widthShown(), 1) << "rather than none while the new one is on its way";
  EXPECT_GT(widthShown(), 1);

  const auto date = std::filesystem::last_write_time(file);
  SavePng(file.string(), Texture(1, 1));
  std::filesystem::last_write_time(file, date);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(widthShown(), 1) << "it wasn't asked for again";
}

TEST_F(ImageManagerTest, EmptyingTheListOfFilesBeingSavedHarmsNoReader) {
  TarvoRawImage& view = MakeView();
  for (int i = 0; i < 20; ++i) {
    const std::string key = "FISH" + std::to_string(i) + "_q";
    ImageManager::LoadImageForKey(key);
    world->Step(0.1);
    ImageLoader::filekeysSaving.Clear();
    ImageManager::LoadImageForKey(key, &view);
    WaitForAll();
    EXPECT_EQ(view.fileKey, key);
  }
}

TEST_F(ImageManagerTest, TwoHundredPicturesScrolledPast) {
  std::vector<TarvoRawImage*> cells;
  for (int i = 0; i < 9; ++i) cells.push_back(&MakeView());
  services->network->faults.delay = 1;
  size_t most = 0;
  for (int i = 0; i < 200; ++i) {
    ImageManager::LoadImageForKey("CARD" + std::to_string(i) + "_r", cells[i % cells.size()]);
    world->Step(i % 20 ? 0.02 : 0.5);  // flicks, with rests between
    if (i % 20 == 0) WaitForAll();
    most = std::max(most, ImageManager::Instance()->textures.PixelsInUse());
  }
  WaitForAll();
  for (const TarvoRawImage* cell : cells) EXPECT_TRUE(cell->ShownTexture());
  const size_t onScreen = cells.size() * 390 * 600;
  EXPECT_LE(most, onScreen + SharedTextures::roomForPixels);
  // What flew past unseen was never fetched.
  ImageManager::Instance()->WaitUntilSaved();
  const auto files = std::filesystem::directory_iterator(folder.path / "game/images");
  EXPECT_LT(std::distance(begin(files), end(files)), 180);
}

TEST_F(ImageManagerTest, Addresses) {
  AppStaticData::Get().configuration.cdnPath = "https://cdn";
  const std::pair<const char*, const char*> cases[] = {
      {"abcdefgh_r", "https://cdn/filekey/ab/cd/efgh_r"},
      {"abc", "https://cdn/filekey/ab/c"},
      {"../../x?y", "https://cdn/filekey/%2E%2E/%2E/%2E/x%3Fy"},
      {"http://else/where.png", "http://else/where.png"},
  };
  for (auto& [key, address] : cases) EXPECT_EQ(ImageManager::AddressOf(key), address);
  // What players say of themselves leads nowhere else.
  EXPECT_EQ(AvatarHelper::PictureOf("fk_abcdefgh"), "abcdefgh_r");
  EXPECT_EQ(AvatarHelper::PictureOf("fk_http://else/where.svg"), "");
}

}  // namespace
