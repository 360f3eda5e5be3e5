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
#include <list>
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

constexpr size_t otherFiles = 200;
constexpr auto patience = 30s;  // for one message to come or go
constexpr auto longestIdle = 75s;
constexpr size_t atOnce = 64 << 10;  // bytes of events

const Refusal tooLong(413, "The request is too long", {}, 413);
const Refusal packed(415, "Packed requests aren't taken", {}, 415);

using Head = http::request<http::string_body>;

// Every connection keeps a file open. Returns how many there may be.
size_t AllowManyFiles() {
  rlimit limit{};
  getrlimit(RLIMIT_NOFILE, &limit);
  limit.rlim_cur = limit.rlim_max;
  setrlimit(RLIMIT_NOFILE, &limit);
  return limit.rlim_cur - std::min<size_t>(limit.rlim_cur / 2, otherFiles);
}

// Takes the body along, which may be long. Of fields with the same name the last one counts: a proxy adds its
// own after those of the player.
Request Read(Head& message) {
  Request request{
      std::string(message.method_string()), std::string(message.target()), std::move(message.body()), {}};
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

// What counts as one address: with IPv6 every home has a whole network. Empty for this machine itself.
std::string LineOf(net::ip::address address) {
  if (address.is_v6() && address.to_v6().is_v4_mapped())
    address = net::ip::make_address_v4(net::ip::v4_mapped, address.to_v6());
  if (address.is_loopback()) return "";
  return address.is_v4() ? address.to_string()
                         : net::ip::make_network_v6(address.to_v6(), 56).network().to_string();
}

// As the proxy has added it to whatever the player may have claimed.
std::string LineBehindProxy(std::string_view forwardedFor) {
  forwardedFor.remove_prefix(forwardedFor.find_last_of(", ") + 1);
  boost::system::error_code unreadable;
  const auto address = net::ip::make_address(forwardedFor, unreadable);
  return unreadable ? "" : LineOf(address);
}

// One connection. Over some of them the operator streams events.
struct Guest {
  beast::tcp_stream stream;
  net::steady_timer news;
  std::string name;  // as the operator knows the stream of events
  size_t bytes = 0;  // of a long request, or an answer, on their way
  bool closed = false;

  explicit Guest(tcp::socket socket) : stream(std::move(socket)), news(stream.get_executor()) {}
};

}  // namespace

struct HttpServer::Sockets {
  net::io_context io{1};
  tcp::acceptor acceptor{io};
};

// All of it runs on the thread of `Run`; only the operator's work is done elsewhere.
class HttpServer::Service {
 public:
  Service(Operator& host, Sockets& sockets, const HttpServer& server)
      : host(host), sockets(sockets), server(server), queue(host) {}
  ~Service() {
    for (const std::string& name : streams) host.Disconnect(name);
  }

