/*
 * Holds the stream's calls for compact numbers, byte strings and text, which pass the work to the
 * helpers of the wire format.
 */
#include "net/octets_stream.hpp"

namespace kxio {

OctetsStream& OctetsStream::Compact_uint32(int32_t x) {
  AppendCompact(*this, x);
  return *this;
}

OctetsStream& OctetsStream::Marshal(std::span<const uint8_t> bytes) {
  AppendBytes(*this, bytes);
  return *this;
}

OctetsStream& OctetsStream::Marshal(std::string_view text) {
  AppendUtf16(*this, text);
  return *this;
}

// Byte strings and text share one Reader call, so each passes its own name for the error.
Octets OctetsStream::Unmarshal_Octets() { return Octets(Take(&Reader::Bytes, "Unmarshal_Octets")); }

std::string OctetsStream::Unmarshal_string() { return ParseUtf16(Take(&Reader::Bytes, "Unmarshal_string")); }

}  // namespace kxio
