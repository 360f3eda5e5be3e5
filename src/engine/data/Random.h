#pragma once
#include <cassert>
#include <cstdint>
#include <iterator>
#include <random>
#include <utility>
#include <vector>

// Chance. The same seed gives the same choices on every device.
class Random {
 public:
  Random() : Random((uint64_t{std::random_device{}()} << 32) | std::random_device{}()) {}
  explicit Random(uint64_t seed) : engine(seed) {}

  // From 0 up to but without `count`, which is above 0.
  size_t Index(size_t count) {
    assert(count > 0);
    const uint64_t unfair = (0 - uint64_t{count}) % count;  // so many values would favour the low indexes
    uint64_t value = engine();
    while (value < unfair) value = engine();
    return value % count;
  }
  // From `least` up to but without `end`; `least` when there is nothing between.
  int Int(int least, int end) {
    if (end <= least) return least;
    return static_cast<int>(int64_t{least} +
                            static_cast<int64_t>(Index(static_cast<size_t>(int64_t{end} - least))));
  }
  // From 0 up to but without 1.
  double Fraction() { return static_cast<double>(engine() >> 11) * 0x1p-53; }
  double Between(double least, double greatest) { return least + (greatest - least) * Fraction(); }

  // One element of a list that isn't empty.
  template <class List>
  auto& Pick(List& list) {
    return *std::next(std::begin(list), static_cast<std::ptrdiff_t>(Index(std::size(list))));
  }
  // So many different elements in random order, or all when there are fewer.
  template <class T>
  std::vector<T> Pick(std::vector<T> list, size_t count) {
    Shuffle(list);
    if (count < list.size()) list.erase(list.begin() + static_cast<std::ptrdiff_t>(count), list.end());
    return list;
  }
  template <class List>
  void Shuffle(List& list) {
    for (size_t i = std::size(list); i > 1; --i) {
      const size_t other = Index(i);
      if (other != i - 1) std::swap(list[i - 1], list[other]);
    }
  }

 private:
  std::mt19937_64 engine;
};

// The game's own source of chance, one a thread: unseeded, until a test seeds it.
inline Random& Chance() {
  thread_local Random random;
  return random;
}
