#pragma once

// Rounds to the nearest value, a half to the even neighbour: 2.5 and 1.5 both give 2.
double RoundHalfToEven(double value, int decimals = 0);
// The same to a whole number, clamped to what an int holds; no number gives 0.
int RoundToInt(double value);
