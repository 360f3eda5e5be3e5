#pragma once
#include <cstdint>

// The device's clock, put right by what the backend says: it may be years wrong, and times that the backend
// gives count. Goes on evenly, whatever becomes of the device's own clock meanwhile.
namespace TimeOfDay {

int64_t Now();  // epoch milliseconds
// By an answer's date, which is older the longer the answer took to come. In milliseconds.
void Correct(int64_t date, int64_t took);

}  // namespace TimeOfDay
