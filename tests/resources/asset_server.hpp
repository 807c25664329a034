/*
 * Runs an HTTP server on a thread of its own: GET requests are answered from a folder, with a
 * chosen fault laid over the file, and a POST to the root gets a frame that holds the encoded
 * maps. Tests set faults and collect the asked paths while requests are being answered, so one
 * mutex guards both lists.
 */
#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include <httplib.h>

#include "engine/data/files.hpp"
#include "net/hub/frame.hpp"
#include "net/record.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

/// Serves a folder, and the lobby's list of maps, as badly as a test wants.
class AssetServer {
 public:
  enum class Fault {
    None,
    Missing,
    Cut,      ///< the connection ends in the middle
    Damaged,  ///< some bytes in the middle are others
    Empty
  };

  explicit AssetServer(std::string folder) : _folder(std::move(folder)) {
    _server.Get(
        ".*", [this](const httplib::Request& request, httplib::Response& response) { Answer(request.path, response); });
    _server.Post("/", [this](const httplib::Request&, httplib::Response& response) {
      std::string frame;
      const std::scoped_lock lock(_mutex);
      kxio::AppendFrame(frame, lobby::protocol::login::AllMapVersionRep::PROTOCOL_TYPE, kxio::Encode(maps).Used());
      response.set_content(frame, "application/octet-stream");
    });
    port = _server.bind_to_any_port("127.0.0.1");
    // The port is bound before the thread starts, so it is known at once; the wait below makes
    // sure that stop() finds a running server.
    _thread = std::thread([this] { _server.listen_after_bind(); });
    while (!_server.is_running()) std::this_thread::yield();
  }
  ~AssetServer() {
    _server.stop();
    _thread.join();
  }

  std::string Url() const { return "http://127.0.0.1:" + std::to_string(port) + "/"; }

  /// What becomes of the files whose path ends so; of the next `times` requests, or of all.
  void Break(const std::string& ending, Fault fault, int times = -1) {
    const std::scoped_lock lock(_mutex);
    // A later call for the same ending replaces fault and count. A count of -1 only moves further
    // from 0, so it does not run out.
    _faults[ending] = {fault, times};
  }
  void Mend() {
    const std::scoped_lock lock(_mutex);
    _faults.clear();
  }
  /// The paths asked for since the last call.
  std::vector<std::string> Asked() {
    const std::scoped_lock lock(_mutex);
    return std::exchange(_asked, {});
  }

  int port = 0;
  lobby::protocol::login::AllMapVersionRep::Data maps;

 private:
  void Answer(const std::string& path, httplib::Response& response) {
    const std::scoped_lock lock(_mutex);
    _asked.push_back(path);
    Fault fault = Fault::None;
    // Where several endings match, the last in the map's order wins, but each match uses up one of
    // its own times.
    for (auto& [ending, broken] : _faults) {
      if (path.ends_with(ending) && broken.second != 0) {
        fault = broken.first;
        --broken.second;
      }
    }
    std::string bytes;
    try {
      bytes = engine::ReadFile(_folder + path);
    } catch (const engine::FileError&) {
      fault = Fault::Missing;
    }
    if (fault == Fault::Missing) {
      response.status = 404;
      return;
    }
    if (fault == Fault::Empty) bytes.clear();
    if (fault == Fault::Damaged) {
      // Flips the lowest bit from a third to the half and keeps the length: of 12 bytes, those at
      // 4 and 5 change.
      for (size_t i = bytes.size() / 3; i < bytes.size() / 2; ++i) bytes[i] ^= 1;
    }
    if (fault == Fault::Cut) {
      const std::string half = bytes.substr(0, bytes.size() / 2);
      // The full length is announced but only half is sent; the next call finds the offset at the
      // end of the half and returns false, which breaks off the response.
      response.set_content_provider(bytes.size(), "application/octet-stream",
                                    [half](size_t offset, size_t, httplib::DataSink& sink) {
                                      if (offset < half.size()) sink.write(half.data() + offset, half.size() - offset);
                                      return offset < half.size();
                                    });
      return;
    }
    response.set_content(bytes, "application/octet-stream");
  }

  const std::string _folder;
  httplib::Server _server;
  std::thread _thread;
  std::mutex _mutex;
  std::map<std::string, std::pair<Fault, int>> _faults;
  std::vector<std::string> _asked;
};

}  // namespace kx
