/*
 * Mixes 64-bit words into a running state, one after another, so that the order of the values
 * counts too.
 */
#pragma once
#include <cstdint>
#include <cstring>
#include <type_traits>

// A running fingerprint of values.
class Hash {
 public:
  void Add(uint64_t value) {
    state = (state ^ value) * 0x9e3779b97f4a7c15;
    state ^= state >> 32;
  }
  // Only for types without padding.
  template <class T>
  void AddBytes(const T& value) {
    static_assert(std::is_trivially_copyable_v<T> && sizeof(T) % 4 == 0);
    const char* bytes = reinterpret_cast<const char*>(&value);
    // Whole 8-byte words go first, then a rest of 4 bytes: a 12-byte value adds two words.
    size_t at = 0;
    for (; at + 8 <= sizeof(T); at += 8) {
      uint64_t word;
      std::memcpy(&word, bytes + at, 8);
      Add(word);
    }
    if (at < sizeof(T)) {
      uint32_t word;
      std::memcpy(&word, bytes + at, 4);
      Add(word);
    }
  }
  uint64_t Value() const { return state; }

 private:
  uint64_t state = 0x243f6a8885a308d3;
};
