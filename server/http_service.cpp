/*
 * Runs a small HTTP/1.1 server on the loopback address, with one coroutine per connection and four
 * threads that share the work. Listen accepts lines and starts Serve for each, which reads
 * requests one after another and hands them to AnswerPost or AnswerGet; replies go out through
 * Send. Answers that are late on purpose wait in `held`, shared under heldLock, until Work finds
 * them due by the clock. Handlers must be registered before Start, because the threads read those
 * lists without a lock. The destructor joins the threads before Core goes.
 */
#include "server/http_service.hpp"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <deque>
#include <list>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>

#include <boost/asio/as_tuple.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/strand.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include "base/clock.hpp"
#include "base/log.hpp"
#include "base/text.hpp"
#include "base/under_way.hpp"
#include "engine/data/files.hpp"

namespace server {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using asio::ip::tcp;
using Fields = std::map<std::string, std::string>;
using HttpRequest = http::request<http::string_body>;
using Line = beast::tcp_stream;

/// Somebody's line, and how far he has come.
struct Visit {
  explicit Visit(tcp::socket socket) : line(std::move(socket)) {}

  Line line;
  // Written on the visit's own strand and read by Thin on the strand of Listen, hence atomic.
  std::atomic<bool> hasAsked = false;
  bool isStaying = false;   ///< to ask for more after this answer; known on its strand alone, as the next
  bool isHeldBack = false;  ///< its answer
};

/// An answer that is held back on purpose, and meanwhile not under way.
struct Held {
  Held(std::shared_ptr<Visit> visit, double end) : visit(std::move(visit)), end(end) { base::UnderWay::Add(-1); }
  ~Held() { base::UnderWay::Add(1); }
  // Without a copy, and so without a move, each Add(-1) is matched by one Add(1). A std::list can
  // hold such elements, since it never moves them.
  Held(const Held&) = delete;

  const std::shared_ptr<Visit> visit;
  const double end;  ///< in the program's seconds
};

constexpr int THREADS = 4;
constexpr uint32_t HEADER_LIMIT = 16 << 10;
/// For the whole request, however it trickles.
constexpr std::chrono::seconds REQUEST_TIME{10};
/// How long a reply may wait for its reader to take more of it.
constexpr std::chrono::seconds UNREAD_TIME{30};
/// Longer than any client waits.
constexpr std::chrono::seconds SILENCE{60};
/// Lines whose request is still coming, and those that are being answered. When there are more of a kind, its oldest
/// has to go: honest ones are over long before, and nobody loses his answer to those who only call.
constexpr size_t MOST_CALLERS = 150, MOST_ANSWERED = 50;

constexpr auto TOLERANT = asio::as_tuple(asio::use_awaitable);

std::string ToStandard(beast::string_view text) { return {text.data(), text.size()}; }

/// In addresses "%" and two digits stand for a byte.
std::string Decode(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t code = 0;
    const char* digits = text.data() + i + 1;
    // Both digits have to be read, or the sign stays as it is: "%20" becomes a space, while "%2"
    // at the end and "%zz" are copied unchanged.
    if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
      plain += static_cast<char>(code);
      i += 2;
    } else {
      plain += text[i];
    }
  }
  return plain;
}

void ReadFields(std::string_view form, Fields& fields) {
  for (const std::string& field : base::SplitFilled(base::Replace(form, "+", " "), "&")) {
    const size_t end = std::min(field.find('='), field.size() - 1);
    // The first of two equal names wins, as emplace never overwrites. AnswerPost reads the address
    // before the body, so a field in the address has precedence.
    fields.emplace(Decode(field.substr(0, end)), Decode(field.substr(end + 1)));
  }
}

/// A parameter of a header such as "multipart/form-data; boundary=x".
std::string Parameter(std::string_view header, std::string_view name) {
  const size_t start = std::min(header.find(';'), header.size());
  for (const auto& [key, value] : http::param_list({header.data() + start, header.size() - start})) {
    if (key == beast::string_view(name.data(), name.size())) return ToStandard(value);
  }
  return "";
}

