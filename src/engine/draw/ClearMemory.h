#pragma once
#include <cstdlib>
#include <new>

// For the pixels of a picture, sized once: the system hands out clear memory, so that the parts of a large
// one that nobody writes cost neither time nor room.
template <class T>
struct ClearMemory {
  using value_type = T;

  ClearMemory() = default;
  template <class Other>
  ClearMemory(const ClearMemory<Other>&) {}

  T* allocate(size_t count) {
    if (void* memory = std::calloc(count, sizeof(T))) return static_cast<T*>(memory);
    throw std::bad_alloc();
  }
  void deallocate(T* memory, size_t) { std::free(memory); }
  template <class Made>
  void construct(Made*) {}  // it is clear already

  bool operator==(const ClearMemory&) const { return true; }
};
