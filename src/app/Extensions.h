#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "engine/data/Unicode.h"

class FontFace;

// Helpers for whoever writes the next screen: those that stand have hardly any use for them.

struct CollectionExtensions {
  // For lists and maps by value or pointer.
  template <class Collection>
  static bool IsNullOrEmpty(const Collection& collection) {
    if constexpr (requires { collection.empty(); }) {
      return collection.empty();
    } else {
      return !collection || collection->empty();
    }
  }
  // Destroys the objects of a list of references and empties it.
  template <class T>
  static void DestroyAll(std::vector<Ref<T>>& list) {
    for (const Ref<T>& item : list) {
      if (!item) continue;
      if constexpr (std::is_base_of_v<Component, T>) {
        item->object().Destroy();
      } else {
        item->Destroy();
      }
    }
    list.clear();
  }
};

struct ExtensionMethods {
  // So many different elements in random order; the list itself stays as it is.
  template <class T>
  static std::vector<T> GetRandomItemsFromList(const std::vector<T>& list, size_t count) {
    return Chance().Pick(list, count);
  }
  // Reads what can be read, unlike the one in Json.h; false when anything was wrong or unknown.
  template <Record T>
  static bool TryParseJson(const std::string& text, T& result) {
    return TryReadMembers(text, &result, &records::VisitMembers<T>);
  }

 private:
  static bool TryReadMembers(const std::string& text, void* record, records::MembersFunction members);
};

struct DateTimeExtensions {
  // Epoch milliseconds from a decimal text of milliseconds or seconds; 0 for what is no number.
  static int64_t FromEpoch(const std::string& text, bool milliseconds);
};

struct TransformExtensions {
  // Fills the parent.
  static void StretchToBounds(Object& object) {
    object.rect.Stretch();
    object.rect.SetScale(1);
  }
};

struct Utilities {
  // Characters that the font lacks lose their accents.
  static std::string FontSupportedString(const std::string& text, const FontFace& font);
  static std::string RemoveDiacritics(const std::string& text) { return RemoveAccents(text); }
};