/// The files of a form of several parts.
std::vector<HttpService::File> ReadFiles(std::string_view type, std::string_view body) {
  std::vector<HttpService::File> files;
  const std::string boundary = "\r\n--" + Parameter(type, "boundary");
  // Four is the length of the line break and the two hyphens alone, which means that the header
  // names no boundary.
  if (!type.starts_with("multipart/form-data") || boundary.size() == 4) return files;
  const std::string text = "\r\n" + std::string(body);  // so that the first part begins like the others
  for (size_t part = text.find(boundary); part != text.npos;) {
    // A part reaches from one boundary to the next. The closing boundary has none after it, which
    // ends the loop, and so does a part without an empty line after its headers.
    const size_t next = text.find(boundary, part + boundary.size());
    const size_t head = part + boundary.size(), end = text.find("\r\n\r\n", head);
    if (next == text.npos || end >= next) break;
    for (const std::string& line : base::SplitFilled(std::string_view(text).substr(head, end - head), "\r\n")) {
      const std::string name = Parameter(line, "filename");
      if (!name.empty()) files.push_back({name, text.substr(end + 4, next - end - 4)});
    }
    part = next;
  }
  return files;
}

const char* TypeOf(const std::string& file) {
  static const std::map<std::string, const char*> types = {{"html", "text/html; charset=utf-8"},
                                                           {"css", "text/css"},
                                                           {"js", "text/javascript"},
                                                           {"png", "image/png"},
                                                           {"svg", "image/svg+xml"},
                                                           {"txt", "text/plain; charset=utf-8"}};
  // Without a dot rfind gives npos, and adding one wraps to 0, so the whole name is looked up.
  // Case matters: "a.PNG" is sent as plain bytes.
  const auto found = types.find(file.substr(file.rfind('.') + 1));
  return found == types.end() ? "application/octet-stream" : found->second;
}

template <class Body>
http::response<Body> Respond(http::status status, const char* type) {
  http::response<Body> response(status, 11);
  response.set(http::field::content_type, type);
  return response;
}

/// Over when all is sent, or when nobody reads it any more.
template <class Body>
asio::awaitable<void> Send(Visit& visit, http::response<Body> response) {
  Line& line = visit.line;
  // Taken away until the last byte is out, so that an early return on an error or a timeout makes
  // Serve end the visit.
  const bool isStaying = std::exchange(visit.isStaying, false);
  response.keep_alive(isStaying);
  http::response_serializer<Body> rest(response);
  while (!rest.is_done()) {
    // Set anew for each piece: a big download may take long, as long as its reader takes something
    // every 30 seconds.
    line.expires_after(UNREAD_TIME);
    const auto [error, count] = co_await http::async_write_some(line, rest, TOLERANT);
    if (error) co_return;
  }
  visit.isStaying = isStaying;
  beast::error_code ignored;
  // Closing our direction tells the reader that nothing follows. With a reply that is cut on
  // purpose, this is how he learns that bytes are missing.
  if (!isStaying) line.socket().shutdown(tcp::socket::shutdown_send, ignored);
}

asio::awaitable<void> SendText(Visit& visit, http::status status, std::string text, const char* type) {
  auto response = Respond<http::string_body>(status, type);
  response.body() = std::move(text);
  response.prepare_payload();
  co_await Send(visit, std::move(response));
}

}  // namespace

struct HttpService::Core {
  Core(uint16_t port, size_t bodyLimit) : bodyLimit(bodyLimit), acceptor(network) {
    const tcp::endpoint address(asio::ip::address_v4::loopback(), port);
    acceptor.open(address.protocol());
    acceptor.set_option(tcp::acceptor::reuse_address(true));  // while lines of the last run fade
    beast::error_code error;
    acceptor.bind(address, error);
    // Skipped after a failed bind, so that its error is kept. Either failure is reported as
    // PortTaken, whatever its cause.
    if (!error) acceptor.listen(asio::socket_base::max_listen_connections, error);
    if (error) throw PortTaken("port " + std::to_string(port) + " is taken");
  }

