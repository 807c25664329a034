/*
 * Runs HTTP requests on one worker thread with libcurl's multi interface. The caller's thread
 * builds an Exchange and hands it to Worker::Start, which queues it and returns the shared
 * Request. Run takes over the queue, starts what each host has room for, drives the transfers, and
 * finishes and reports those that ended. The lock guards only the queue and the ending flag; the
 * list of exchanges belongs to the thread. Callers see progress through atomics, and the results
 * once _isDone is set.
 */
#include "web/http.hpp"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>

#include <curl/curl.h>
#include <fmt/format.h>

#include "base/log.hpp"
#include "base/under_way.hpp"
#include "base/utf.hpp"

namespace web {
namespace {

constexpr std::chrono::milliseconds CONNECT_TIMEOUT{15'000};
constexpr long SILENCE_SECONDS = 30;
// Servers and routers forget a connection on which nothing is asked: after so long another one is safer.
constexpr long IDLE_SECONDS = 5;
// How soon a cancelled request is noticed.
constexpr int BUSY_WAIT_MS = 100;
constexpr int IDLE_WAIT_MS = 60'000;

void InitCurl() {
  // The static runs once even when several threads arrive together, and its result is kept, so
  // after a failure each later call throws as well.
  static const CURLcode result = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (result != CURLE_OK) throw std::runtime_error(fmt::format("no HTTP: {}", curl_easy_strerror(result)));
}

/// Host and port of an address; empty when it has none.
std::string HostOf(const std::string& url) {
  // The result is a key for counting connections, not an address to use. The default port is
  // filled in, so an http address on host "a" gives "a:80:" whether or not it names port 80.
  // Addresses that can't be parsed share the empty key.
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  std::string host;
  if (!parts || curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return host;
  for (const CURLUPart part : {CURLUPART_HOST, CURLUPART_PORT}) {
    char* text = nullptr;
    if (curl_url_get(parts.get(), part, &text, CURLU_DEFAULT_PORT) == CURLUE_OK) host.append(text).append(":");
    curl_free(text);
  }
  return host;
}

}  // namespace

float Request::Progress() const {
  if (_isDone) return 1;
  // A length that is unknown is 0 or −1 here, and both give 0. With 300 of 1,200 bytes this is
  // 0.25.
  return _total > 0 ? std::min(1.f, static_cast<float>(_received) / static_cast<float>(_total)) : 0;
}

// _start is infinite until the request gets its turn, so the difference is minus infinity and
// becomes 0.
double Request::Age() const { return std::max(0., base::Clock::RealTime() - _start); }

void Request::Cancel() {
  // Only the first call counts. The worker notices the flag on its next round, and ~Exchange takes
  // the added count back.
  if (!_isCancelled.exchange(true)) base::UnderWay::Add(1);  // until it has ended
}

std::string_view Request::Text() const { return base::WithoutByteOrderMark(Bytes()); }

const Request& Request::Result() const {
  // Before that the worker may still be writing the strings.
  if (!_isDone) throw std::logic_error("this request is still under way");
  return *this;
}

/// A request with all that it needs while it is under way.
struct Client::Exchange {
  std::shared_ptr<Request> request = std::make_shared<Request>();
  std::string host;
  Options options;
  std::string body;
  CURL* easy = curl_easy_init();
  curl_mime* form = nullptr;
  curl_slist* headers = nullptr;
  char error[CURL_ERROR_SIZE] = {};
  bool isActive = false;

  Exchange(const std::string& url, Options wanted) : host(HostOf(url)), options(std::move(wanted)) {
    // Thrown before UnderWay is raised: no destructor runs after a failed constructor, so the
    // count stays balanced.
    if (!easy) throw std::runtime_error("no memory for an HTTP request");
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_URL, url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 5L);
    Set(CURLOPT_PROXY, "");
    Set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    Set(CURLOPT_MAXAGE_CONN, IDLE_SECONDS);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // the end of the client does not wait for a name look-up
    Set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(CONNECT_TIMEOUT.count()));
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, SILENCE_SECONDS);
    Set(CURLOPT_ERRORBUFFER, error);
    Set(CURLOPT_WRITEFUNCTION, &Exchange::Receive);
    Set(CURLOPT_WRITEDATA, this);
    // A header without a value removes curl's own, so that a larger body is sent without first
    // waiting for the server's consent.
    AddHeader("Expect:");
    base::UnderWay::Add(1);
  }

  Exchange(const Exchange&) = delete;

  ~Exchange() {
    // The handle goes first, since it still points to the form and the headers.
    curl_easy_cleanup(easy);
    curl_mime_free(form);
    curl_slist_free_all(headers);
    // Takes back the constructor's 1, and the 1 of Cancel if there was one. Setting the flag in
    // the same step keeps a later Cancel on a Handle from adding a count that nobody would take
    // back.
    base::UnderWay::Add(request->_isCancelled.exchange(true) ? -2 : -1);
  }

