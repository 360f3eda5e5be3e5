#include "engine/data/Http.h"

void EventStreamParser::Feed(std::string_view chunk) {
  for (const char c : chunk) {
    const bool secondHalf = c == '\n' && afterReturn;
    afterReturn = c == '\r';
    if (secondHalf) continue;
    if (c == '\r' || c == '\n') {
      EndLine();
    } else {
      line += c;
    }
  }
}

void EventStreamParser::EndLine() {
  const std::string ended = std::exchange(line, {});
  if (ended.empty()) {
    const std::string name = std::exchange(event, {});
    const std::string content = std::exchange(data, {});
    if (std::exchange(hasData, false)) onEvent(name.empty() ? "message" : name, content);
    return;
  }
  const size_t colon = ended.find(':');
  const std::string field = ended.substr(0, colon);  // empty for a comment, which keeps the connection alive
  std::string value = colon == std::string::npos ? "" : ended.substr(colon + 1);
  if (value.starts_with(' ')) value.erase(0, 1);
  if (field == "event") event = value;
  if (field == "data") {
    if (hasData) data += '\n';
    data += value;
    hasData = true;
  }
}