  asio::awaitable<void> Listen() {
    // Touched by this coroutine alone, so it needs no lock. The pointers are weak, so that the
    // list keeps no visit alive.
    std::deque<std::weak_ptr<Visit>> visits;
    while (true) {
      // Each socket gets a strand of its own. Whatever touches the line later has to run there,
      // since two threads must not use the stream at once.
      auto [error, socket] = co_await acceptor.async_accept(asio::make_strand(network), TOLERANT);
      if (error) {
        base::Log::Warning("a request could not be taken: {}", error.message());
        co_await Wait(std::chrono::milliseconds(100));
        continue;
      }
      const auto visit = std::make_shared<Visit>(std::move(socket));
      asio::co_spawn(visit->line.get_executor(), Serve(visit), asio::detached);
      std::erase_if(visits, [](const auto& other) { return other.expired(); });
      visits.push_back(visit);
      Thin(visits, false, MOST_CALLERS);
      Thin(visits, true, MOST_ANSWERED);
    }
  }

  // Lets go of at most one visit a call. With 151 callers the one accepted first is closed, with
  // 150 nobody is.
  static void Thin(std::deque<std::weak_ptr<Visit>>& visits, bool hasAsked, size_t most) {
    const auto isMeant = [hasAsked](const std::weak_ptr<Visit>& other) {
      const auto visit = other.lock();
      return visit && visit->hasAsked == hasAsked;
    };
    if (static_cast<size_t>(std::ranges::count_if(visits, isMeant)) <= most) return;
    const auto oldest = std::ranges::find_if(visits, isMeant);
    // Closing is posted because another thread may be using the line right now. Pending operations
    // on it then end with an error, which lets its coroutines finish.
    if (const auto visit = oldest->lock()) asio::post(visit->line.get_executor(), [visit] { visit->line.close(); });
    visits.erase(oldest);
  }

  asio::awaitable<void> Wait(std::chrono::milliseconds time) {
    asio::steady_timer timer(co_await asio::this_coro::executor, time);
    co_await timer.async_wait(TOLERANT);
  }

  asio::awaitable<void> Serve(std::shared_ptr<Visit> visit) {
    beast::error_code ignored;
    visit->line.socket().set_option(tcp::no_delay(true), ignored);
    // Kept across the requests of a line, because a read can already take in the beginning of the
    // next request.
    beast::flat_buffer buffer;
    do {
      visit->hasAsked = false;
      co_await ServeNext(visit, buffer);
    } while (visit->isStaying);
  }

  asio::awaitable<void> ServeNext(std::shared_ptr<Visit> visit, beast::flat_buffer& buffer) {
    // Stays false unless a GET was read in full and its sender wants more, so every POST and every
    // failed read ends the line.
    visit->isStaying = false;
    http::request_parser<http::string_body> parser;
    parser.header_limit(HEADER_LIMIT);
    parser.body_limit(bodyLimit);
    visit->line.expires_after(REQUEST_TIME);
    const auto [error, count] = co_await http::async_read(visit->line, buffer, parser, TOLERANT);
    if (error == http::error::body_limit) co_return co_await Refuse(*visit, http::status::payload_too_large);
    if (error) co_return;
    visit->hasAsked = true;
    const HttpRequest request = parser.release();
    if (request.method() == http::verb::post) co_return co_await AnswerPost(visit, request);
    if (request.method() != http::verb::get) co_return co_await Refuse(*visit, http::status::method_not_allowed);
    visit->isStaying = request.keep_alive();
    co_await AnswerGet(*visit, request);
  }

  static asio::awaitable<void> Refuse(Visit& visit, http::status status) {
    co_await SendText(visit, status, "", "text/plain");
  }

