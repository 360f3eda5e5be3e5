#include "operator/HttpServer.h"

#include <httplib.h>

#include "operator/Operator.h"

namespace {

// Every stream keeps a thread, and so does every open line between two requests.
constexpr size_t threads = 64;
constexpr size_t longestBody = 16 << 20;

void Forward(Operator& host, const httplib::Request& request, httplib::Response& response) {
  Headers headers;
  for (const auto& [name, value] : request.headers) headers[name] = value;
  const Response answer = host.Handle({request.method, request.target, request.body, std::move(headers)});
  response.status = answer.status;
  for (const auto& [name, value] : answer.headers) response.set_header(name, value);
  response.set_content(answer.body, answer.contentType);
}

void Stream(Operator& host, std::chrono::milliseconds pulse, httplib::Response& response) {
  const std::string connection = host.Connect();
  host.database.connections.Send(connection, {{"connection", connection}});
  response.set_header("Cache-Control", "no-cache");
  response.set_chunked_content_provider(
      "text/event-stream",
      [&host, connection, pulse](size_t, httplib::DataSink& sink) {
        if (!host.database.connections.Wait(connection, pulse)) return false;
        std::string text;
        for (const Json& event : host.TakeEvents(connection)) text += "data: " + JsonText(event) + "\n\n";
        if (text.empty()) text = ":\n\n";
        return sink.write(text.data(), text.size());
      },
      [&host, connection](bool) { host.Disconnect(connection); });
}

}  // namespace

struct HttpServer::Sockets : httplib::Server {};

HttpServer::HttpServer(Operator& host, std::chrono::milliseconds pulse)
    : host(host), sockets(std::make_unique<Sockets>()) {
  sockets->new_task_queue = [] { return new httplib::ThreadPool(threads); };
  sockets->set_payload_max_length(longestBody);
  sockets->set_tcp_nodelay(true);
  const auto forward = [&host](const httplib::Request& request, httplib::Response& response) {
    Forward(host, request, response);
  };
  sockets->Get("/events", [&host, pulse](const httplib::Request&, httplib::Response& response) {
    Stream(host, pulse, response);
  });
  sockets->Get(".*", forward);
  sockets->Post(".*", forward);
  sockets->Put(".*", forward);
  sockets->Patch(".*", forward);
  sockets->Delete(".*", forward);
}

HttpServer::~HttpServer() = default;

int HttpServer::Bind(const std::string& address, int port) {
  if (port == 0) return std::max(sockets->bind_to_any_port(address.c_str()), 0);
  return sockets->bind_to_port(address.c_str(), port) ? port : 0;
}

void HttpServer::Run() { sockets->listen_after_bind(); }

void HttpServer::Stop() {
  host.database.connections.CloseAll();
  sockets->stop();
}
