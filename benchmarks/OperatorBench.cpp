#include <benchmark/benchmark.h>
#include <stdlib.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <chrono>
#include <ctime>
#include <thread>

#include "operator/HttpServer.h"
#include "operator/Operator.h"

namespace {

namespace net = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using net::ip::tcp;
using Clock = std::chrono::steady_clock;

constexpr auto untilAllAreIn = std::chrono::seconds(3);

int64_t EpochMilliseconds() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(
             std::chrono::system_clock::now().time_since_epoch())
      .count();
}

struct Folder {
  std::string path = "/tmp/operator-bench-XXXXXX";
  Folder() { path = mkdtemp(path.data()); }
  ~Folder() { std::filesystem::remove_all(path); }
};

struct Player {
  std::string uid, idToken, session, customer;
};

// Answers one request for each player, all at once.
std::vector<Json> AskForAll(Operator& host, const std::vector<Request>& requests) {
  std::vector<Operator::Exchange> exchanges;
  for (const Request& request : requests) exchanges.push_back({request});
  std::vector<Operator::Exchange*> pointers;
  for (auto& exchange : exchanges) pointers.push_back(&exchange);
  host.Answer(pointers);
  std::vector<Json> answers;
  for (const auto& exchange : exchanges) answers.push_back(ParseJson(exchange.response.body));
  return answers;
}

std::vector<Player> SignInPlayers(Operator& host, int count) {
  std::vector<Player> players;
  std::vector<Request> requests(count, {"POST", "identity/anonymous", {}, {}});
  for (const Json& account : AskForAll(host, requests))
    players.push_back({account.at("uid"), account.at("idToken"), {}, {}});
  for (int i = 0; i < count; ++i)
    requests[i] = {"POST", "authorisation/session", JsonText({{"token", players[i].idToken}}), {}};
  const auto sessions = AskForAll(host, requests);
  for (int i = 0; i < count; ++i) {
    players[i].session = sessions[i].at("token");
    players[i].customer = sessions[i].at("customerId");
  }
  return players;
}

// Keeps a line open and asks for something now and then, as a game does on its menus.
struct Crowd {
  net::io_context io{1};
  const tcp::endpoint server;
  const int count;
  const std::chrono::milliseconds betweenRequests;
  const Clock::time_point end;
  const std::clock_t began = std::clock();
  std::vector<double> milliseconds;
  int lines = 0, failures = 0;

  Crowd(int port, int count, std::chrono::milliseconds betweenRequests, std::chrono::seconds length)
      : server(net::ip::make_address("127.0.0.1"), static_cast<uint16_t>(port)),
        count(count),
        betweenRequests(betweenRequests),
        end(Clock::now() + untilAllAreIn + length) {}

  double Slowest5Percent() {
    std::ranges::sort(milliseconds);
    return milliseconds.empty() ? 0 : milliseconds[milliseconds.size() * 95 / 100];
  }

  // Returns the connection's name.
  net::awaitable<std::string> OpenLine(tcp::socket& socket) {
    co_await socket.async_connect(server, net::use_awaitable);
    const std::string request = "GET /events HTTP/1.1\r\nHost: x\r\n\r\n", mark = "\"connection\":\"";
    co_await net::async_write(socket, net::buffer(request), net::use_awaitable);
    std::string text;
    std::array<char, 4096> part;
    while (text.find("\"}\n") == text.npos)
      text.append(part.data(), co_await socket.async_read_some(net::buffer(part), net::use_awaitable));
    const size_t name = text.find(mark) + mark.size();
    co_return text.substr(name, text.find('"', name) - name);
  }

  net::awaitable<void> Listen(const Player& player) {
    tcp::socket socket(io);
    const std::string connection = co_await OpenLine(socket);
    ++lines;
    beast::tcp_stream stream(io);
    co_await stream.async_connect(server, net::use_awaitable);
    stream.socket().set_option(tcp::no_delay(true));
    co_await Ask(stream, player, http::verb::put, "/connections/" + connection + "/listeners/1",
                 JsonText({{"path", "cust_profiles/" + player.customer}}));
    std::array<char, 4096> part;
    while (true) co_await socket.async_read_some(net::buffer(part), net::use_awaitable);
  }

