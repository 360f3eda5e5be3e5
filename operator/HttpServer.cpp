#include "operator/HttpServer.h"

#include <fmt/chrono.h>
#include <netinet/tcp.h>
#include <spdlog/spdlog.h>
#include <sys/resource.h>

#include <array>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/network_v6.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <map>
#include <set>

#include "operator/Operator.h"
#include "operator/RequestQueue.h"

namespace net = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using net::ip::tcp;
using namespace std::chrono_literals;

namespace {

constexpr size_t mostPlayers = 20'000;      // connections, of which a game has a few
constexpr size_t mostAtOneAddress = 2'000;  // a school's, or a whole town's phones
constexpr size_t otherFiles = 200;
// Ten times what the game needs, and twice what a browser does: all wait while one head is read.
constexpr uint32_t longestHead = 4 << 10;
constexpr ptrdiff_t mostFields = 50;
constexpr uint64_t longestBody = 1 << 20;
constexpr uint64_t shortBody = 64 << 10;  // longer ones are taken from signed-in players only
constexpr auto patience = 30s;            // for one message to come or go
constexpr auto longestIdle = 75s;

const Refusal tooLong(413, "The request is too long", {}, 413);
const Refusal packed(415, "Packed requests aren't taken", {}, 415);

using Head = http::request<http::string_body>;

// Every player keeps a file open. Returns how many players there may be.
size_t AllowManyFiles() {
  rlimit limit{};
  getrlimit(RLIMIT_NOFILE, &limit);
  limit.rlim_cur = limit.rlim_max;
  setrlimit(RLIMIT_NOFILE, &limit);
  return std::min<size_t>(mostPlayers, limit.rlim_cur - std::min<size_t>(limit.rlim_cur / 2, otherFiles));
}

Request Read(const Head& message) {
  Request request{std::string(message.method_string()), std::string(message.target()), message.body(), {}};
  if (request.path.starts_with('/')) request.path.erase(0, 1);
  for (const auto& field : message)
    request.headers[std::string(field.name_string())] = std::string(field.value());
  return request;
}

http::response<http::string_body> Write(Response response, bool keepAlive) {
  http::response<http::string_body> message(static_cast<http::status>(response.status), 11);
  message.set(http::field::content_type, response.contentType);
  for (const auto& [name, value] : response.headers) message.set(name, value);
  message.body() = std::move(response.body);
  message.keep_alive(keepAlive);
  message.prepare_payload();
  return message;
}

// What counts as one address: of IPv6 everybody has a whole network. Empty for this machine itself.
std::string LineOf(net::ip::address address) {
  if (address.is_v6() && address.to_v6().is_v4_mapped())
    address = net::ip::make_address_v4(net::ip::v4_mapped, address.to_v6());
  if (address.is_loopback()) return "";
  return address.is_v4() ? address.to_string()
                         : net::ip::make_network_v6(address.to_v6(), 64).network().to_string();
}

// As the proxy has added it to whatever the player may have claimed.
std::string LineBehindProxy(std::string_view forwardedFor) {
  forwardedFor.remove_prefix(forwardedFor.find_last_of(", ") + 1);
  boost::system::error_code unreadable;
  const auto address = net::ip::make_address(forwardedFor, unreadable);
  return unreadable ? "" : LineOf(address);
}

// A stream's socket, with what its two coroutines share.
struct Line {
  beast::tcp_stream stream;
  net::steady_timer news;
  bool closed = false;

  explicit Line(beast::tcp_stream given) : stream(std::move(given)), news(stream.get_executor()) {}
};

}  // namespace

struct HttpServer::Sockets {
  net::io_context io{1};
  tcp::acceptor acceptor{io};
};

// All of it runs on the thread of `Run`; only the operator's work is done elsewhere.
class HttpServer::Service {
 public:
  Service(Operator& host, Sockets& sockets, std::chrono::milliseconds pulse, bool isBehindProxy)
      : host(host), sockets(sockets), pulse(pulse), isBehindProxy(isBehindProxy), queue(host) {}
  ~Service() {
    for (const std::string& name : lines) host.Disconnect(name);
  }

