#include "home/news/FeedCache.h"

#include "account/Customer.h"
#include "account/TestGame.h"
#include "cards/db/DatabaseManager.h"
#include "services/Services.h"
#include "ui/GameScreenTest.h"

namespace {

Json Article(double date, bool notify = false) {
  return {"news", date, "Title", "Text", R"({"1000": "large", "500": "small"})", notify};
}

TEST(News, ReadsAPageUntilAPostMakesNoSense) {
  FeedData page;
  page.communication = {{"older", Article(1)},
                        {"withoutPicture", {"news", 2, "Title", "Text", R"({"1000": null})"}},
                        {"withoutKind", {nullptr, 2, "Title", "Text", "{}"}},
                        {"film", {"video", 3, "A film", nullptr, R"({"thumbnail": "t", "video": "v"})"}},
                        {"broken", {"poem", 4, "Ode", "Text", "{}"}},
                        {"newer", Article(5)}};
  const auto posts = page.Posts();
  ASSERT_EQ(posts.size(), 2u);
  EXPECT_EQ(posts[0].mediaType, MediaType::Video);
  EXPECT_EQ(posts[0].content, "v");
  EXPECT_EQ(posts[1].thumbnailUrl, "small") << "sizes count as text";
}

struct NewsFeedTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path / "game"};
  NewsFeedTest() { game.SignInAsGuest(); }
  FeedCache& News() { return game.Player().Get<FeedCache>(); }
  bool Fetch(std::optional<double> since = {}) {
    const Answer<bool> fetched = News().GetNews(since);
    game.Until([&] { return fetched.Ready(); });
    return fetched.Value();
  }
};

TEST_F(NewsFeedTest, KeepsWhatTheOperatorPublishes) {
  ASSERT_TRUE(Fetch(0));
  const auto articles = News().GetFeed(MediaType::News);
  ASSERT_GE(articles.size(), 3u);
  EXPECT_FALSE(News().GetFeed(MediaType::Video).empty());
  EXPECT_GT(articles[0].date, articles[1].date);
  EXPECT_EQ(FeedCache().GetFeed(MediaType::News).size(), articles.size()) << "also without a connection";

  const int unread = News().UnreadCount();
  News().MarkAsRead(articles[0]);
  EXPECT_EQ(News().UnreadCount(), unread - 1);
  EXPECT_FALSE(News().IsNew(articles[0]));
}

TEST_F(NewsFeedTest, ASeasonsArticleTakesThePlaceOfTheOneBefore) {
  const auto articlesAfter = [this](int weeks) {
    game.world.clock.DriveByHand(game.world.clock.UtcNow() + weeks * 7 * 24 * 3'600'000LL);
    EXPECT_TRUE(Fetch());
    return News().GetFeed(MediaType::News).size();
  };
  const size_t articles = articlesAfter(1);
  EXPECT_EQ(articlesAfter(1), articles);
  EXPECT_EQ(articlesAfter(30), articles) << "also when the device was away for long";
}

TEST_F(NewsFeedTest, ReadIsTheArticleWhateverItsTitle) {
  ASSERT_TRUE(Fetch(0));
  FeedItemData article = News().GetFeed(MediaType::News)[0];
  Services::Current().preferences.SetText("newsRead", "Older|" + article.title);  // by an earlier version
  const FeedCache updated;
  EXPECT_FALSE(updated.IsNew(article));
  article.title = "Titel";
  EXPECT_FALSE(updated.IsNew(article)) << "in another language";
  article.key = "season-5";
  article.title = "Older";
  EXPECT_TRUE(updated.IsNew(article)) << "the same season comes again";
}

TEST_F(NewsFeedTest, AnArticleAnnouncesItselfOnce) {
  ASSERT_TRUE(Fetch(0));
  EXPECT_TRUE(News().TakeAnnouncement());
  EXPECT_FALSE(News().TakeAnnouncement());
  EXPECT_FALSE(News().cameAfterQuiet);
  game.world.clock.DriveByHand(game.world.clock.UtcNow() + 3 * 24 * 3'600'000LL);
  ASSERT_TRUE(Fetch());
  EXPECT_TRUE(News().TakeAnnouncement());
  EXPECT_TRUE(News().cameAfterQuiet);
}

TEST_F(NewsFeedTest, AClockThatWasAheadSilencesNothing) {
  const int64_t now = game.world.clock.UtcNow();
  game.world.clock.DriveByHand(now + 3650 * 24 * 3'600'000LL);
  ASSERT_TRUE(Fetch());
  EXPECT_TRUE(News().TakeAnnouncement());
  game.world.clock.DriveByHand(now);
  ASSERT_TRUE(Fetch());
  EXPECT_LE(News().GetFeed(MediaType::News).at(0).date, now);
  EXPECT_TRUE(News().TakeAnnouncement());
}

TEST_F(NewsFeedTest, StaysQuietInTheFirstHour) {
  const std::string key = game.Player().custId + "_first_home_time_v2";
  const int64_t now = game.world.clock.UtcNow();
  Services::Current().preferences.SetTime(key, now / 1000);
  EXPECT_TRUE(FeedCache::ShouldHideNews());
  game.world.clock.DriveByHand(now + 3'601'000);
  EXPECT_FALSE(FeedCache::ShouldHideNews());
}

TEST_F(GameScreenTest, NewsThatDoNotComeCanBeAskedForAgain) {
  services->network->faults = {.lostAnswers = 100, .only = "communication"};
  Open("AnnouncementsScene");
  EXPECT_FALSE(world->Find("emptyState")) << "nobody knows yet";
  ASSERT_TRUE(Appears("retryButton", 300));
  EXPECT_EQ(overlay.errors.size(), 1u);
  services->network->faults = {};
  Press("retryButton");
  EXPECT_TRUE(Appears("NewsLead"));
}

}  // namespace
