#include "operator/Page.h"

#include "engine/data/Unicode.h"
#include "operator/Operator.h"

Response Page(const Call& call, std::string content) {
  for (size_t start; (start = content.find("[[")) != content.npos;) {
    const size_t end = content.find("]]", start);
    content.replace(start, end + 2 - start,
                    call.Localised("LK_" + content.substr(start + 2, end - start - 2)));
  }
  std::string page = ReadFile(call.host.Files() / "pages/frame.html");
  ReplaceAll(page, "{language}", call.locale.substr(0, 2));
  Response response(page + content, "text/html; charset=utf-8");
  response.headers["Referrer-Policy"] = "no-referrer";  // the address may hold a code
  return response;
}
