#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "server/options.hpp"

namespace server {

/// Answers HTTP requests on a port of this machine: one a connection, or several downloads. Whoever is slow, silent or
/// asks for too much holds up nobody else: a connection costs a thread only while its answer is made, and one that
/// takes too long is closed.
class HttpService {
 public:
  /// Bytes of a request's body.
  static constexpr size_t USUAL_LIMIT = 256 << 10;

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

  /// Port 0 is any free one. Throws `PortTaken`.
  explicit HttpService(uint16_t port = 0, size_t bodyLimit = USUAL_LIMIT);
  ~HttpService();

  uint16_t Port() const;

  // What is served, to be said before it starts. Answers come from several threads.
  /// A path that ends with "*" stands for all that begin with it.
  void OnPost(const std::string& path, Answer answer);
  /// What has a name below `path`; none where there is nothing.
  void OnGet(const std::string& path, std::function<std::optional<std::string>(const std::string& name)> find);
  /// A page that is written anew for each visit.
  void OnPage(const std::string& path, std::function<std::string()> html);
  void ServeFolder(const std::string& path, const std::string& folder);

  void Start();
  /// Sends what was late and is due, by the clock. To be called again and again.
  void Work();
  /// Nothing is answered any more when this returns.
  void Stop();

 private:
  struct Core;
  const std::unique_ptr<Core> _core;
};

}  // namespace server