  net::awaitable<void> Accept() {
    while (true) {
      try {
        tcp::socket socket = co_await sockets.acceptor.async_accept(net::use_awaitable);
        socket.set_option(tcp::no_delay(true));
        net::co_spawn(sockets.io, Serve(std::make_shared<Guest>(std::move(socket))), net::detached);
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
  const HttpServer& server;
  const size_t most = std::min(server.mostConnections, AllowManyFiles());
  using Guests = std::list<Guest*>;      // those that were used last at the end
  std::map<std::string, Guests> guests;  // by line
  size_t guestCount = 0;
  std::set<std::string> streams;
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

  net::awaitable<void> Serve(std::shared_ptr<Guest> guest) {
    boost::system::error_code gone;
    const std::string line = LineOf(guest->stream.socket().remote_endpoint(gone).address());
    if (gone || !HasRoomAt(line)) co_return;
    ++guestCount;
    Guests& here = guests[line];
    const auto place = here.insert(here.end(), guest.get());
    try {
      beast::flat_buffer buffer;
      while (co_await Exchange(guest, buffer, line)) here.splice(here.end(), here, place);
    } catch (const boost::system::system_error&) {
      // The player is gone.
    }
    --guestCount;
    here.erase(place);
    if (here.empty()) guests.erase(line);
  }

  // Nobody can keep the others out by opening connections.
  bool HasRoomAt(const std::string& line) {
    const auto here = guests.find(line);
    if (!line.empty() && here != guests.end() && here->second.size() >= limits::connectionsAtOne)
      return MakeRoom(here->second);
    const auto size = [](const auto& at) { return at.second.size(); };
    return guestCount < most || MakeRoom(std::ranges::max_element(guests, {}, size)->second);
  }

  // The connection that was unused for longest goes: a game opens another one by itself. Players keep those
  // over which they hear of events, as long as they have few.
  bool MakeRoom(Guests& here) {
    constexpr int looks = 50;
    for (int i = 0; i < looks; ++i) {
      here.splice(here.end(), here, here.begin());
      Guest& guest = *here.back();
      if (!guest.stream.socket().is_open() || host.database.connections.IsNeeded(guest.name)) continue;
      guest.stream.close();
      return true;
    }
    return false;
  }

  // Whoever sends or takes slowly keeps the operator's memory busy. Notes what of this guest is on its way.
  bool HasMemoryFor(Guest& guest, size_t bytes, const std::string& line) const {
    guest.bytes = bytes;
    if (line.empty() || bytes <= limits::longestOfStranger) return true;
    size_t here = 0;
    for (const Guest* each : guests.at(line)) here += each->bytes;
    return here <= limits::bytesAtOne;
  }

  // One request and its answer. Returns whether another may follow.
  net::awaitable<bool> Exchange(const std::shared_ptr<Guest>& guest, beast::flat_buffer& buffer,
                                const std::string& line) {
    beast::tcp_stream& stream = guest->stream;
    http::request_parser<http::string_body> parser;
    parser.header_limit(limits::longestHead);
    parser.body_limit(limits::longestBody);
    stream.expires_after(longestIdle);
    boost::system::error_code problem;
    co_await http::async_read_header(stream, buffer, parser,
                                     net::redirect_error(net::use_awaitable, problem));
    if (problem == http::error::body_limit) co_return co_await Refuse(stream, tooLong.Answer());
    Head& head = parser.get();
    if (problem || std::distance(head.begin(), head.end()) > limits::mostFields) co_return false;
    if (head.target() == "/events" && head.method() == http::verb::get) {
      co_await Stream(guest);
      co_return false;
    }
    if (!head[http::field::content_encoding].empty()) co_return co_await Refuse(stream, packed.Answer());
    if (parser.chunked() || parser.content_length().value_or(0) > limits::longestOfStranger) {
      if (!HasMemoryFor(*guest, parser.content_length().value_or(limits::longestBody), line))
        co_return co_await Refuse(stream, AskLater().Answer());
      Response allowed = co_await Ask(Read(head), true);
      if (allowed.status != 200) co_return co_await Refuse(stream, std::move(allowed));
    }
    stream.expires_after(patience);
    co_await http::async_read(stream, buffer, parser, net::redirect_error(net::use_awaitable, problem));
    if (problem == http::error::body_limit) co_return co_await Refuse(stream, tooLong.Answer());
    if (problem) co_return false;
    const bool keepAlive = head.keep_alive();
    Request request = Read(head);
    request.line =
        line.empty() && server.isBehindProxy ? LineBehindProxy(request.headers["X-Forwarded-For"]) : line;
    auto passedOn = host.PassOn(request);
    Response response = passedOn ? std::move(*passedOn) : co_await Ask(std::move(request));
    if (!HasMemoryFor(*guest, response.body.size(), line)) co_return false;
    const bool goesOn = co_await Send(stream, std::move(response), keepAlive);
    guest->bytes = 0;
    co_return goesOn;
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

  net::awaitable<void> Stream(std::shared_ptr<Guest> guest) {
    const std::string name = guest->name = host.Connect([this, weak = std::weak_ptr(guest)] {
      net::post(sockets.io, [this, weak] {
        const auto woken = weak.lock();
        if (!woken) return;
        woken->news.cancel();
        // Whoever takes nothing would keep what is on its way for long.
        if (!host.database.connections.IsOpen(woken->name)) woken->stream.close();
      });
    });
    streams.insert(name);
    // Whoever vanished without a word doesn't confirm the signs of life.
    const unsigned longestSilence = 10'000;
    setsockopt(guest->stream.socket().native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &longestSilence,
               sizeof longestSilence);
    net::co_spawn(sockets.io, NoticeEnd(guest), net::detached);
    try {
      co_await Push(*guest);
    } catch (const boost::system::system_error&) {
      // The player is gone.
    }
    guest->stream.close();
    streams.erase(name);
    co_await Ask({"DELETE", "connections/" + name, {}, {}});
  }

  net::awaitable<void> Push(Guest& guest) {
    std::string text =
        "HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\nCache-Control: no-cache\r\n"
        "X-Accel-Buffering: no\r\nConnection: close\r\n\r\ndata: " +
        JsonText({{"connection", guest.name}}) + "\n\n";
    while (!guest.closed) {
      guest.stream.expires_after(patience);
      co_await net::async_write(guest.stream, net::buffer(text), net::use_awaitable);
      text.clear();
      text.shrink_to_fit();  // thousands of players may have had a long one
      const auto take = [&] {
        for (const std::string& event : host.database.connections.Take(guest.name, atOnce))
          text += "data: " + event + "\n\n";
        return !text.empty();
      };
      if (take()) continue;
      guest.news.expires_after(server.pulse);
      boost::system::error_code woken;
      co_await guest.news.async_wait(net::redirect_error(net::use_awaitable, woken));
      if (!host.database.connections.IsOpen(guest.name)) co_return;
      if (!take()) text = ":\n\n";
    }
  }

  // Nothing more is expected from the player's side, so whatever comes is the end.
  net::awaitable<void> NoticeEnd(std::shared_ptr<Guest> guest) {
    char byte = 0;
    boost::system::error_code ended;
    co_await guest->stream.socket().async_read_some(net::buffer(&byte, 1),
                                                    net::redirect_error(net::use_awaitable, ended));
    guest->closed = true;
    guest->news.cancel();
  }
};

HttpServer::HttpServer(std::chrono::milliseconds pulse, bool isBehindProxy, size_t mostConnections)
    : pulse(pulse),
      isBehindProxy(isBehindProxy),
      mostConnections(mostConnections),
      sockets(std::make_unique<Sockets>()) {}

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
  Service service(host, *sockets, *this);
  net::co_spawn(sockets->io, service.Accept(), net::detached);
  sockets->io.run();
}

void HttpServer::Stop() { sockets->io.stop(); }