  net::awaitable<void> Accept() {
    while (true) {
      try {
        tcp::socket socket = co_await sockets.acceptor.async_accept(net::use_awaitable);
        if (players >= most) continue;
        socket.set_option(tcp::no_delay(true));
        net::co_spawn(sockets.io, Serve(beast::tcp_stream(std::move(socket))), net::detached);
        continue;
      } catch (const boost::system::system_error& error) {
        if (error.code() == net::error::operation_aborted) co_return;
        spdlog::warn("A player can't be let in: {}", error.what());
      }
      net::steady_timer pause(sockets.io, 100ms);  // until others have left
      co_await pause.async_wait(net::use_awaitable);
    }
  }

 private:
  Operator& host;
  Sockets& sockets;
  const std::chrono::milliseconds pulse;
  const bool isBehindProxy;
  const size_t most = AllowManyFiles();
  size_t players = 0;
  std::map<std::string, size_t> playersAt;  // by line
  std::set<std::string> lines;
  RequestQueue queue;

  net::awaitable<Response> Ask(Request request, bool onlyHead = false) {
    const auto start = [this, onlyHead](auto handler, Request asked) {
      auto waiting = std::make_shared<decltype(handler)>(std::move(handler));
      queue.Add(std::move(asked), onlyHead, [this, waiting](Response response) {
        net::post(sockets.io, [waiting, response = std::move(response)]() mutable {
          std::move (*waiting)(std::move(response));
        });
      });
    };
    return net::async_initiate<const net::use_awaitable_t<>, void(Response)>(start, net::use_awaitable,
                                                                             std::move(request));
  }

  net::awaitable<void> Serve(beast::tcp_stream stream) {
    boost::system::error_code gone;
    const std::string line = LineOf(stream.socket().remote_endpoint(gone).address());
    if (gone || (playersAt[line] >= mostAtOneAddress && !line.empty())) co_return;
    ++players;
    ++playersAt[line];
    try {
      beast::flat_buffer buffer;
      while (co_await Exchange(stream, buffer, line)) {
      }
    } catch (const boost::system::system_error&) {
      // The player is gone.
    }
    --players;
    if (--playersAt[line] == 0) playersAt.erase(line);
  }

  // One request and its answer. Returns whether another may follow.
  net::awaitable<bool> Exchange(beast::tcp_stream& stream, beast::flat_buffer& buffer,
                                const std::string& line) {
    http::request_parser<http::string_body> parser;
    parser.header_limit(longestHead);
    parser.body_limit(longestBody);
    stream.expires_after(longestIdle);
    boost::system::error_code problem;
    co_await http::async_read_header(stream, buffer, parser,
                                     net::redirect_error(net::use_awaitable, problem));
    if (problem == http::error::body_limit) co_return co_await Refuse(stream, tooLong.Answer());
    const Head& head = parser.get();
    if (problem || std::distance(head.begin(), head.end()) > mostFields) co_return false;
    if (head.target() == "/events" && head.method() == http::verb::get) {
      co_await Stream(std::make_shared<Line>(std::move(stream)));
      co_return false;
    }
    if (!head[http::field::content_encoding].empty()) co_return co_await Refuse(stream, packed.Answer());
    if (parser.chunked() || parser.content_length().value_or(0) > shortBody) {
      Response allowed = co_await Ask(Read(head), true);
      if (allowed.status != 200) co_return co_await Refuse(stream, std::move(allowed));
    }
    stream.expires_after(patience);
    co_await http::async_read(stream, buffer, parser, net::redirect_error(net::use_awaitable, problem));
    if (problem == http::error::body_limit) co_return co_await Refuse(stream, tooLong.Answer());
    if (problem) co_return false;
    const bool keepAlive = head.keep_alive();
    Request request = Read(head);
    request.line = line.empty() && isBehindProxy ? LineBehindProxy(head["X-Forwarded-For"]) : line;
    if (auto response = host.AnswerAtOnce(request))
      co_return co_await Send(stream, std::move(*response), keepAlive);
    co_return co_await Send(stream, co_await Ask(std::move(request)), keepAlive);
  }