  net::awaitable<void> Ask(beast::tcp_stream& stream, const Player& player, http::verb verb,
                           std::string target, std::string body) {
    http::request<http::string_body> request(verb, target, 11, std::move(body));
    request.set(http::field::host, "x");
    request.set(http::field::authorization, "Bearer " + player.idToken);
    request.set("sessionToken", player.session);
    request.prepare_payload();
    co_await http::async_write(stream, request, net::use_awaitable);
    beast::flat_buffer buffer;
    http::response<http::string_body> response;
    co_await http::async_read(stream, buffer, response, net::use_awaitable);
    if (response.result() != http::status::ok) ++failures;
  }

  net::awaitable<void> Play(const Player& player, int number) {
    beast::tcp_stream stream(io);
    co_await stream.async_connect(server, net::use_awaitable);
    stream.socket().set_option(tcp::no_delay(true));
    net::steady_timer pause(io, untilAllAreIn + betweenRequests * number / count);
    for (int turn = number; Clock::now() < end; ++turn) {
      co_await pause.async_wait(net::use_awaitable);
      const Clock::time_point asked = Clock::now();
      const std::string profile = "/database/cust_profiles/" + player.customer;
      if (turn % 4 == 0) {
        co_await Ask(stream, player, http::verb::put, profile + "/onlineV2", "1");
      } else if (turn % 4 == 1) {
        co_await Ask(stream, player, http::verb::post, "/customers/" + player.customer + "/currency", "[]");
      } else {
        co_await Ask(stream, player, http::verb::get, profile, "");
      }
      milliseconds.push_back(std::chrono::duration<double, std::milli>(Clock::now() - asked).count());
      pause.expires_at(asked + betweenRequests);
    }
  }
};

// Says "true" to whatever it is asked. How long that takes is the share of the machine and of the players.
class BarePeer {
 public:
  BarePeer() {
    net::co_spawn(io, Accept(), net::detached);
    thread = std::thread([this] { io.run(); });
  }
  ~BarePeer() {
    io.stop();
    thread.join();
  }
  // The milliseconds within which 95% of so many players' requests are answered.
  double Measure(int count, std::chrono::milliseconds betweenRequests) {
    Crowd crowd(acceptor.local_endpoint().port(), count, betweenRequests, std::chrono::seconds(3));
    const Player nobody;
    for (int i = 0; i < count; ++i) net::co_spawn(crowd.io, crowd.Play(nobody, i), net::detached);
    crowd.io.run_until(crowd.end);
    return crowd.Slowest5Percent();
  }

 private:
  net::io_context io{1};
  tcp::acceptor acceptor{io, {net::ip::make_address("127.0.0.1"), 0}};
  std::thread thread;

  net::awaitable<void> Accept() {
    while (true) net::co_spawn(io, Serve(co_await acceptor.async_accept(net::use_awaitable)), net::detached);
  }
  static net::awaitable<void> Serve(tcp::socket socket) {
    socket.set_option(tcp::no_delay(true));
    beast::flat_buffer buffer;
    http::response<http::string_body> answer(http::status::ok, 11, "true");
    answer.prepare_payload();
    while (true) {
      http::request<http::string_body> request;
      co_await http::async_read(socket, buffer, request, net::use_awaitable);
      co_await http::async_write(socket, answer, net::use_awaitable);
    }
  }
};

// What the players measured, and beside it what a peer without any work would have cost them.
void Report(benchmark::State& state, Crowd& crowd, int expected) {
  auto& times = crowd.milliseconds;
  if (crowd.lines < expected || crowd.failures > 0 || times.empty())
    return state.SkipWithError("players were lost");
  state.counters["lines"] = crowd.lines;
  state.counters["requests"] = static_cast<double>(times.size());
  // Of operator and players together; on a busy machine it tells more than the waiting.
  state.counters["cpu_ms"] = 1000.0 * static_cast<double>(std::clock() - crowd.began) / CLOCKS_PER_SEC /
                             static_cast<double>(times.size());
  state.counters["95%_ms"] = crowd.Slowest5Percent();
  state.counters["half_ms"] = times[times.size() / 2];
  state.counters["bare_95%_ms"] = BarePeer().Measure(expected, crowd.betweenRequests);
}

