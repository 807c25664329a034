#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

namespace kxio {

/// A message on its way: its id, and its record's wire form.
///
/// On every channel a frame is the number of bytes that follow it (int32), the id (int32) and the body, with the most
/// significant byte first. On a socket frames follow each other directly.
struct Frame {
  int32_t id = 0;
  std::vector<uint8_t> body;
};

constexpr size_t FRAME_HEADER = 8;
/// Who announces a longer body is not one of us.
constexpr int32_t MAX_FRAME_BODY = 16 << 20;

/// A frame that can't be. Nothing behind it on its connection can be read.
class FrameError : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

void AppendFrame(std::string& out, int32_t id, std::span<const uint8_t> body);

/// Reads what must be one whole frame with something in it, as every HTTP reply is.
Frame ParseFrame(std::string_view bytes);

/// Puts frames together from the bytes of a connection, however they are cut.
///
///     const size_t count = socket.Receive(reader.Space());
///     reader.Take(count, [&](Frame frame) { ... });
class FrameReader {
 public:
  explicit FrameReader(int32_t maxBody = MAX_FRAME_BODY) : _maxBody(maxBody) {}

  /// Where the next bytes go. It is never empty.
  std::span<uint8_t> Space() { return std::span(_buffer).subspan(_used); }
  /// Hands over the frames that `count` more bytes complete. Throws a FrameError at one of an impossible length: the
  /// connection has to end then.
  void Take(size_t count, const std::function<void(Frame)>& handOver);

 private:
  static constexpr size_t BUFFERSIZE = 4096;

  void Begin(const uint8_t* header);
  bool IsWhole() const { return _frame.body.size() == _announced; }

  const int32_t _maxBody;
  std::vector<uint8_t> _buffer = std::vector<uint8_t>(BUFFERSIZE);
  size_t _used = 0;  ///< of the buffer: a header that is not whole yet
  Frame _frame;
  size_t _announced = 0;  ///< the length of its body, which grows with the bytes that come
  bool _isInFrame = false;
};

}  // namespace kxio
