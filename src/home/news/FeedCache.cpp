#include "home/news/FeedCache.h"

#include "account/Customer.h"
#include "app/BackendRequest.h"
#include "app/LocalisationManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "services/Services.h"

namespace {

constexpr const char* opened = "newsRead";              // keys of articles, with a "|" between them
constexpr const char* announced = "lastReadTimestamp";  // of the last article that announced itself
constexpr double hour = 3'600'000;

struct NewsRequest : BackendRequest<FeedData> {
  NewsRequest(double since, const std::string& language, bool quietly)
      : BackendRequest(
            WebRequest::Get("customers/communication/{}", static_cast<int64_t>(since)).In(language)) {
    isQuiet = quietly;
  }
};

// By the greatest name of a size, as text: "500" comes before "1000".
std::string PictureOf(const Json& pictures) {
  std::map<std::string, std::string, std::greater<>> bySize;
  for (const auto& [size, key] : pictures.items())
    if (!key.is_null()) bySize[size] = key;
  return bySize.empty() ? "" : bySize.begin()->second;
}

std::optional<FeedItemData> ReadPost(const std::string& key, const Json& post) {
  if (post.at(0).is_null()) return {};
  FeedItemData item{.key = key, .date = post.at(1).get<double>(), .title = post.at(2).get<std::string>()};
  const std::string kind = post.at(0);
  const Json assets = ParseJson(post.at(4).get<std::string>());
  if (kind == "video") {
    item.mediaType = MediaType::Video;
    if (assets.at("thumbnail").is_null() || assets.at("video").is_null()) return {};
    item.thumbnailUrl = assets.at("thumbnail");
    item.content = assets.at("video");
  } else if (kind == "news") {
    item.thumbnailUrl = PictureOf(assets);
    if (post.at(3).is_null() || item.thumbnailUrl.empty()) return {};
    item.content = post.at(3);
  } else {
    throw DataError("unknown kind " + kind);
  }
  item.notify = post.size() > 5 && (post[5] == true || post[5] == "True" || post[5] == "true");
  return item;
}

Preferences& DevicePreferences() { return Services::Current().preferences; }

bool IsRead(const FeedItemData& post) {
  return ("|" + DevicePreferences().GetText(opened) + "|").find("|" + post.key + "|") != std::string::npos;
}

// Titles stood there once. They change with the language, and each season has one that comes back.
void ReplaceTitles(const std::vector<FeedItemData>& posts) {
  if (!DevicePreferences().Has(opened)) return;
  std::string read = "|" + DevicePreferences().GetText(opened) + "|";
  for (const FeedItemData& post : posts) ReplaceAll(read, "|" + post.title + "|", "|" + post.key + "|");
  DevicePreferences().SetText(opened, read.substr(1, read.size() - 2));
}

}  // namespace

std::vector<FeedItemData> FeedData::Posts() const {
  std::vector<FeedItemData> posts;
  for (const auto& [key, post] : communication) try {
      if (auto item = ReadPost(key, post)) posts.push_back(*std::move(item));
    } catch (const std::exception& error) {
      LogError("Error parsing news posts. Name = {}: {}", key, error.what());
      break;
    }
  std::ranges::stable_sort(posts, std::greater(), &FeedItemData::date);
  return posts;
}

FeedCache::FeedCache() {
  ReadPosts();
  ReplaceTitles(posts);
  LocalisationManager::Get().languageChanged.Add(this, [this] { GetNews(0); });
  World::Current().paused.Add(this, [this](bool paused) {
    if (!paused) GetNews({}, true);  // days may have gone by
  });
}

// Some may have come out while the clock was ahead: they will have their time.
void FeedCache::ReadPosts() {
  posts = DatabaseManager::GetFeedItemData();
  std::erase_if(posts, [now = World::Current().clock.UtcNow()](const auto& post) { return post.date > now; });
  std::ranges::stable_sort(posts, std::greater(), &FeedItemData::date);
  changed();
}

Answer<bool> FeedCache::GetNews(std::optional<double> since, bool quietly) {
  const Answer<bool> done;
  Fetch(since.value_or(posts.empty() ? 0 : posts.front().date), LocalisationManager::Get().languageKey,
        quietly, done);
  return done;
}

void FeedCache::Fetch(double since, const std::string& language, bool quietly, const Answer<bool>& done) {
  Send<NewsRequest>(since, language, quietly).Then(this, [=, this](const auto& page) {
    // With another language all was asked for again.
    if (!page->succeeded || language != LocalisationManager::Get().languageKey) return done(false);
    DatabaseManager::InsertNewsAndVideo(page->answer.Posts(), false);
    const double next = page->answer.maxTimestamp;
    if (next > since && !page->answer.communication.empty()) return Fetch(next, language, quietly, done);
    ReadPosts();
    done(true);
  });
}

std::vector<FeedItemData> FeedCache::GetFeed(MediaType type) const {
  constexpr size_t most = 20;
  std::vector<FeedItemData> feed;
  for (const FeedItemData& post : posts)
    if (post.mediaType == type && feed.size() < most && !post.title.empty() && !post.content.empty())
      feed.push_back(post);
  return feed;
}

bool FeedCache::IsNew(const FeedItemData& post) const {
  const int hours = RemoteConfigVariablesManager::GetIntVariable("newNewsDuration");
  return post.mediaType == MediaType::News && World::Current().clock.UtcNow() <= post.date + hours * hour &&
         !IsRead(post);
}

int FeedCache::UnreadCount() const {
  if (ShouldHideNews()) return 0;
  return static_cast<int>(std::ranges::count_if(posts, [this](const auto& post) { return IsNew(post); }));
}

void FeedCache::MarkAsRead(const FeedItemData& post) {
  if (IsRead(post)) return;
  const std::string before = DevicePreferences().GetText(opened);
  DevicePreferences().SetText(opened, before.empty() ? post.key : before + "|" + post.key);
  changed();
}

std::optional<FeedItemData> FeedCache::TakeAnnouncement() {
  const auto newest = std::ranges::find_if(
      posts, [](const auto& post) { return post.notify && post.mediaType == MediaType::News; });
  const int64_t time = DevicePreferences().GetTime(announced);
  const double last = time > World::Current().clock.UtcNow() ? 0 : static_cast<double>(time);
  if (newest == posts.end() || newest->date <= last) return {};
  constexpr double quiet = 48 * hour;
  cameAfterQuiet = last > 0 && World::Current().clock.UtcNow() > last + quiet;
  DevicePreferences().SetTime(announced, static_cast<int64_t>(newest->date));
  return IsRead(*newest) ? std::nullopt : std::optional(*newest);
}

bool FeedCache::ShouldHideNews() {
  const Customer* player = Customer::Instance();
  const std::string key = (player ? player->custId : "") + "_first_home_time_v2";
  if (!DevicePreferences().Has(key)) return false;
  const auto first = static_cast<double>(DevicePreferences().GetTime(key)) * 1000;
  if (std::abs(World::Current().clock.UtcNow() - first) <= hour)
    return true;  // a clock that was set far back hides nothing
  DevicePreferences().Delete(key);
  return false;
}
