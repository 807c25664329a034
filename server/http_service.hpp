#pragma once

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "server/options.hpp"

namespace httplib {
class Server;
}

namespace server {

/// Answers HTTP requests on a port of this machine.
class HttpService {
 public:
  struct File {
    std::string name;
    std::string bytes;
  };
  struct Request {
    const std::string& body;
    /// A field of the form that was sent, or of the address.
    std::function<std::string(const std::string& name)> field;
    std::vector<File> files = {};  ///< that came with the form
  };
  struct Reply {
    std::string body;
    bool isText = false;
    Trouble trouble = {};  ///< what goes wrong on its way
  };
  using Answer = std::function<Reply(const Request& request)>;

  /// Port 0 is any free one. Throws when the port is taken.
  explicit HttpService(uint16_t port = 0);
  ~HttpService();

  uint16_t Port() const { return _port; }

  // What is served, to be said before it starts.
  void OnPost(const std::string& path, Answer answer);
  /// What has a name below `path`; none where there is nothing.
  void OnGet(const std::string& path, std::function<std::optional<std::string>(const std::string& name)> find);
  /// A page that is written anew for each visit.
  void OnPage(const std::string& path, std::function<std::string()> html);
  void ServeFolder(const std::string& path, const std::string& folder);

  void Start();
  void Stop();

 private:
  /// Ends early when the server stops.
  void Wait(std::chrono::milliseconds time);

  const std::unique_ptr<httplib::Server> _server;
  uint16_t _port = 0;
  std::thread _thread;
  std::mutex _lock;
  std::condition_variable _end;
  bool _isOver = false;
};

}  // namespace server
