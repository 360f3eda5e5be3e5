#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string url;  // http or https
  std::string method = "GET";
  HttpHeaders headers;
  std::string body;
  double timeout = 30;  // seconds for the whole exchange; 0 for a stream that stays open
  // Bytes received so far and in all; the latter is 0 as long as it isn't known.
  std::function<void(int64_t received, int64_t total)> onProgress;
  // Takes a successful answer's body piece by piece as it arrives; the response's body stays empty.
  std::function<void(std::string_view chunk)> onChunk;
};

struct HttpResponse {
  int status = 0;        // 0 when there was no whole answer
  std::string error;     // why not
  bool reached = false;  // there was a connection
  HttpHeaders headers;
  std::string body;

  bool Ok() const { return status >= 200 && status < 300; }
  // Empty when missing; the name's letter case doesn't matter.
  std::string Header(std::string_view name) const;
};

// A part of an address as it is meant: "%2F" is "/", and in a query "+" is a blank.
std::string Unescaped(std::string text, bool isQuery = false);

using HttpId = uint64_t;  // never 0

// Sends requests without waiting. All callbacks come from Poll, on its thread, and may send and cancel.
class HttpClient {
 public:
  using Completion = std::function<void(HttpResponse response)>;

  HttpClient();
  // Ends what is under way, without a callback.
  ~HttpClient();
  HttpClient(const HttpClient&) = delete;
  HttpClient& operator=(const HttpClient&) = delete;

  // Calls back exactly once, unless cancelled: then never again.
  HttpId Send(HttpRequest request, Completion completion);
  void Cancel(HttpId id);
  bool IsPending(HttpId id) const { return transfers.contains(id); }
  size_t PendingCount() const { return transfers.size(); }

  // Once a frame. With a wait, returns as soon as something arrives.
  void Poll(int waitMilliseconds = 0);

 private:
  struct Transfer;
  struct MultiCloser {
    void operator()(void* multi) const;
  };
  const std::unique_ptr<void, MultiCloser> multi;
  std::map<HttpId, std::shared_ptr<Transfer>> transfers;
  HttpId lastId = 0;

  void Deliver(HttpId id);
};

// Splits what an event stream sends into its events, however the chunks cut them.
class EventStreamParser {
 public:
  using Function = std::function<void(const std::string& event, const std::string& data)>;
  explicit EventStreamParser(Function onEvent) : onEvent(std::move(onEvent)) {}
  void Feed(std::string_view chunk);

 private:
  const Function onEvent;
  std::string line;
  std::string event;
  std::string data;
  bool hasData = false;
  bool afterReturn = false;  // a line feed that follows belongs to the same line end

  void EndLine();
};
