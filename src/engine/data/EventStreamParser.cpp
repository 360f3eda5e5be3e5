#include "engine/data/Http.h"

void EventStreamParser::Feed(std::string_view chunk) {
  while (!chunk.empty()) {
    if (std::exchange(afterReturn, false) && chunk.front() == '\n') chunk.remove_prefix(1);
    const size_t end = chunk.find_first_of("\r\n");
    line += chunk.substr(0, end);
    if (end == chunk.npos) return;
    afterReturn = chunk[end] == '\r';
    chunk.remove_prefix(end + 1);
    EndLine();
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