  template <class Value>
  void Set(CURLoption option, Value value) {
    curl_easy_setopt(easy, option, value);
  }

  void AddHeader(const char* header) {
    // curl keeps the pointer and does not copy the list, so the list has to live as long as the
    // handle.
    headers = curl_slist_append(headers, header);
    Set(CURLOPT_HTTPHEADER, headers);
  }

  void UseOwnConnection() {
    Set(CURLOPT_FRESH_CONNECT, 1L);
    Set(CURLOPT_FORBID_REUSE, 1L);
    AddHeader("Connection: close");
  }

  void SetBody(std::string bytes) {
    body = std::move(bytes);
    Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    // curl doesn't copy these bytes either; that is why they are moved into the exchange first.
    // The explicit size lets them contain zeros.
    Set(CURLOPT_POSTFIELDS, body.data());
  }

  static size_t Receive(char* data, size_t size, size_t count, void* self) {
    auto& exchange = *static_cast<Exchange*>(self);
    Request& request = *exchange.request;
    const size_t length = size * count;
    // Returning less than was offered makes curl stop with CURLE_WRITE_ERROR, which Describe words
    // as a reply too long. With a limit of 100, 90 bytes held and 20 more offered, the 20 are
    // refused and the 90 stay.
    if (static_cast<int64_t>(request._bytes.size() + length) > exchange.options.maxBytes) return 0;
    if (request._bytes.empty()) {
      curl_off_t total = 0;
      curl_easy_getinfo(exchange.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
      request._total = total;
    }
    request._bytes.append(data, length);
    request._received = static_cast<int64_t>(request._bytes.size());
    return length;
  }

  std::string Describe(CURLcode result) const {
    // A failed transfer comes before the status; a status from 400 on is an error only when the
    // transfer itself went well.
    if (result == CURLE_WRITE_ERROR) return fmt::format("the reply has more than {} bytes", options.maxBytes);
    if (result != CURLE_OK) return error[0] ? error : curl_easy_strerror(result);
    if (request->_status >= 400) return fmt::format("the server answered with status {}", request->_status);
    return "";
  }

  void Finish(std::string problem) {
    request->_error = std::move(problem);
    request->_arrival = {};
    // Set last: whoever reads true here can also see the error, the status and the bytes written
    // before it.
    request->_isDone = true;
  }

  void Finish(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    request->_status = static_cast<int>(status);
    Finish(Describe(result));
  }
};

struct Client::Worker {
  explicit Worker(int maxConnectionsPerHost) : maxConnectionsPerHost(maxConnectionsPerHost) {
    InitCurl();
    multi = curl_multi_init();
    if (!multi) throw std::runtime_error("no memory for an HTTP client");
    // The thread starts last, as Run uses multi at once.
    thread = std::thread([this] { Run(); });
  }

  ~Worker() {
    {
      std::lock_guard hold(lock);
      isEnding = true;
    }
    // The flag is set before the wake-up, and the thread has ended before multi is freed, since
    // Run uses it to the last.
    curl_multi_wakeup(multi);
    thread.join();
    curl_multi_cleanup(multi);
  }

  Handle Start(std::unique_ptr<Exchange> exchange) {
    // Taken before the exchange moves away; from then on the worker may finish and destroy it at
    // any time.
    Handle request = exchange->request;
    {
      std::lock_guard hold(lock);
      arrived.push_back(std::move(exchange));
    }
    // A wake-up that comes before the poll makes the next poll return at once, so the new exchange
    // doesn't lie waiting.
    curl_multi_wakeup(multi);
    return request;
  }

  void Run() {
    while (TakeArrived()) {
      BeginWaiting();
      int running = 0;
      curl_multi_perform(multi, &running);
      if (FinishSome()) continue;  // there may be room for others
      // Cancel wakes nobody, so with exchanges at hand the wait is at most 100 ms. Without any,
      // only Start and the destructor have something to tell, and both wake it.
      curl_multi_poll(multi, nullptr, 0, exchanges.empty() ? IDLE_WAIT_MS : BUSY_WAIT_MS, nullptr);
    }
    // The last TakeArrived also fetched what was still queued, so those requests end as cancelled
    // too. onDone is not called here.
    for (auto& exchange : exchanges) {
      if (exchange->isActive) curl_multi_remove_handle(multi, exchange->easy);
      exchange->Finish("cancelled");
    }
    exchanges.clear();
  }

  /// Tells whether to go on.
  bool TakeArrived() {
    std::lock_guard hold(lock);
    std::move(arrived.begin(), arrived.end(), std::back_inserter(exchanges));
    arrived.clear();
    return !isEnding;
  }

