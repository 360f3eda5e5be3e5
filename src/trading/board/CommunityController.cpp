#include "trading/board/CommunityController.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/data/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "services/Services.h"
#include "social/friends/FriendRequests.h"

namespace {

constexpr int64_t pauseBetweenPosts = 300;  // seconds

// The device remembers it for when the post has gone.
std::string NextPost(const Customer& player, size_t kind) {
  constexpr const char* times[] = {"nextWantPostTime", "nextOfferPostTime", "nextFriendPostTime"};
  return player.custId + times[kind];
}

}  // namespace

bool RWPitlaneMessage::IsMine() const {
  const Customer* player = Customer::Instance();
  return player && player->custId == custId;
}

CommunityController::CommunityController(Customer& player)
    : player(player), reference(Services::Current().database.Reference("basecamp/general")) {
  for (size_t kind = 0; kind < lastOwn.size(); ++kind)
    // None was made later than now, whatever the clock said then.
    lastOwn[kind] =
        1000 * std::min(Services::Current().preferences.GetTime(NextPost(player, kind)) - pauseBetweenPosts,
                        World::Current().clock.UtcSeconds());
  for (const DataEvent event : {DataEvent::ChildAdded, DataEvent::ChildChanged})  // authors get new names
    reference.On(event, this, [this](const DataSnapshot& snapshot) { HandlePost(snapshot); });
  reference.On(DataEvent::ChildRemoved, this, [this](const DataSnapshot& snapshot) {
    const auto gone = pitlanePosts.find(snapshot.key);
    if (gone == pitlanePosts.end()) return;
    Tell(gone->second.IsMine());
    pitlanePosts.erase(gone);
  });
  player.Get<CardSummaryManager>().changed.Add(this, &CommunityController::CheckBasecampPosts);
  player.Get<BlockedUsers>().changed.Add(this, [this] { Tell(true); });
  // What is listened to later is told later: the first value of a place that holds nothing comes after all
  // that was there. That of the board would be a copy of thousands of posts.
  const auto first = std::make_shared<DataListenerId>();
  *first = reference.Child("end").On(DataEvent::Value, this, [this, first](const DataSnapshot&) {
    reference.Off(*first);
    initialDataLoaded = true;
    CheckBasecampPosts();
    Tell(true);
  });
}

// Others write them: one that makes no sense is left out.
void CommunityController::HandlePost(const DataSnapshot& snapshot) {
  try {
    auto post = FromJson<RWPitlaneMessage>(snapshot.value);
    post.key = snapshot.key;
    // Nobody stays on top by dating a post in the future.
    post.timestamp = std::min(post.timestamp, World::Current().clock.UtcNow());
    const bool isPlayer = !post.custId.empty() && std::ranges::all_of(post.custId, [](unsigned char c) {
      return std::isdigit(c) != 0;
    });
    const bool hasCard = post.message == RWPitlaneMessage::Want || post.message == RWPitlaneMessage::Offer;
    if (!isPlayer || (hasCard ? post.cmid <= 0 : post.message != RWPitlaneMessage::LookForFriends)) return;
    if (post.IsMine()) lastOwn[post.message] = std::max(lastOwn[post.message], post.timestamp);
    const RWPitlaneMessage before = std::exchange(pitlanePosts[post.key], post);
    // Else the operator has only dated what the player has just written.
    if (before.key.empty() || before.nickname != post.nickname) Tell(post.IsMine());
  } catch (const DataError& error) {
    LogWarning("Post {} can't be read: {}", snapshot.key, error.what());
  }
}

// Thousands may come at first.
void CommunityController::Tell(bool byPlayer) {
  tellsOfPlayer |= byPlayer;
  if (!initialDataLoaded || std::exchange(telling, true)) return;
  CustomerManager::Instance()->After(0, [self = Ref(this)] {
    if (!self) return;
    self->telling = false;
    self->changed(std::exchange(self->tellsOfPlayer, false));
  });
}

std::vector<RWPitlaneMessage> CommunityController::Posts(RWPitlaneMessage::Kind kind) const {
  const auto& blocked = player.Get<BlockedUsers>();
  std::vector<RWPitlaneMessage> posts;
  for (const auto& [key, post] : pitlanePosts)
    if (post.message == kind && !blocked.Holds(post.custId) &&
        (kind == RWPitlaneMessage::LookForFriends || DatabaseManager::GetCardModel(post.cmid)))
      posts.push_back(post);
  std::ranges::reverse(posts);
  std::ranges::stable_sort(posts, std::greater(), &RWPitlaneMessage::timestamp);
  return posts;
}

void CommunityController::Post(RWPitlaneMessage::Kind kind, int cmid) {
  Json record = {{"custId", player.custId},
                 {"nickname", player.nickname()},
                 {"rank", player.custProfile.rank},
                 {"message", static_cast<int>(kind)},
                 {"time", ServerTimestamp()}};
  if (cmid) record["data"] = {{"cmid", cmid}, {"trades", 0}};
  reference.Push().Set(std::move(record));
  Services::Current().preferences.SetTime(NextPost(player, kind),
                                          World::Current().clock.UtcSeconds() + pauseBetweenPosts);
}

void CommunityController::ShowPause(RWPitlaneMessage::Kind kind, Button& postButton, Text& label,
                                    const char* offer) const {
  const int64_t left = std::min(
      lastOwn[kind] / 1000 + pauseBetweenPosts - World::Current().clock.UtcSeconds(), pauseBetweenPosts);
  postButton.SetInteractable(left <= 0);
  const auto words = [](int64_t seconds) {
    return Localised::Of("NEXT POST IN: [NUMBER]:[NUMBER]", fmt::format("{:02}", seconds / 60),
                         fmt::format("{:02}", seconds % 60));
  };
  label.SetText(left > 0 ? TimedText(left, words, pauseBetweenPosts) : Localised::Of(offer));
}

void CommunityController::RemoveMessage(const RWPitlaneMessage& post) { reference.Child(post.key).Remove(); }

// Takes back offers of cards that the player no longer owns: a friend may have taken the last copy.
void CommunityController::CheckBasecampPosts() {
  const auto& owned = player.Get<CardSummaryManager>();
  if (owned.modifiedTimestamp == 0) return;  // nobody knows yet
  for (const RWPitlaneMessage& post : Posts(RWPitlaneMessage::Offer))
    if (post.IsMine() && !owned.IsCardOwned(post.cmid)) RemoveMessage(post);
}
