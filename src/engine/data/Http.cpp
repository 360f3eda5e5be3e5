#include "engine/data/Http.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/data/Unicode.h"

namespace {

constexpr long longestConnect = 20;  // seconds

// A line end in a header would let a value add headers of its own.
bool HasLineEnd(const HttpRequest& request) {
  const auto has = [](const std::string& text) {
    return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos;
  };
  return has(request.method) || has(request.url) ||
         std::ranges::any_of(request.headers,
                             [&](const auto& header) { return has(header.first) || has(header.second); });
}

// How the log names a request: what follows "?" may hold a session's secrets.
std::string NameOf(const HttpRequest& request) {
  return "The answer from " + request.url.substr(0, request.url.find('?'));
}

}  // namespace

std::string Unescaped(std::string text, bool isQuery) {
  if (isQuery) std::ranges::replace(text, '+', ' ');
  int length = 0;
  const std::unique_ptr<char, void (*)(void*)> plain(
      curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &length), curl_free);
  return plain ? std::string(plain.get(), static_cast<size_t>(length)) : "";
}

struct HttpClient::Transfer {
  HttpRequest request;
  Completion completion;
  HttpResponse response;
  CURLM* multi = nullptr;
  CURL* easy = nullptr;
  curl_slist* headers = nullptr;
  std::string chunks;  // for onChunk, handed over by Poll: curl's callbacks may not touch other requests
  int64_t received = 0;
  int64_t total = 0;
  int64_t reported = 0;
  bool done = false;

  ~Transfer() { Close(); }
  bool Open(CURLM* owner);
  void Finish(CURLcode result);
  void Close();

 private:
  char errorText[CURL_ERROR_SIZE] = "";

  void SetMethod();
  static size_t ReceiveHeader(char* text, size_t, size_t size, void* transfer);
  static size_t ReceiveBody(char* text, size_t, size_t size, void* transfer);
  static int Progress(void* transfer, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t);
};

bool HttpClient::Transfer::Open(CURLM* owner) {
  if (HasLineEnd(request)) {
    response.error = "a line end in the address or a header";
    return false;
  }
  easy = curl_easy_init();
  const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_URL, request.url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 10L);
  set(CURLOPT_SSL_VERIFYPEER, 1L);
  set(CURLOPT_SSL_VERIFYHOST, 2L);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_ACCEPT_ENCODING, "");  // whatever curl can unpack
  set(CURLOPT_CONNECTTIMEOUT, longestConnect);
  set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
  set(CURLOPT_ERRORBUFFER, errorText);
  set(CURLOPT_HEADERFUNCTION, &ReceiveHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_WRITEFUNCTION, &ReceiveBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFOFUNCTION, &Progress);
  set(CURLOPT_XFERINFODATA, this);
  SetMethod();
  for (const auto& [name, value] : request.headers) {
    // "Name;" is how curl is told of a header without a value.
    headers = curl_slist_append(headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
  }
  headers = curl_slist_append(headers, "Expect:");  // don't wait for leave to send a body
  set(CURLOPT_HTTPHEADER, headers);
  multi = owner;
  return curl_multi_add_handle(multi, easy) == CURLM_OK;
}

void HttpClient::Transfer::SetMethod() {
  const std::string& method = request.method;
  if (method == "HEAD") {
    curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
    return;
  }
  if (method == "POST" || !request.body.empty()) {
    curl_easy_setopt(easy, CURLOPT_POST, 1L);
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.c_str());
  }
  if (method != "POST" && (method != "GET" || !request.body.empty())) {
    curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, method.c_str());
  }
}

size_t HttpClient::Transfer::ReceiveHeader(char* text, size_t, size_t size, void* transfer) {
  HttpResponse& response = static_cast<Transfer*>(transfer)->response;
  const std::string_view line(text, size);
  if (line.starts_with("HTTP/")) response.headers.clear();  // another answer, after a redirect
  if (const size_t colon = line.find(':'); colon != line.npos) {
    response.headers.emplace_back(line.substr(0, colon), Trimmed(line.substr(colon + 1)));
  }
  return size;
}

