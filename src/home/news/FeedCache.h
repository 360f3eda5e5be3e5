#pragma once
#include "cards/model/FeedItemData.h"
#include "engine/core/Answer.h"
#include "engine/data/OrderedMap.h"

// One page of what the operator publishes. A post is a list of values: kind, date, title, text, pictures by
// their size, and whether it announces itself.
struct FeedData {
  double maxTimestamp = 0;  // the next page begins here; epoch milliseconds
  OrderedMap<std::string, Json> communication;
  template <class V>
  void Members(V&& v) {
    v("maxTimestamp", maxTimestamp);
    v("communication", communication);
  }
  // Newest first. A post that makes no sense ends the page.
  std::vector<FeedItemData> Posts() const;
};

// Articles and videos. They are kept on the device, so that there is something to read without a connection.
//
//   auto& news = Customer::Instance()->Get<FeedCache>();
class FeedCache : public Referable {
 public:
  FeedCache();

  // Whether all that came out since then is here. Without a moment: since the newest post that is known.
  Answer<bool> GetNews(std::optional<double> since = {}, bool quietly = false);
  Event<> changed;

  std::vector<FeedItemData> GetFeed(MediaType type) const;  // the newest twenty

  bool IsNew(const FeedItemData& post) const;  // an article of these days that hasn't been opened
  int UnreadCount() const;
  void MarkAsRead(const FeedItemData& post);

  // The newest article that announces itself, once, unless it was read already.
  std::optional<FeedItemData> TakeAnnouncement();
  bool cameAfterQuiet = false;  // that one was the first in two days
  // A player's first hour is for playing.
  static bool ShouldHideNews();

 private:
  std::vector<FeedItemData> posts;  // newest first
  void ReadPosts();
  void Fetch(double since, const std::string& language, bool quietly, const Answer<bool>& done);
};