  net::awaitable<bool> Send(beast::tcp_stream& stream, Response response, bool keepAlive) {
    auto message = Write(std::move(response), keepAlive);
    message.set(mark, "1");
    message.set(http::field::date, fmt::format("{:%a, %d %b %Y %T} GMT", fmt::gmtime(host.Now() / 1000)));
    stream.expires_after(patience);
    co_await http::async_write(stream, message, net::use_awaitable);
    co_return keepAlive;
  }
  // The rest of the request is still coming. A socket that closes on it would take the answer along.
  net::awaitable<bool> Refuse(beast::tcp_stream& stream, Response response) {
    co_await Send(stream, std::move(response), false);
    stream.socket().shutdown(tcp::socket::shutdown_send);
    std::array<char, 16 << 10> unread;
    stream.expires_after(2s);
    while (true) co_await stream.async_read_some(net::buffer(unread), net::use_awaitable);
  }

  net::awaitable<void> Stream(std::shared_ptr<Line> line) {
    const std::string name = host.Connect([this, weak = std::weak_ptr(line)] {
      net::post(sockets.io, [weak] {
        if (const auto woken = weak.lock()) woken->news.cancel();
      });
    });
    lines.insert(name);
    // Whoever vanished without a word doesn't confirm the signs of life.
    const unsigned longestSilence = 10'000;
    setsockopt(line->stream.socket().native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &longestSilence,
               sizeof longestSilence);
    net::co_spawn(sockets.io, NoticeEnd(line), net::detached);
    try {
      co_await Push(*line, name);
    } catch (const boost::system::system_error&) {
      // The player is gone.
    }
    line->stream.close();
    lines.erase(name);
    co_await Ask({"DELETE", "connections/" + name, {}, {}});
  }

  net::awaitable<void> Push(Line& line, const std::string& name) {
    std::string text =
        "HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\nCache-Control: no-cache\r\n"
        "Connection: close\r\n\r\ndata: " +
        JsonText({{"connection", name}}) + "\n\n";
    while (!line.closed) {
      line.stream.expires_after(patience);
      co_await net::async_write(line.stream, net::buffer(text), net::use_awaitable);
      text.clear();
      const auto take = [&] {
        for (const std::string& event : host.database.connections.Take(name))
          text += "data: " + event + "\n\n";
        return !text.empty();
      };
      if (take()) continue;
      line.news.expires_after(pulse);
      boost::system::error_code woken;
      co_await line.news.async_wait(net::redirect_error(net::use_awaitable, woken));
      if (!host.database.connections.IsOpen(name)) co_return;
      if (!take()) text = ":\n\n";
    }
  }

  // Nothing more is expected from the player's side, so whatever comes is the end.
  net::awaitable<void> NoticeEnd(std::shared_ptr<Line> line) {
    char byte = 0;
    boost::system::error_code ended;
    co_await line->stream.socket().async_read_some(net::buffer(&byte, 1),
                                                   net::redirect_error(net::use_awaitable, ended));
    line->closed = true;
    line->news.cancel();
  }
};

HttpServer::HttpServer(std::chrono::milliseconds pulse, bool isBehindProxy)
    : pulse(pulse), isBehindProxy(isBehindProxy), sockets(std::make_unique<Sockets>()) {}

HttpServer::~HttpServer() = default;

int HttpServer::Bind(const std::string& address, int port) {
  boost::system::error_code problem;
  const tcp::endpoint endpoint(net::ip::make_address(address, problem), static_cast<uint16_t>(port));
  tcp::acceptor& acceptor = sockets->acceptor;
  if (!problem) acceptor.open(endpoint.protocol(), problem);
  // For a restart; a port on which somebody listens still can't be had.
  if (!problem) acceptor.set_option(tcp::acceptor::reuse_address(true), problem);
  if (!problem) acceptor.bind(endpoint, problem);
  if (!problem) acceptor.listen(4096, problem);
  return problem ? 0 : acceptor.local_endpoint().port();
}

void HttpServer::Run(Operator& host) {
  Service service(host, *sockets, pulse, isBehindProxy);
  net::co_spawn(sockets->io, service.Accept(), net::detached);
  sockets->io.run();
}

void HttpServer::Stop() { sockets->io.stop(); }
