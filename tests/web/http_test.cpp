/*
 * Runs the HTTP client against a real server on the loopback address, which has its own thread and
 * a handler for each behaviour to be checked. Requests run in the background, so tests hold a
 * handle and Wait for it before they read the result. Callbacks run on another thread, which is
 * why what they count is atomic or passed through a promise. When a test body has ended, its
 * client is gone, and the fixture checks that no request is left.
 */
#include "web/http.hpp"

#include <gmock/gmock.h>
#include <httplib.h>
#include <boost/asio.hpp>

#include <atomic>
#include <future>
#include <thread>

#include "base/under_way.hpp"

namespace web {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

/// A server on a free port of this machine.
struct HttpTest : testing::Test {
  HttpTest() {
    // Sends back the content type and the body, so that a test sees what the client sent.
    server.Post("/echo", [](const httplib::Request& request, httplib::Response& reply) {
      reply.set_content(request.get_header_value("Content-Type") + "|" + request.body, "application/octet-stream");
    });
    server.Get("/", [](const httplib::Request& request, httplib::Response& reply) {
      // The reply begins with a UTF-8 byte order mark, which Text leaves out.
      reply.set_content("\xEF\xBB\xBFrole " + request.get_param_value("roleid"), "text/plain");
    });
    server.Get("/slow", [this](const httplib::Request&, httplib::Response& reply) {
      // Counts the handlers running at once and keeps the highest number.
      most = std::max(most.load(), ++current);
      std::this_thread::sleep_for(150ms);
      --current;
      reply.set_content("slow", "text/plain");
    });
    server.Get("/endless", [this](const httplib::Request&, httplib::Response& reply) {
      // Announces 1000 bytes but sends 250. The offset is 0 only until these are written, so they
      // go out once and the request stays at a quarter until someone ends it.
      reply.set_content_provider(1000, "text/plain", [this](size_t offset, size_t, httplib::DataSink& sink) {
        if (offset == 0) sink.write(std::string(250, 'x').data(), 250);
        std::this_thread::sleep_for(5ms);
        return !isEnding;
      });
    });
    server.Get("/big", [](const httplib::Request&, httplib::Response& reply) {
      reply.set_content(std::string(100'000, 'x'), "text/plain");
    });
    server.Get("/away",
               [](const httplib::Request&, httplib::Response& reply) { reply.set_redirect("file:///etc/passwd"); });
    // Bound before the thread starts, so the port is known to root and the tests.
    root = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
    thread = std::thread([this] { server.listen_after_bind(); });
  }
  ~HttpTest() override {
    // Must come before the join, as it lets the handlers of /endless return. After the join no
    // handler uses the members any more.
    isEnding = true;
    server.stop();
    thread.join();
    EXPECT_EQ(base::UnderWay::Count(), 0) << "whatever became of the requests";
  }

  static const Request& Wait(const Client::Handle& request) {
    // Gives up after 5000 rounds, at least 5 seconds, and returns the request even if it isn't
    // done. Reading its bytes then throws.
    for (int i = 0; i < 5000 && !request->IsDone(); ++i) std::this_thread::sleep_for(1ms);
    return *request;
  }

  httplib::Server server;
  std::string root;
  std::thread thread;
  std::atomic<bool> isEnding = false;
  std::atomic<int> current = 0, most = 0;
};

TEST_F(HttpTest, GetsAndPosts) {
  Client client;
  // The length is given because the first byte is a zero, which would otherwise end the string.
  const std::string bytes("\0\xFF\n&", 4);
  // There is no path before the query, and "/" has to answer.
  const auto page = client.Get(root + "?roleid=12");
  const auto post = client.Post(root + "/echo", bytes);
  const auto form = client.PostForm(root + "/echo", {{"id", "a&b 坦"}, {"ver", ""}});
  EXPECT_EQ(Wait(page).Text(), "role 12");
  EXPECT_EQ(page->Error(), "");
  EXPECT_EQ(page->Status(), 200);
  EXPECT_EQ(page->Progress(), 1);
  EXPECT_EQ(Wait(post).Bytes(), "application/octet-stream|" + bytes);
  // A space becomes %20, not a plus sign, the Chinese character becomes its three UTF-8 bytes, and
  // an empty value keeps its name.
  EXPECT_EQ(Wait(form).Bytes(), "application/x-www-form-urlencoded|id=a%26b%20%E5%9D%A6&ver=");
}

TEST_F(HttpTest, UploadsAFile) {
  std::string seen;
  server.Post("/upload", [&](const httplib::Request&, httplib::Response&, const httplib::ContentReader& read) {
    read(
        [&](const auto& part) {
          seen += "|" + part.name + "|" + part.filename + "|" + part.content_type + "|";
          return true;
        },
        [&](const char* bytes, std::size_t count) {
          // The content of one part may come in several pieces, so they are appended.
          seen.append(bytes, count);
          return true;
        });
  });
  Client client;
  const File file = {"file", "a.log", "text/xml", "x\ny"};
  const auto upload = client.PostFile(root + "/upload", {{"action", "level upload"}}, file);
  EXPECT_EQ(Wait(upload).Error(), "");
  // A plain field has neither file name nor content type, which leaves three bars in a row after
  // "action".
  EXPECT_EQ(seen, "|action|||level upload|file|a.log|text/xml|x\ny");
}

TEST_F(HttpTest, CallsBackOnItsThread) {
  Client client;
  std::promise<std::pair<std::thread::id, std::string>> called;
  // The handle is dropped at once, and the request runs on without it. The promise is set before
  // the throw, or get would wait forever.
  client.Get(root + "?roleid=1", {.onDone = [&](const Request& request) {
               called.set_value({std::this_thread::get_id(), request.Bytes()});
               throw std::runtime_error("broken");  // ends this call alone
             }});
  const auto [thread, bytes] = called.get_future().get();
  EXPECT_NE(thread, std::this_thread::get_id());
  EXPECT_THAT(bytes, HasSubstr("role 1"));
  EXPECT_EQ(Wait(client.Get(root)).Error(), "");
}

TEST_F(HttpTest, DownloadsShareAConnectionAsLongAsItLasts) {
  using boost::asio::ip::tcp;
  boost::asio::io_context network;
  tcp::acceptor acceptor(network, tcp::endpoint(boost::asio::ip::address_v4::loopback(), 0));
  // Each connection answers two requests with its number, and is closed when the third has come.
  std::thread other([&] {
    for (char number = '1'; number <= '3'; ++number) {
      tcp::socket socket = acceptor.accept();
      boost::asio::streambuf asked;
      boost::system::error_code closed;
      // The third request is read before the count ends the loop, so the connection closes on a
      // request without an answer. The client has to send it again on a new connection.
      for (int answers = 0; boost::asio::read_until(socket, asked, "\r\n\r\n", closed) && answers < 2; ++answers) {
        // Nothing of a later request is lost here, because the client waits for each answer before
        // it asks again.
        asked.consume(asked.size());
        boost::asio::write(
            socket, boost::asio::buffer("HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\n" + std::string(1, number)));
      }
    }
  });
  Client client;
  std::string connections;
  for (int i = 0; i < 6; ++i) {
    const auto file = client.Get("http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()));
    connections += Wait(file).Error().empty() ? file->Bytes() : file->Error();
  }
  EXPECT_EQ(connections, "112233");
  // The third connection has given two answers and waits for another request. Without this one the
  // thread would not end and join would hang.
  client.Get("http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()));
  other.join();
}

TEST_F(HttpTest, SaysWhatWentWrong) {
  Client client;
  const struct {
    std::string url;
    Options options;
    std::string error;
    // Stays 0 where no reply came at all, as with a refused connection or a URL that can't be
    // used.
    int status = 0;
  } cases[] = {
      {root + "/big", {.maxBytes = 99'999}, "more than 99999 bytes", 200},
      {root + "/none", {}, "status 404", 404},
      {root + "/away", {}, "file", 302},
      {"http://127.0.0.1:1", {}, "connect"},
      {"file:///etc/passwd", {}, "file"},
      {"", {}, "URL"},
  };
  for (const auto& c : cases) {
    const auto request = client.Get(c.url, c.options);
    EXPECT_THAT(Wait(request).Error(), HasSubstr(c.error)) << c.url;
    EXPECT_EQ(request->Status(), c.status) << c.url;
  }
  // A page of exactly the allowed size is accepted.
  EXPECT_EQ(Wait(client.Get(root + "/big", {.maxBytes = 100'000})).Error(), "");
}

TEST_F(HttpTest, KeepsToItsConnectionsAndCountsTimeFromTheirBeginning) {
  Client client(2);
  std::atomic<double> oldest = 0;
  const Options options = {.onDone = [&](const Request& request) { oldest = std::max(oldest.load(), request.Age()); }};
  std::vector<Client::Handle> requests;
  // Two connections need three rounds of 150 ms for six requests, 0.45 seconds in all. If Age
  // included the time spent waiting for a connection, the last ones would exceed 0.4.
  for (int i = 0; i < 6; ++i) requests.push_back(client.Get(root + "/slow", options));
  for (const auto& request : requests) EXPECT_EQ(Wait(request).Error(), "");
  EXPECT_EQ(most, 2);
  EXPECT_LT(oldest, 0.4) << "seconds; all together take longer";
}

TEST_F(HttpTest, ShowsProgressAndCanBeCancelled) {
  Client client;
  std::atomic<int> calls = 0;
  const auto request = client.Get(root + "/endless", {.onDone = [&](const Request&) { ++calls; }});
  while (request->BytesSoFar() < 250) std::this_thread::sleep_for(1ms);
  EXPECT_FLOAT_EQ(request->Progress(), 0.25f);
  // The bytes can't be read while the request is under way, though its progress can.
  EXPECT_THROW(request->Bytes(), std::logic_error);
  request->Cancel();
  EXPECT_EQ(Wait(request).Error(), "cancelled");
  // Cancelling a finished request changes nothing. The callback still comes for a cancelled
  // request, possibly after IsDone has become true, so it is waited for separately.
  request->Cancel();
  while (!calls) std::this_thread::sleep_for(1ms);
}

TEST_F(HttpTest, EndsWithRequestsUnderWay) {
  std::vector<Client::Handle> requests;
  std::atomic<int> calls = 0;
  {
    // With one connection, the first request is running and two are waiting when the block ends.
    // The handles outlive the client.
    Client client(1);
    const Options options = {.onDone = [&](const Request&) { ++calls; }};
    for (int i = 0; i < 3; ++i) requests.push_back(client.Get(root + "/endless", options));
    while (requests[0]->BytesSoFar() < 250) std::this_thread::sleep_for(1ms);
  }
  for (const auto& request : requests) {
    // There is no Wait here: the client's destructor must have finished them all by now.
    ASSERT_TRUE(request->IsDone());
    EXPECT_EQ(request->Error(), "cancelled");
  }
  // Unlike Cancel, the end of the client calls nobody back.
  EXPECT_EQ(calls, 0);
}

}  // namespace
}  // namespace web
