#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/ui/ListView.h"

// Lets a list change before the player's eyes: the rows that stay glide to their new places, and new ones
// appear. Hold it while the contents change and the list is loaded anew. A row moves its only child.
//
//   const RowGlide glide(*scroller, [this](size_t row) { return posts[row].key; });
//   posts = ...;
//   scroller->ReloadData(true);
class RowGlide {
 public:
  using Key = std::function<std::string(size_t dataIndex)>;  // of what a row shows

  RowGlide(const ListView& list, Key key);
  ~RowGlide();

 private:
  const ListView& list;
  Key key;
  std::map<std::string, float> before;  // heights on the screen
};
