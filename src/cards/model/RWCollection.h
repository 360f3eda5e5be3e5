#pragma once
#include "engine/data/Records.h"

// An album, or one of its collections of cards.
struct RWCollection {
  static constexpr const char* primaryKey = "id";

  int id = 0;
  std::string name;
  int order = 0;   // among its siblings
  int parent = 0;  // the album's id; 0 for an album
  int size = 0;    // cards
  int year = 0;
  int64_t modified = 0;
  std::string code;
  std::string description;
  std::string attributes;  // JSON object text
  std::string assets;      // JSON object text: asset name to image file key

  // One record of a sync page: an array whose positions have fixed meanings.
  static RWCollection FromSyncArray(int id, const Json& array, int64_t maxTimestamp);

  bool IsAlbum() const { return parent == 0; }
  // Also fills in the year and the description.
  void SetAttributes(std::string text);
  // Empty when missing.
  std::string GetAttribute(std::string_view key) const;
  std::string GetAsset(std::string_view key) const;

  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("name", name);
    v("order", order);
    v("parent", parent);
    v("size", size);
    v("year", year);
    v("modified", modified);
    v("code", code, MemberUse::ColumnOnly);
    v("abbreviation", code, MemberUse::JsonOnly);
    v("description", description, MemberUse::JsonOnly);
    v.RawSetter("attributes", attributes, [this](std::string text) { SetAttributes(std::move(text)); });
    v.Raw("assets", assets);
  }
};
