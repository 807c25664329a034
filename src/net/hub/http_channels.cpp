/*
 * Sends the frames of channels that have a web address as HTTP posts, a few at a time. Post
 * numbers a frame and puts it in the queue, and PostWaiting moves the queue into free slots
 * through Start. The outcome comes back by a callback that puts a result or an error with the same
 * number into the hand-off lists. Client, counter and list of timed requests are shared by all
 * objects, while queue and slots belong to one.
 */
#include "net/hub/http_channels.hpp"

namespace kxio {

uint32_t HttpChannels::Post(NetChannelType channel, Frame frame) {
  const uint32_t number = ++_posted;
  _waiting.push_back({channel, std::move(frame), number});
  PostWaiting();
  return number;
}

void HttpChannels::PostWaiting() {
  EndLate();
  for (auto& request : _underWay) {
    if (_waiting.empty()) return;
    if (request && !request->IsDone()) continue;
    // The task leaves the queue before Start, so one that throws is reported once and not tried
    // again. Its slot keeps the former handle and is free again at the next call.
    const Task task = std::move(_waiting.front());
    _waiting.pop_front();
    try {
      request = Start(task);
    } catch (const std::exception& error) {
      _handOff->SyncError(
          {std::string("Http error sending: ") + error.what(), task.channel, -1, task.frame.id, task.number});
    }
  }
}

/// They would keep others from the server, also when their channels are gone with a scene.
void HttpChannels::EndLate() {
  std::erase_if(_timed, [](const Timed& request) {
    if (request.handle->Age() > request.timeout) request.handle->Cancel();
    return request.handle->IsDone();
  });
}

web::Client::Handle HttpChannels::Start(const Task& task) const {
  const auto url = _urls.find(task.channel);
  if (url == _urls.end()) throw std::runtime_error("the channel has no address");
  // Takes copies instead of `this`, since the shared client may finish a request after this object
  // is gone.
  const auto done = [handOff = _handOff, channel = task.channel, id = task.frame.id, number = task.number,
                     timeout = _timeout](const web::Request& request) {
    try {
      const bool isLate = request.Age() > timeout;
      // A late request is cancelled by EndLate, so its error is told as a timeout.
      if (!request.Error().empty()) throw std::runtime_error(isLate ? "timed out" : request.Error());
      Frame reply = ParseFrame(request.Bytes());
      handOff->SyncResult({SocketStateType::Recive, channel, 0, reply.id, std::move(reply.body), number});
    } catch (const std::exception& error) {
      handOff->SyncError({std::string("Http error response: ") + error.what(), channel, -1, id, number});
    }
  };
  std::string bytes;
  AppendFrame(bytes, task.frame.id, task.frame.body);
  const auto handle =
      Client().Post(url->second, std::move(bytes), {.maxBytes = MAX_FRAME_BODY + FRAME_HEADER, .onDone = done});
  _timed.push_back({handle, _timeout});
  return handle;
}

web::Client& HttpChannels::Client() {
  static web::Client client;
  return client;
}

}  // namespace kxio
