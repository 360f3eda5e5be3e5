#pragma once
#include "engine/data/Records.h"

enum class MediaType : int { News = 0, Video = 1 };

// One news article or video.
struct FeedItemData {
  static constexpr const char* primaryKey = "key";

  std::string key;
  MediaType mediaType = MediaType::News;
  double date = 0;  // epoch milliseconds
  std::string title;
  std::string thumbnailUrl;  // image file key, or an address
  std::string content;       // the article's text, or the video's address
  bool notify = false;       // shown by itself when it arrives

  template <class V>
  void Members(V&& v) {
    v("key", key);
    v("mediaType", mediaType);
    v("date", date);
    v("title", title);
    v("thumbnailUrl", thumbnailUrl);
    v("content", content);
    v("notify", notify);
  }
};