  /// For so long, or until the asker gives up.
  asio::awaitable<void> HoldBack(std::shared_ptr<Visit> visit, std::chrono::milliseconds time) {
    if (time.count() == 0) co_return;
    {
      // Released before the coroutine waits, as it may resume on another thread, and Work needs
      // the lock meanwhile.
      const std::lock_guard lock(heldLock);
      held.emplace_back(visit, base::Clock::RealTime() + static_cast<double>(time.count()) / 1000);
    }
    const auto isIt = [&](const Held& other) { return other.visit == visit; };
    const auto isHeld = [&] {
      const std::lock_guard lock(heldLock);
      return std::ranges::any_of(held, isIt);
    };
    // A wait can also end because of what has long been read.
    while (isHeld() && !HasNews(visit->line.socket())) {
      // Work posts its cancel to this strand while it holds heldLock. So either isHeld already saw
      // the entry gone, or the cancel runs after the wait below began. The flag keeps a late
      // cancel from hitting the writes of the reply.
      visit->isHeldBack = true;
      // Waits on the bare socket, which the stream's time limits don't cover; otherwise a long
      // delay would run into REQUEST_TIME. The result is ignored, since the loop checks for itself
      // why it woke.
      co_await visit->line.socket().async_wait(tcp::socket::wait_read, TOLERANT);
      visit->isHeldBack = false;
    }
    const std::lock_guard lock(heldLock);
    held.remove_if(isIt);
  }

  /// Whether the other end has sent more, or is gone.
  static bool HasNews(tcp::socket& socket) {
    char next;
    // Peeking leaves the byte for the next read. 0 means that the other end closed, and an error
    // other than EAGAIN that the line is broken.
    return recv(socket.native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT) >= 0 || errno != EAGAIN;
  }

  asio::awaitable<void> AnswerPost(std::shared_ptr<Visit> visit, const HttpRequest& request) {
    const std::string target = ToStandard(request.target());
    const std::string path = target.substr(0, target.find('?'));
    // The first match in the order of registration wins, so a path with "*" hides narrower ones
    // that were registered after it.
    const auto answer = std::ranges::find_if(posts, [&](const auto& post) {
      const std::string& known = post.first;
      return known.ends_with('*') ? path.starts_with(known.substr(0, known.size() - 1)) : path == known;
    });
    if (answer == posts.end()) co_return co_await Refuse(*visit, http::status::not_found);

    Fields fields;
    if (path.size() < target.size()) ReadFields(std::string_view(target).substr(path.size() + 1), fields);
    const std::string type = ToStandard(request[http::field::content_type]);
    if (type.starts_with("application/x-www-form-urlencoded")) ReadFields(request.body(), fields);
    Reply reply;
    const bool isAnswered = base::Guard("practice server", [&] {
      // Blocks its thread until the reply is made. The request only borrows the body and the
      // fields, so an answer must not keep it for later. A field that nobody sent reads as empty.
      reply = answer->second(
          {request.body(), [&](const std::string& name) { return fields[name]; }, ReadFiles(type, request.body())});
    });
    if (!isAnswered) co_return co_await Refuse(*visit, http::status::bad_request);

    const Trouble& trouble = reply.trouble;
    co_await HoldBack(visit, trouble.isSilent ? SILENCE : trouble.delay);
    const char* kind = reply.isText ? "text/plain; charset=utf-8" : "application/octet-stream";
    const bool isCut = trouble.isCut || trouble.loss != Trouble::Loss::None;
    if (!trouble.isSilent && !isCut) {
      co_return co_await SendText(*visit, http::status::ok, std::move(reply.body), kind);
    }
    auto cut = Respond<http::string_body>(http::status::ok, kind);
    // Promises one byte more than the whole body, so that even an empty one is seen to be cut. Of
    // 10 bytes 5 are sent and 11 announced; a silent reply sends none.
    cut.content_length(reply.body.size() + 1);
    cut.body() = trouble.isSilent ? "" : reply.body.substr(0, reply.body.size() / 2);
    co_await Send(*visit, std::move(cut));
  }

