/*
 * Adds typed writing and reading to Octets. Marshal calls append at the end, while Unmarshal calls
 * read from a position of their own that moves towards the end, so both can be mixed on one
 * buffer. Single values are read through Take and whole records through Read, and both start from
 * Rest. Values must be read in the order and with the types in which they were written.
 */
#pragma once

#include "net/record.hpp"
#include "net/wire.hpp"

namespace kxio {

/// A buffer that is written at its end and read from its front. A failed read throws MarshalException with its name.
class OctetsStream : public Octets {
 public:
  OctetsStream() = default;
  explicit OctetsStream(const Octets& bytes) : Octets(bytes) {}
  explicit OctetsStream(std::span<const uint8_t> bytes) : Octets(bytes) {}

  OctetsStream& Marshal(uint8_t x) { return Append(x); }
  OctetsStream& Marshal(bool x) { return Append<uint8_t>(x); }
  // The signed types go over as unsigned ones of the same width, which keeps their bits: -1
  // becomes ff ff.
  OctetsStream& Marshal(int16_t x) { return Append<uint16_t>(x); }
  OctetsStream& Marshal(int32_t x) { return Append<uint32_t>(x); }
  OctetsStream& Marshal(int64_t x) { return Append<uint64_t>(x); }
  // The bits are kept, not the rounded value: 1.0f goes out as 3f 80 00 00.
  OctetsStream& Marshal(float x) { return Append(std::bit_cast<uint32_t>(x)); }
  OctetsStream& Marshal(double x) { return Append(std::bit_cast<uint64_t>(x)); }
  OctetsStream& Compact_uint32(int32_t x);
  OctetsStream& Marshal(std::span<const uint8_t> bytes);
  OctetsStream& Marshal(const Octets& bytes) { return Marshal(bytes.Used()); }
  OctetsStream& Marshal(std::string_view text);
  OctetsStream& Marshal(const std::string& text) { return Marshal(std::string_view(text)); }
  // Without this overload a literal would turn into a bool, since C++ prefers that conversion to
  // one through a class.
  OctetsStream& Marshal(const char* text) { return Marshal(std::string_view(text)); }
  OctetsStream& Marshal(const Text& text) { return Marshal(std::string_view(text.Stored())); }
  template <Record R>
  OctetsStream& Marshal(const R& record) {
    Write(TypeOf<R>(), &record, *this);
    return *this;
  }

  uint8_t Unmarshal_byte() { return Take(&Reader::Byte); }
  bool Unmarshal_bool() { return Take(&Reader::Bool); }
  int16_t Unmarshal_short() { return Take(&Reader::Short); }
  int32_t Unmarshal_int() { return Take(&Reader::Int); }
  int64_t Unmarshal_long() { return Take(&Reader::Long); }
  float Unmarshal_float() { return Take(&Reader::Float); }
  double Unmarshal_double() { return Take(&Reader::Double); }
  int32_t Uncompact_uint32() { return Take(&Reader::Compact); }
  Octets Unmarshal_Octets();
  std::string Unmarshal_string();
  template <Record R>
  void Unmarshal(R& record) {
    Unmarshal(TypeOf<R>(), &record);
  }
  // If Read throws, the position stays where it was, unlike in Take.
  void Unmarshal(const Type& type, void* value) { _pos += Read(type, value, Rest()); }

  size_t Pos() const { return _pos; }
  /// What is still to be read.
  std::span<const uint8_t> Rest() const { return Used().subspan(std::min(_pos, Size())); }

 private:
  template <class N>
  OctetsStream& Append(N number) {
    AppendBigEndian(*this, number);
    return *this;
  }

  /// One read, which moves on as far as it got.
  template <class Call, class... Args>
  std::invoke_result_t<Call, Reader&, Args...> Take(Call call, Args... args) {
    // The destructor sets the position after the result is made, and also when the read throws.
    // With 10 bytes in all and 6 left it becomes 4.
    struct Step {
      ~Step() { stream._pos = stream.Size() - in.Left(); }
      OctetsStream& stream;
      Reader in;
    } step{*this, Reader(Rest())};
    return (step.in.*call)(args...);
  }

  // Bytes that were read stay in the buffer; only this index moves on.
  size_t _pos = 0;
};

}  // namespace kxio