size_t HttpClient::Transfer::ReceiveBody(char* text, size_t, size_t size, void* transfer) {
  auto& self = *static_cast<Transfer*>(transfer);
  long status = 0;
  curl_easy_getinfo(self.easy, CURLINFO_RESPONSE_CODE, &status);
  const bool streamed = self.request.onChunk && status >= 200 && status < 300;
  (streamed ? self.chunks : self.response.body).append(text, size);
  return size;
}

int HttpClient::Transfer::Progress(void* transfer, curl_off_t total, curl_off_t received, curl_off_t,
                                   curl_off_t) {
  auto& self = *static_cast<Transfer*>(transfer);
  self.total = total;
  self.received = received;
  return 0;
}

void HttpClient::Transfer::Finish(CURLcode result) {
  if (result == CURLE_OK) {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    response.status = static_cast<int>(status);
  } else if (result == CURLE_OPERATION_TIMEDOUT) {
    response.error = "timed out";  // the library words it by how far the request came
  } else {
    response.error = errorText[0] ? errorText : curl_easy_strerror(result);
  }
  double connected = 0;  // seconds until then
  curl_easy_getinfo(easy, CURLINFO_PRETRANSFER_TIME, &connected);
  response.reached = connected > 0;
  done = true;
  Close();
}

void HttpClient::Transfer::Close() {
  if (!easy) return;
  if (multi) curl_multi_remove_handle(multi, easy);
  curl_easy_cleanup(easy);
  curl_slist_free_all(headers);
  easy = nullptr;
}

std::string HttpResponse::Header(std::string_view name) const {
  for (const auto& [key, value] : headers) {
    if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
  }
  return "";
}

void HttpClient::MultiCloser::operator()(void* multi) const { curl_multi_cleanup(multi); }

HttpClient::HttpClient()
    : multi([] {
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        return ready == CURLE_OK ? curl_multi_init() : nullptr;
      }()) {}

HttpClient::~HttpClient() = default;

HttpId HttpClient::Send(HttpRequest request, Completion completion) {
  const auto transfer = std::make_shared<Transfer>();
  transfer->request = std::move(request);
  transfer->completion = std::move(completion);
  if (!transfer->Open(multi.get())) {
    transfer->done = true;  // reported by the next Poll, never from in here
    if (transfer->response.error.empty()) transfer->response.error = "the request can't be started";
  }
  transfers.emplace(++lastId, transfer);
  return lastId;
}

void HttpClient::Cancel(HttpId id) { transfers.erase(id); }

void HttpClient::Poll(int waitMilliseconds) {
  int running = 0;
  curl_multi_perform(multi.get(), &running);
  const bool anyDone = std::ranges::any_of(transfers, [](const auto& entry) { return entry.second->done; });
  if (waitMilliseconds > 0 && running > 0 && !anyDone) {
    curl_multi_poll(multi.get(), nullptr, 0, waitMilliseconds, nullptr);
    curl_multi_perform(multi.get(), &running);
  }
  int left = 0;
  while (const CURLMsg* message = curl_multi_info_read(multi.get(), &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    Transfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    transfer->Finish(message->data.result);
  }
  std::vector<HttpId> ids;  // callbacks may add and remove requests
  for (const auto& [id, transfer] : transfers) ids.push_back(id);
  for (const HttpId id : ids) Deliver(id);
}

void HttpClient::Deliver(HttpId id) {
  const auto found = transfers.find(id);
  if (found == transfers.end()) return;
  const auto transfer = found->second;  // kept while its own callbacks run, even when they cancel it
  const HttpRequest& request = transfer->request;
  if (request.onProgress && transfer->received != transfer->reported) {
    transfer->reported = transfer->received;
    Guarded(NameOf(request), [&] { request.onProgress(transfer->received, transfer->total); });
  }
  if (!transfer->chunks.empty() && IsPending(id)) {
    const std::string chunks = std::exchange(transfer->chunks, {});
    Guarded(NameOf(request), [&] { request.onChunk(chunks); });
  }
  if (!transfer->done || !IsPending(id)) return;
  transfers.erase(id);
  if (transfer->completion)
    Guarded(NameOf(request), [&] { transfer->completion(std::move(transfer->response)); });
}
