#pragma once
#include <map>
#include <string>

class ListView;

// Lets a list change before the player's eyes: the rows that stay glide to their new places, and new ones
// appear. The list holds it while it loads anew. Rows that have a key take part, and move their only child.
class RowGlide {
 public:
  explicit RowGlide(const ListView& list);
  ~RowGlide();

 private:
  struct Look {
    float height, opacity;  // on the screen
  };
  const ListView& list;
  std::map<std::string, Look> before;  // by key
};
