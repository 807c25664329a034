#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/arrival.hpp"

namespace web {

class Request;

struct Options {
  /// A longer reply is an error.
  int64_t maxBytes = 64 << 20;
  /// Called once the request is done, whatever became of it, on the client's own thread, which waits meanwhile.
  /// Only the end of the client itself is silent.
  std::function<void(const Request&)> onDone;
};

/// A request under way, to be looked at from any thread. Until it is done only its progress says anything.
class Request {
 public:
  bool IsDone() const { return _isDone && _arrival.Counts(); }
  /// From 0 to 1; 0 as long as the reply's length is unknown.
  float Progress() const;
  int64_t BytesSoFar() const { return _received; }
  /// Seconds since it began to connect; 0 as long as it waits for its turn.
  double Age() const;

  /// Ends it with an error, unless it is done already.
  void Cancel();

  /// Empty when the server answered, and not with an error.
  const std::string& Error() const { return Result()._error; }
  /// The HTTP status; 0 when there was no answer.
  int Status() const { return Result()._status; }
  const std::string& Bytes() const { return Result()._bytes; }
  /// The bytes as text, without a byte-order mark.
  std::string_view Text() const;

 private:
  friend class Client;

  const Request& Result() const;

  std::atomic<bool> _isDone = false;
  std::atomic<bool> _isCancelled = false;
  std::atomic<int64_t> _received = 0;
  std::atomic<int64_t> _total = 0;
  std::atomic<double> _start = std::numeric_limits<double>::infinity();
  base::Arrival _arrival;
  std::string _error;
  int _status = 0;
  std::string _bytes;
};

using Fields = std::vector<std::pair<std::string, std::string>>;

/// A file to upload in a form.
struct File {
  std::string field;
  std::string name;
  std::string type;
  std::string bytes;
};

/// Sends HTTP requests from a thread of its own, without a proxy. What is posted has its own connection, closed after
/// the reply. Downloads that follow one another share theirs, since on a slow line each new one costs as much as a
/// small file. Large files may take their time: only a server that falls silent for half a minute ends a request.
/// Destroying the client cancels what is still under way.
class Client {
 public:
  explicit Client(int maxConnectionsPerHost = 5);
  ~Client();

  using Handle = std::shared_ptr<Request>;

  // All may be called from any thread. A bad address is an error of the request, not of the call.
  Handle Get(const std::string& url, Options options = {});
  Handle Post(const std::string& url, std::string bytes, Options options = {});
  Handle PostForm(const std::string& url, const Fields& fields, Options options = {});
  Handle PostFile(const std::string& url, const Fields& fields, File file, Options options = {});

 private:
  struct Exchange;
  struct Worker;
  std::unique_ptr<Worker> _worker;
};

}  // namespace web
