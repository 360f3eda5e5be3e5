#include "social/friends/RWFriend.h"

#include "app/Localised.h"
#include "app/Numbers.h"

std::string RWFriend::Standing() const {
  return rank.empty() ? "" : fmt::format("{} · {} XP", Localised::Of(rank), Numbers::Grouped(xp));
}
