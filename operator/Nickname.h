#pragma once
#include <string>
#include <string_view>

// What is wrong with a nickname, for the player; empty when nothing is. The game says it while one is typed,
// and the operator has the last word. Rude words stand one a line, and are found in any disguise.
std::string FaultOfNickname(std::string_view name, std::string_view rudeWords);