  /// Whoever finds his host busy waits here: in the library's own queue his time would run out.
  void BeginWaiting() {
    std::map<std::string, int> connections;
    for (auto& exchange : exchanges) connections[exchange->host] += exchange->isActive;
    for (auto& exchange : exchanges) {
      // With a limit of 5, the sixth request to a host is passed over while one to another host
      // further back may start. The list keeps the order of arrival, so within a host the oldest
      // goes first.
      if (exchange->isActive || connections[exchange->host] >= maxConnectionsPerHost) continue;
      ++connections[exchange->host];
      exchange->isActive = true;
      exchange->request->_start = base::Clock::RealTime();
      curl_multi_add_handle(multi, exchange->easy);
    }
  }

  bool FinishSome() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
      Exchange* exchange = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &exchange);
      // Only marked here: removing a handle would invalidate the messages of curl that are still
      // being read.
      if (message->msg == CURLMSG_DONE) exchange->Finish(message->data.result);
    }
    for (auto& exchange : exchanges) {
      // After the messages, so that a request that has just completed keeps its result despite a
      // late Cancel.
      if (exchange->request->_isCancelled && !exchange->request->_isDone) exchange->Finish("cancelled");
    }
    // Stable, so that those still waiting keep their turn.
    const auto firstDone = std::stable_partition(exchanges.begin(), exchanges.end(),
                                                 [](auto& exchange) { return !exchange->request->_isDone; });
    // The finished ones leave the list before any callback runs, and are destroyed when this
    // function returns.
    const std::vector<std::unique_ptr<Exchange>> done(std::make_move_iterator(firstDone),
                                                      std::make_move_iterator(exchanges.end()));
    exchanges.erase(firstDone, exchanges.end());
    for (auto& exchange : done) {
      if (exchange->isActive) curl_multi_remove_handle(multi, exchange->easy);
      // The lock isn't held here, so onDone may start new requests; they are taken up on the next
      // round.
      Tell(*exchange);
    }
    return !done.empty();
  }

  static void Tell(const Exchange& exchange) {
    if (!exchange.options.onDone) return;
    base::Guard("HTTP reply", [&] { exchange.options.onDone(*exchange.request); });
  }

  const int maxConnectionsPerHost;
  CURLM* multi = nullptr;

  std::vector<std::unique_ptr<Exchange>> exchanges;  // the thread's own

  std::mutex lock;
  std::vector<std::unique_ptr<Exchange>> arrived;
  bool isEnding = false;
  std::thread thread;
};

Client::Client(int maxConnectionsPerHost) : _worker(std::make_unique<Worker>(maxConnectionsPerHost)) {}
// Defined here because the deletion needs the complete Worker.
Client::~Client() = default;

Client::Handle Client::Get(const std::string& url, Options options) {
  return _worker->Start(std::make_unique<Exchange>(url, std::move(options)));
}

Client::Handle Client::Post(const std::string& url, std::string bytes, Options options) {
  auto exchange = std::make_unique<Exchange>(url, std::move(options));
  exchange->UseOwnConnection();
  exchange->AddHeader("Content-Type: application/octet-stream");
  exchange->SetBody(std::move(bytes));
  return _worker->Start(std::move(exchange));
}

Client::Handle Client::PostForm(const std::string& url, const Fields& fields, Options options) {
  auto exchange = std::make_unique<Exchange>(url, std::move(options));
  exchange->UseOwnConnection();
  std::string form;
  const auto add = [&](const std::string& text) {
    // The name "k&" with the value "a b" becomes "k%26=a%20b", so separators inside the texts
    // can't split a field.
    char* escaped = curl_easy_escape(exchange->easy, text.data(), static_cast<int>(text.size()));
    if (escaped && !text.empty()) form += escaped;
    curl_free(escaped);
  };
  for (const auto& [name, value] : fields) {
    // Empty only before the first pair, since each pair adds at least its "=".
    if (!form.empty()) form += '&';
    add(name);
    form += '=';
    add(value);
  }
  exchange->SetBody(std::move(form));
  return _worker->Start(std::move(exchange));
}

Client::Handle Client::PostFile(const std::string& url, const Fields& fields, File file, Options options) {
  auto exchange = std::make_unique<Exchange>(url, std::move(options));
  exchange->UseOwnConnection();
  exchange->form = curl_mime_init(exchange->easy);
  for (const auto& [name, value] : fields) {
    curl_mimepart* part = curl_mime_addpart(exchange->form);
    curl_mime_name(part, name.c_str());
    // curl copies the data of a part, so fields and file may go when this call returns. Given with
    // their size, they may contain zeros.
    curl_mime_data(part, value.data(), value.size());
  }
  curl_mimepart* part = curl_mime_addpart(exchange->form);
  curl_mime_name(part, file.field.c_str());
  curl_mime_filename(part, file.name.c_str());
  curl_mime_type(part, file.type.c_str());
  curl_mime_data(part, file.bytes.data(), file.bytes.size());
  exchange->Set(CURLOPT_MIMEPOST, exchange->form);
  return _worker->Start(std::move(exchange));
}

}  // namespace web