  asio::awaitable<void> AnswerGet(Visit& visit, const HttpRequest& request) {
    const std::string target = ToStandard(request.target());
    const std::string path = Decode(target.substr(0, target.find('?')));
    for (const auto& [known, html] : pages) {
      if (path == known) co_return co_await SendText(visit, http::status::ok, html(), "text/html; charset=utf-8");
    }
    for (const auto& [start, find] : gets) {
      if (!path.starts_with(start)) continue;
      auto found = find(path.substr(start.size()));
      if (!found) continue;
      co_return co_await SendText(visit, http::status::ok, *std::move(found), "text/plain; charset=utf-8");
    }
    for (const auto& [start, folder] : folders) {
      const std::string name = path.starts_with(start + "/") ? path.substr(start.size() + 1) : "";
      // The name is judged after decoding, just as it is joined to the folder, so what is checked
      // is what is opened.
      if (!engine::IsInnerName(name) || !std::filesystem::is_regular_file(folder / name)) continue;
      auto response = Respond<http::file_body>(http::status::ok, TypeOf(name));
      beast::error_code error;
      response.body().open((folder / name).c_str(), beast::file_mode::scan, error);
      if (error) break;
      response.prepare_payload();
      co_return co_await Send(visit, std::move(response));
    }
    co_await Refuse(visit, http::status::not_found);
  }

  const size_t bodyLimit;
  std::vector<std::pair<std::string, Answer>> posts;
  std::vector<std::pair<std::string, std::function<std::optional<std::string>(const std::string&)>>> gets;
  std::vector<std::pair<std::string, std::function<std::string()>>> pages;
  std::vector<std::pair<std::string, std::filesystem::path>> folders;

  asio::io_context network{THREADS};
  tcp::acceptor acceptor;
  std::vector<std::thread> threads;

  std::mutex heldLock;
  std::list<Held> held;
};

HttpService::HttpService(uint16_t port, size_t bodyLimit) : _core(std::make_unique<Core>(port, bodyLimit)) {}

HttpService::~HttpService() { Stop(); }

uint16_t HttpService::Port() const { return _core->acceptor.local_endpoint().port(); }

void HttpService::OnPost(const std::string& path, Answer answer) { _core->posts.emplace_back(path, std::move(answer)); }

void HttpService::OnGet(const std::string& path, std::function<std::optional<std::string>(const std::string&)> find) {
  _core->gets.emplace_back(path, std::move(find));
}

void HttpService::OnPage(const std::string& path, std::function<std::string()> html) {
  _core->pages.emplace_back(path, std::move(html));
}

void HttpService::ServeFolder(const std::string& path, const std::string& folder) {
  _core->folders.emplace_back(path, folder);
}

void HttpService::Start() {
  // Spawned before the threads begin, so that run() finds work. From then on the pending accept
  // keeps run() from returning.
  asio::co_spawn(asio::make_strand(_core->network), _core->Listen(), asio::detached);
  for (int i = 0; i < THREADS; ++i) {
    // When a handler throws and Guard gives false, the thread goes back into run(). After Stop
    // run() returns by itself, and the thread ends.
    _core->threads.emplace_back([this] {
      while (!base::Guard("practice server", [&] { _core->network.run(); })) continue;
    });
  }
}

void HttpService::Work() {
  const std::lock_guard lock(_core->heldLock);
  _core->held.remove_if([](const Held& held) {
    if (base::Clock::RealTime() < held.end) return false;
    asio::post(held.visit->line.get_executor(), [visit = held.visit] {
      if (visit->isHeldBack) visit->line.cancel();
    });
    return true;
  });
}

void HttpService::Stop() {
  // Ends run() without waiting for open visits, whose coroutines simply aren't resumed. The joins
  // wait for answers that are being made, so an answer must not call this itself. A second call
  // finds no threads to join.
  _core->network.stop();
  for (std::thread& thread : _core->threads) thread.join();
  _core->threads.clear();
}

}  // namespace server
