#pragma once
#include "engine/core/Event.h"
#include "engine/data/OrderedMap.h"
#include "engine/data/Records.h"
#include "services/LiveDatabase.h"

class Button;
class Customer;
class Text;

// A post on the board that all players share.
struct RWPitlaneMessage {
  enum Kind { Want, Offer, LookForFriends };

  std::string key;  // of its node
  std::string custId, nickname, rank;
  int message = Want;     // its kind
  int64_t timestamp = 0;  // epoch milliseconds
  int cmid = 0;           // the card of a want or an offer

  bool IsMine() const;
  template <class V>
  void Members(V&& v) {
    v("custId", custId);
    v("nickname", nickname);
    v("rank", rank);
    v("message", message);
    // Nonsense counts as now, as does all that lies ahead.
    v.Setter("time", [this](const Json& time) {
      timestamp = time.is_number_integer() ? time.get<int64_t>() : std::numeric_limits<int64_t>::max();
    });
    v.Setter("data", [this](const Json& data) { cmid = ValueOr(data, "cmid", 0); });
  }
};

// The board, as it changes. Kept in the `Customer`; it follows the live database from its first use on:
//
//   auto& board = Customer::Instance()->Get<CommunityController>();
//   board.changed.Add(this, [&](bool byPlayer) { Show(board.Posts(RWPitlaneMessage::Want)); });
class CommunityController : public Referable {
 public:
  explicit CommunityController(Customer& player);

  bool initialDataLoaded = false;
  Event<bool> changed;  // whether by the player or only by others; at most once a frame

  // Newest first, without those of blocked players.
  std::vector<RWPitlaneMessage> Posts(RWPitlaneMessage::Kind kind) const;
  void Post(RWPitlaneMessage::Kind kind, int cmid = 0);
  // Shows whether the player may post already: `offer` on the button, or how long it takes until then.
  void ShowPause(RWPitlaneMessage::Kind kind, Button& postButton, Text& label, const char* offer) const;
  void RemoveMessage(const RWPitlaneMessage& post);

 private:
  Customer& player;
  DataReference reference;
  OrderedMap<std::string, RWPitlaneMessage> pitlanePosts;
  std::array<int64_t, 3> lastOwn{};  // when the player posted last, by kind; a removed post counts, too
  bool telling = false, tellsOfPlayer = false;

  void HandlePost(const DataSnapshot& snapshot);
  void CheckBasecampPosts();
  void Tell(bool byPlayer);
};
