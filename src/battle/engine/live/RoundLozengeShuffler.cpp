#include "battle/engine/live/RoundLozengeShuffler.h"

namespace {

bool Has(const RoundLozengeShuffler::Selection& arenas, const std::string& albumKey) {
  return std::ranges::find(arenas, albumKey, &RoundLozenge::albumKey) != arenas.end();
}

void MarkDuplicates(RoundLozengeShuffler::Selection& arenas) {
  for (RoundLozenge& arena : arenas)
    arena.isDuplicateRound = std::ranges::count(arenas, arena.albumKey, &RoundLozenge::albumKey) > 1;
}

}  // namespace

RoundLozengeShuffler::Selection RoundLozengeShuffler::SetupArenaLozengesForGame(Random& random) const {
  Selection selection;
  const bool isFixed = !automatedArenaOrder.empty();
  if (gameType != GameStaticData::GameType::CASUAL && !rules.featuredCollectionsV3.empty()) {
    AddFeaturedArenas(selection, random);
  } else {
    for (const std::string& albumKey : automatedArenaOrder) selection.push_back(StandardLozenge(albumKey));
  }
  AddOtherAlbums(selection, isFixed ? nullptr : &random);
  if (!isFixed) random.Shuffle(selection);
  MarkDuplicates(selection);
  return selection;
}

void RoundLozengeShuffler::AddFeaturedArenas(Selection& selection, Random& random) const {
  Selection guaranteed, others;
  for (const FeaturedCollectionData& featured : rules.featuredCollectionsV3) {
    auto arena = LozengeFor(featured.code, featured.boost);
    if (!arena) continue;
    if (arena->collectionKey.empty() && featured.boost == 0) arena->albumBoost = ALBUM_BOOST;
    (featured.guaranteed ? guaranteed : others).push_back(*arena);
  }
  AddAtRandom(selection, std::move(guaranteed), random);
  AddAtRandom(selection, std::move(others), random);
}

void RoundLozengeShuffler::AddAtRandom(Selection& selection, Selection from, Random& random) const {
  random.Shuffle(from);
  for (size_t i = 0; i < from.size() && !IsFull(selection); i++) selection.push_back(std::move(from[i]));
}

// Albums come a second time only when a match has more rounds than there are albums.
void RoundLozengeShuffler::AddOtherAlbums(Selection& selection, Random* random) const {
  Selection albums, unused;
  for (const std::string& albumKey : match.catalogue->Albums()) {
    albums.push_back(StandardLozenge(albumKey));
    if (!Has(selection, albumKey)) unused.push_back(albums.back());
  }
  if (albums.empty()) albums.emplace_back();
  if (random) random->Shuffle(unused);
  while (!IsFull(selection)) {
    if (unused.empty()) unused = albums;
    selection.push_back(unused.front());
    unused.erase(unused.begin());
  }
}

RoundLozenge RoundLozengeShuffler::StandardLozenge(const std::string& albumKey) const {
  return {.albumKey = albumKey, .albumBoost = ALBUM_BOOST, .collectionBoost = rules.collectionBoost};
}

std::optional<RoundLozenge> RoundLozengeShuffler::LozengeFor(const std::string& arenaKey,
                                                             int64_t boost) const {
  const std::string album = match.catalogue->AlbumOf(arenaKey);
  if (album.empty()) return std::nullopt;
  if (album == arenaKey) return RoundLozenge{.albumKey = album, .albumBoost = boost};
  return RoundLozenge{
      .albumKey = album, .collectionKey = arenaKey, .albumBoost = ALBUM_BOOST, .collectionBoost = boost};
}

RoundLozengeShuffler::RoundOrderList RoundLozengeShuffler::RoundOrder(const Selection& selection) {
  RoundOrderList order;
  for (const RoundLozenge& arena : selection) {
    const bool isCollection = !arena.collectionKey.empty();
    order.push_back({{isCollection ? arena.collectionKey : arena.albumKey,
                      isCollection ? arena.collectionBoost : arena.albumBoost}});
  }
  return order;
}

RoundLozengeShuffler::Selection RoundLozengeShuffler::SetRoundsAsGuest(const RoundOrderList& order) const {
  constexpr int64_t largestBoost = 100'000;
  Selection selection;
  for (const auto& element : order) {
    if (element.size() != 1) continue;
    const auto& [arenaKey, boost] = *element.begin();
    const auto arena = LozengeFor(arenaKey, boost);
    if (arena && boost >= -largestBoost && boost <= largestBoost) selection.push_back(*arena);
  }
  MarkDuplicates(selection);
  return selection;
}