struct ServedOperator {
  const Folder folder;
  Operator host{{.data = folder.path, .now = EpochMilliseconds, .isShared = true}};
  HttpServer server;
  const int port = server.Bind("127.0.0.1", 0);
  std::thread serving{[this] { server.Run(host); }};
  ~ServedOperator() {
    server.Stop();
    serving.join();
  }
};

void ThousandPlayers(benchmark::State& state) {
  constexpr int playerCount = 1000;
  ServedOperator served;
  const std::vector<Player> players = SignInPlayers(served.host, playerCount);
  for (auto _ : state) {
    Crowd crowd(served.port, playerCount, std::chrono::seconds(2), std::chrono::seconds(8));
    for (int i = 0; i < playerCount; ++i) {
      net::co_spawn(crowd.io, crowd.Listen(players[i]), net::detached);
      net::co_spawn(crowd.io, crowd.Play(players[i], i), net::detached);
    }
    crowd.io.run_until(crowd.end + std::chrono::seconds(1));
    Report(state, crowd, playerCount);
  }
}
BENCHMARK(ThousandPlayers)->Iterations(1)->Unit(benchmark::kSecond);

// Two players in each room; one moves, the other hears of it.
struct Matches : Crowd {
  using Crowd::Crowd;

  static std::string Rooms(const std::string& connection) { return "/connections/" + connection + "/rooms"; }
  static std::string Requests(int first, Json request) {
    return JsonText({{"first", first}, {"requests", Json::array({std::move(request)})}});
  }
  static int64_t Microseconds() {
    return std::chrono::duration_cast<std::chrono::microseconds>(Clock::now().time_since_epoch()).count();
  }

  net::awaitable<void> Play(const Player& player, int number) {
    net::steady_timer pause(io, std::chrono::seconds(1) * number / count);  // they don't come all at once
    co_await pause.async_wait(net::use_awaitable);
    tcp::socket events(io);
    const std::string connection = co_await OpenLine(events);
    beast::tcp_stream stream(io);
    co_await stream.async_connect(server, net::use_awaitable);
    stream.socket().set_option(tcp::no_delay(true));
    co_await Ask(stream, player, http::verb::put, Rooms(connection), JsonText({{"version", "1"}}));
    const std::string room = "match" + std::to_string(number / 2);
    const bool isHost = number % 2 == 0;
    pause.expires_after(std::chrono::seconds(isHost ? 0 : 1));
    co_await pause.async_wait(net::use_awaitable);
    const Json enter = isHost ? Json{{"do", "create"}, {"name", room}} : Json{{"do", "join"}, {"name", room}};
    co_await Ask(stream, player, http::verb::post, Rooms(connection), Requests(0, enter));
    if (!isHost) co_return co_await Hear(events);
    pause.expires_after(std::chrono::seconds(2) + betweenRequests * number / count);
    for (int turn = 1; Clock::now() < end; ++turn) {
      co_await pause.async_wait(net::use_awaitable);
      pause.expires_after(betweenRequests);
      co_await Ask(stream, player, http::verb::post, Rooms(connection),
                   Requests(turn, {{"do", "properties"}, {"properties", {{"sent", Microseconds()}}}}));
    }
    pause.expires_at(end + std::chrono::seconds(1));  // all leave together
    co_await pause.async_wait(net::use_awaitable);
  }
  net::awaitable<void> Hear(tcp::socket& events) {
    ++lines;
    std::array<char, 4096> part;
    while (true) {
      const size_t size = co_await events.async_read_some(net::buffer(part), net::use_awaitable);
      const std::string_view text(part.data(), size);
      constexpr std::string_view mark = "{\"sent\":";
      for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1))
        milliseconds.push_back(
            static_cast<double>(Microseconds() - std::atoll(text.data() + at + mark.size())) / 1000);
    }
  }
};

void ThreeThousandInMatches(benchmark::State& state) {
  constexpr int playerCount = 3000;
  ServedOperator served;
  const std::vector<Player> players = SignInPlayers(served.host, playerCount);
  for (auto _ : state) {
    Matches matches(served.port, playerCount, std::chrono::milliseconds(500), std::chrono::seconds(8));
    for (int i = 0; i < playerCount; ++i)
      net::co_spawn(matches.io, matches.Play(players[i], i), net::detached);
    matches.io.run_until(matches.end + std::chrono::seconds(1));
    Report(state, matches, playerCount / 2);
  }
}
BENCHMARK(ThreeThousandInMatches)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
