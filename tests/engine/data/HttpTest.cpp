/*
 * Runs the client against a real server on this machine, which the fixture starts on a thread of
 * its own for each test. Send only queues a request; callbacks run while the test's thread calls
 * Poll, so tests poll until nothing is pending and then compare. The cases cover plain requests,
 * failures, timeouts, cancelling, streamed events and callbacks that themselves send, cancel or
 * throw.
 */
#include "engine/data/Http.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <thread>

#include "engine/data/Log.h"

namespace {

struct HttpTest : testing::Test {
  httplib::Server server;
  std::thread thread;
  std::string base;
  HttpClient client;

  void SetUp() override {
    server.set_tcp_nodelay(true);
    server.set_keep_alive_max_count(1);  // an idle connection would hold up the end
    server.Get("/hello", [](const auto& request, auto& response) {
      // Returns the received header to the client, so a test can see whether it survived a
      // redirect.
      response.set_header("X-Seen", request.get_header_value("sessionToken"));
      response.set_content("hello", "text/plain");
    });
    const auto echo = [](const auto& request, auto& response) {
      response.set_content(request.method + " " + request.body, "text/plain");
    };
    server.Post("/echo", echo).Put("/echo", echo).Patch("/echo", echo).Delete("/echo", echo);
    server.Get("/moved", [](const auto&, auto& response) { response.set_redirect("/hello"); });
    // Leads from a web address to a local file, which the client must refuse to follow.
    server.Get("/file", [](const auto&, auto& response) { response.set_redirect("file:///etc/hostname"); });
    server.Get("/stream", [](const auto&, auto& response) {
      response.set_chunked_content_provider("text/event-stream", [](size_t, httplib::DataSink& sink) {
        // The first cut falls inside the word data, so a parser must keep unfinished lines between
        // chunks. The rest brings a comment line, both kinds of line end and an event with two
        // data lines.
        for (const std::string part :
             {"event: put\nda", "ta: 1\n\n", ": alive\n\ndata: 2\r\ndata: 3\r\n\r\n"}) {
          sink.write(part.data(), part.size());
        }
        sink.done();
        return true;
      });
    });
    // Binding before the thread starts makes the port known here; the system picks a free one. The
    // wait below keeps a test from sending or stopping before the server runs.
    const int port = server.bind_to_any_port("127.0.0.1");
    base = "http://127.0.0.1:" + std::to_string(port);
    thread = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  void TearDown() override {
    // Makes the listening call return; without it the join would wait forever.
    server.stop();
    thread.join();
  }

  // Sends one request and waits for its answer. The callback refers to local variables, which is
  // sound because the loop does not end while the request is pending.
  HttpResponse Fetch(HttpRequest request) {
    HttpResponse result;
    int calls = 0;
    client.Send(std::move(request), [&](HttpResponse response) {
      result = std::move(response);
      ++calls;
    });
    EXPECT_EQ(calls, 0) << "never from inside Send";
    while (client.PendingCount() > 0) client.Poll(100);
    // One more poll would bring out a second callback, which the count below then catches.
    client.Poll();
    EXPECT_EQ(calls, 1);
    return result;
  }
};

TEST_F(HttpTest, SendsMethodsHeadersAndBodies) {
  // The redirect ends at /hello on the same server, where the session header must still arrive.
  // Header names are found whatever their case: X-Seen is asked for as x-seen.
  const auto hello = Fetch({.url = base + "/moved", .headers = {{"sessionToken", "abc"}}});
  EXPECT_TRUE(hello.Ok());
  EXPECT_EQ(hello.body, "hello");
  EXPECT_EQ(hello.Header("x-seen"), "abc");
  EXPECT_EQ(hello.Header("location"), "") << "of the last answer only";
  for (const std::string method : {"POST", "PUT", "PATCH", "DELETE"}) {
    EXPECT_EQ(Fetch({.url = base + "/echo", .method = method, .body = "b"}).body, method + " b");
  }
  // Without a body the method must still be POST, and the server must see an empty body.
  EXPECT_EQ(Fetch({.url = base + "/echo", .method = "POST"}).body, "POST ");
  EXPECT_EQ(Fetch({.url = base + "/hello", .method = "HEAD"}).status, 200);
  EXPECT_EQ(Fetch({.url = base + "/none"}).status, 404);
}

TEST_F(HttpTest, FailuresCallBackOnceWithAReason) {
  // In order: a scheme that is not allowed, a redirect to it, an unknown scheme, a port where
  // nothing is expected to listen, and a header value whose line break would begin a second
  // header.
  const HttpRequest bad[] = {
      {.url = "file:///etc/hostname"},
      {.url = base + "/file"},
      {.url = "nonsense://x"},
      {.url = "http://127.0.0.1:1/"},
      {.url = base + "/hello", .headers = {{"a", "b\r\nsessionToken: forged"}}},
  };
  for (const auto& request : bad) {
    const auto response = Fetch(request);
    // 0 means that no answer came, unlike 404 above, which is one.
    EXPECT_EQ(response.status, 0) << request.url;
    EXPECT_NE(response.error, "") << request.url;
  }
}

TEST_F(HttpTest, TimesOutAndCancelsWhatNeverAnswers) {
  // Bound but never accepted from: connects, and then nothing comes.
  httplib::Server silent;
  const std::string url = "http://127.0.0.1:" + std::to_string(silent.bind_to_any_port("127.0.0.1"));
  EXPECT_EQ(Fetch({.url = url, .timeout = 0.02}).error, "timed out");

  int calls = 0;
  const HttpId waiting = client.Send({.url = url}, [&](HttpResponse) { ++calls; });
  // This answer's callback cancels the first request. The loop ends only if cancelling also takes
  // that request off the pending count.
  client.Send({.url = base + "/hello"}, [&](HttpResponse) { client.Cancel(waiting); });
  while (client.PendingCount() > 0) client.Poll(100);
  EXPECT_EQ(calls, 0);
}

TEST_F(HttpTest, StreamsEventsAsTheyArrive) {
  std::string events;
  EventStreamParser parser(
      [&](const std::string& event, const std::string& data) { events += event + "=" + data + ";"; });
  int64_t received = 0;
  const auto response = Fetch({.url = base + "/stream",
                               .timeout = 0,
                               .onProgress = [&](int64_t bytes, int64_t) { received = bytes; },
                               .onChunk = [&](std::string_view chunk) { parser.Feed(chunk); }});
  // The split line gives put=1, and the comment by itself gives no event. The two data lines are
  // joined by a line break, under the name message because none was given.
  EXPECT_EQ(events, "put=1;message=2\n3;");
  EXPECT_TRUE(response.Ok());
  // Chunks handed to onChunk are not also gathered in the body.
  EXPECT_EQ(response.body, "");
  EXPECT_GT(received, 0);
}

TEST_F(HttpTest, CallbacksMaySendCancelAndFail) {
  const int errors = LoggedErrors();
  std::string order;
  HttpId self = 0;
  // The callback captures self by reference because the id is known only when Send returns. This
  // works since no callback runs inside Send.
  self = client.Send({.url = base + "/stream",
                      .onChunk =
                          [&](std::string_view) {
                            order += "chunk ";
                            client.Cancel(self);
                          }},
                     [&](HttpResponse) { order += "never "; });
  while (client.PendingCount() > 0) client.Poll(100);
  client.Send({.url = base + "/hello"}, [&](HttpResponse) {
    client.Send({.url = base + "/hello"}, [&](HttpResponse) { order += "second "; });
    // Thrown after the new request is queued: the error must be logged once, and neither leave
    // Poll nor stop that request.
    throw std::runtime_error("broken screen");
  });
  while (client.PendingCount() > 0) client.Poll(100);
  EXPECT_EQ(order, "chunk second ");
  EXPECT_EQ(LoggedErrors(), errors + 1);
}

}  // namespace
