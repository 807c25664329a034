/*
 * Converts between frames and their bytes. AppendFrame writes one, ParseFrame reads one that is
 * complete, and FrameReader::Take assembles them from pieces, with Begin checking each header
 * before its body is gathered. The announced length counts the id but not itself, hence the 4
 * added or subtracted.
 */
#include "net/hub/frame.hpp"

#include <algorithm>
#include <cstring>

#include "net/wire.hpp"

namespace kxio {

void AppendFrame(std::string& out, int32_t id, std::span<const uint8_t> body) {
  if (body.size() > MAX_FRAME_BODY) throw FrameError("a message of " + std::to_string(body.size()) + " bytes");
  // A body of 3 bytes announces 7 and takes 11 in all.
  const uint32_t numbers[] = {static_cast<uint32_t>(body.size()) + 4, static_cast<uint32_t>(id)};
  for (const uint32_t number : numbers) {
    for (int shift = 24; shift >= 0; shift -= 8) out += static_cast<char>(number >> shift);
  }
  out += AsText(body);
}

Frame ParseFrame(std::string_view bytes) {
  const std::span<const uint8_t> all = AsBytes(bytes);
  if (all.size() <= FRAME_HEADER) throw FrameError("Bad size");
  Reader in(all);
  if (int64_t(in.Int()) + 4 != int64_t(all.size())) throw FrameError("Bad size");
  const int32_t id = in.Int();
  return {id, {all.begin() + FRAME_HEADER, all.end()}};
}

void FrameReader::Take(size_t count, const std::function<void(Frame)>& handOver) {
  const uint8_t* at = _buffer.data();
  const uint8_t* const end = at + _used + count;
  while (true) {
    if (!_isInFrame) {
      if (end - at < ptrdiff_t(FRAME_HEADER)) break;
      Begin(at);
      at += FRAME_HEADER;
    }
    // This is 0 for an empty body, which is then whole at once.
    const size_t length = std::min<size_t>(end - at, _announced - _frame.body.size());
    _frame.body.insert(_frame.body.end(), at, at + length);
    at += length;
    if (!IsWhole()) break;
    _isInFrame = false;
    handOver(std::move(_frame));
  }
  // Body bytes have already moved into the frame, so at most 7 bytes of a header remain for the
  // next call.
  _used = end - at;
  std::memmove(_buffer.data(), at, _used);
}

void FrameReader::Begin(const uint8_t* header) {
  Reader in({header, FRAME_HEADER});
  // An announced 4 means an empty body; 3 gives -1 and is refused.
  const int64_t length = int64_t(in.Int()) - 4;
  if (length < 0 || length > _maxBody) throw FrameError("a frame of " + std::to_string(length + 4) + " bytes");
  _frame = {in.Int(), {}};
  _announced = static_cast<size_t>(length);
  _isInFrame = true;
}

}  // namespace kxio
