#pragma once
#include <cstddef>
#include <utility>

// Anything that a Ref can point to. Lives on the main thread, so the count needs no atomics.
class Referable {
 public:
  struct Life {
    bool alive = true;
    int count = 1;
  };

  Referable() : life(new Life) {}
  // A copy is a new thing: nobody refers to it yet.
  Referable(const Referable&) : Referable() {}
  Referable& operator=(const Referable&) { return *this; }

 protected:
  ~Referable() {
    life->alive = false;
    Release(life);
  }

 private:
  template <class T>
  friend class Ref;
  static void Release(Life* life) {
    if (life && --life->count == 0) delete life;
  }
  Life* life;
};

// Points to an object or component that somebody else owns, and reads as empty once that is gone.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target(target), life(target ? static_cast<const Referable*>(target)->life : nullptr) {
    if (life) ++life->count;
  }
  Ref(T& target) : Ref(&target) {}
  Ref(const Ref& other) : target(other.target), life(other.life) {
    if (life) ++life->count;
  }
  Ref(Ref&& other) noexcept
      : target(std::exchange(other.target, nullptr)), life(std::exchange(other.life, nullptr)) {}
  template <class U>
  Ref(const Ref<U>& other) : Ref(other.Get()) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(target, other.target);
    std::swap(life, other.life);
    return *this;
  }
  ~Ref() { Referable::Release(life); }

  T* Get() const { return life && life->alive ? target : nullptr; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  operator T*() const { return Get(); }

 private:
  T* target = nullptr;
  Referable::Life* life = nullptr;
};
