#pragma once

// Plays the bot against itself with random decks from the game's cards, on a clock that runs as fast as it
// can:
//
//   matches [--games 1000] [--seed 1] [--difficulty 0.9] [--opponent 0.9] [--verbose] [--cards]
//   matches --starters [--games 100]
//
// --cards tells how often decks with each card win, and fails when one wins less than 42% or more than 60%;
// take 20,000 games for it. --starters plays the decks that new players choose from against each other, as
// many games from either side, and fails when one wins less than 43% or more than 57%. Otherwise totals are
// printed, and a checksum of all final states, which is the same for the same arguments. Fails on any error.
int PlayMatches(const std::vector<std::string>& arguments);
