#pragma once
#include <string>

class Network;

// The rude words that no name may hold, one a line.
struct ProfanityFilter {
  std::string words;
  void Load(Network& network);
};
