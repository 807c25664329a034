/*
 * Turns values into wire bytes and back, led by a `Type` that describes their layout at run time.
 * `WriteValue` and `ReadValue` choose by kind and call themselves for whatever is nested. Records
 * follow a `Plan`: stretches of plain numbers, handled as one block, each with at most one value
 * of another kind behind it. Reading checks counts and bytes left before it takes memory, and
 * walks over long lists once with `SkipValue` before making room for them. Both directions must
 * keep the same order and the same form of count for each kind.
 */
#include "net/plan.hpp"
#include "net/shared_record.hpp"
#include "net/wire.hpp"

namespace kxio {

namespace {

template <class N>
uint8_t* WriteNumbers(const void* numbers, size_t count, uint8_t* place) {
  for (size_t i = 0; i < count; ++i, place += sizeof(N)) {
    N number;
    // Copied by memcpy because a number on the wire can stand at any address, aligned or not.
    std::memcpy(&number, At(numbers, i * sizeof(N)), sizeof(N));
    number = SwapBytes(number);
    std::memcpy(place, &number, sizeof(N));
  }
  return place;
}
uint8_t* WriteNumbers(Type::Kind kind, const void* numbers, size_t count, uint8_t* place) {
  // Only for kinds of numbers: any other has width 0 and would fall to the default, as if it were
  // 8 bytes wide.
  switch (WidthOf(kind)) {
    case 1:
      return WriteNumbers<uint8_t>(numbers, count, place);
    case 2:
      return WriteNumbers<uint16_t>(numbers, count, place);
    case 4:
      return WriteNumbers<uint32_t>(numbers, count, place);
    default:
      return WriteNumbers<uint64_t>(numbers, count, place);
  }
}

template <class N>
const uint8_t* ReadNumbers(void* numbers, size_t count, const uint8_t* place) {
  for (size_t i = 0; i < count; ++i, place += sizeof(N)) {
    N number;
    std::memcpy(&number, place, sizeof(N));
    number = SwapBytes(number);
    std::memcpy(At(numbers, i * sizeof(N)), &number, sizeof(N));
  }
  return place;
}
const uint8_t* ReadNumbers(Type::Kind kind, void* numbers, size_t count, const uint8_t* place) {
  switch (WidthOf(kind)) {
    case 1:
      // Bytes are taken as they are, but the other kind of this width is a bool, for which only 1
      // means true; a 2 on the wire reads as false.
      if (kind == Type::Byte) return ReadNumbers<uint8_t>(numbers, count, place);
      for (size_t i = 0; i < count; ++i) static_cast<bool*>(numbers)[i] = *place++ == 1;
      return place;
    case 2:
      return ReadNumbers<uint16_t>(numbers, count, place);
    case 4:
      return ReadNumbers<uint32_t>(numbers, count, place);
    default:
      return ReadNumbers<uint64_t>(numbers, count, place);
  }
}

void WriteValue(const Type& type, const void* value, Octets& out);

void WriteItems(const Type& item, const void* list, size_t count, Octets& out) {
  // An empty list has no first item to take the address of.
  if (count == 0) return;
  if (WidthOf(item.kind)) {
    // Numbers lie side by side in memory, so they go out as one block: three of 4 bytes extend the
    // output by 12 at once.
    WriteNumbers(item.kind, ItemAt(item, list, 0), count, out.Extend(count * item.size));
  } else {
    for (size_t i = 0; i < count; ++i) WriteValue(item, ItemAt(item, list, i), out);
  }
}

void WriteRecord(const Plan& plan, const void* record, Octets& out) {
  for (const Plan::Stretch& stretch : plan.stretches) {
    // Room is taken anew for each stretch, because the value written behind the last one has
    // extended the same output. The runs have to fill exactly this size.
    uint8_t* place = out.Extend(stretch.size);
    for (const Plan::Run& run : stretch.runs) place = WriteNumbers(run.kind, At(record, run.offset), run.count, place);
    if (stretch.then) WriteValue(*stretch.then, At(record, stretch.thenOffset), out);
  }
}

void WriteValue(const Type& type, const void* value, Octets& out) {
  switch (type.kind) {
    case Type::Text:
      return AppendUtf16(out, As<Text>(value).Stored());
    case Type::Octets:
      return AppendBytes(out, As<Octets>(value).Used());
    case Type::Record:
      return WriteRecord(PlanOf(type), value, out);
    case Type::List: {
      const size_t count = SizeOf(type, value);
      AppendCompact(out, static_cast<int32_t>(count));
      return WriteItems(*type.parts[0], value, count, out);
    }
    case Type::Table: {  // begins with its list of rows
      const size_t count = SizeOf(type, value);
      // Unlike the other collections, a table has its count in four plain bytes, not in compact
      // form.
      AppendBigEndian(out, static_cast<uint32_t>(count));
      return WriteItems(*type.parts[0]->parts[0], value, count, out);
    }
    case Type::Set:
    case Type::Map:
      AppendCompact(out, static_cast<int32_t>(SizeOf(type, value)));
      // A set passes null for `mapped`, so just its keys are written.
      ForEachEntry(type, value, [&](const void* key, const void* mapped) {
        WriteValue(*type.parts[0], key, out);
        if (mapped) WriteValue(*type.parts[1], mapped, out);
      });
      return;
    default:
      WriteNumbers(type.kind, value, 1, out.Extend(type.size));
      return;
  }
}

/// Checks a count of items. Below 0 there are none; more than the bytes left can hold are refused before any memory is
/// taken.
size_t CheckCount(int32_t count, const Type& item, const Reader& in, const char* read) {
  if (count <= 0) return 0;
  // With 10 bytes left and items of at least 4, two can fit, so a count of 3 fails. An item that
  // may take no bytes is reckoned as 1, which also avoids a division by zero.
  if (static_cast<size_t>(count) > in.Left() / std::max(LeastSize(item), size_t(1))) Reader::Fail(read);
  return static_cast<size_t>(count);
}

void ReadValue(const Type& type, void* value, Reader& in);

const char* ReadName(Type::Kind kind) {
  // The name follows the width alone, so a bool that is cut off is reported as a byte.
  switch (WidthOf(kind)) {
    case 1:
      return "Unmarshal_byte";
    case 2:
      return "Unmarshal_short";
    case 4:
      return "Unmarshal_int";
    default:
      return "Unmarshal_long";
  }
}

/// Names the number for which the bytes didn't last.
[[noreturn]] void FailWithin(const Plan::Stretch& stretch, size_t left) {
  // Needs `left` to be less than the stretch, or the loop would run past the last run. With two
  // 4-byte numbers, then one of 8 bytes, and 13 bytes left, the first run uses up 8; the remaining
  // 5 are too few for the second, which is the one named.
  const Plan::Run* run = stretch.runs.data();
  while (left >= run->count * WidthOf(run->kind)) {
    left -= run->count * WidthOf(run->kind);
    ++run;
  }
  Reader::Fail(ReadName(run->kind));
}

void ReadNumbers(const Type& type, void* numbers, size_t count, Reader& in) {
  if (in.Left() < count * type.size) Reader::Fail(ReadName(type.kind));
  ReadNumbers(type.kind, numbers, count, in.Take(count * type.size));
}

void SkipValue(const Type& type, Reader& in);

void SkipItems(const Type& item, size_t count, Reader& in) {
  // Taken without a look at what is left, since the callers have put the count through
  // `CheckCount`.
  if (WidthOf(item.kind)) return void(in.Take(count * item.size));
  for (size_t i = 0; i < count; ++i) SkipValue(item, in);
}

/// Walks over a value, and fails where reading it would, without taking any memory.
void SkipValue(const Type& type, Reader& in) {
  switch (type.kind) {
    case Type::Text:
      return void(in.Bytes("Unmarshal_string"));
    case Type::Octets:
      return void(in.Bytes("Unmarshal_Octets"));
    case Type::Record:
      for (const Plan::Stretch& stretch : PlanOf(type).stretches) {
        if (in.Left() < stretch.size) FailWithin(stretch, in.Left());
        in.Take(stretch.size);
        if (stretch.then) SkipValue(*stretch.then, in);
      }
      return;
    case Type::List:
    case Type::Set:
      return SkipItems(*type.parts[0], CheckCount(in.Compact(), *type.parts[0], in, "Uncompact_uint32"), in);
    case Type::Table: {
      const Type& row = *type.parts[0]->parts[0];
      return SkipItems(row, CheckCount(in.Int(), row, in, "Unmarshal_int"), in);
    }
    case Type::Map:
      // The count is checked against the keys alone; bytes that run out in the mapped values are
      // noticed when those are skipped. Keys that come twice are found only by `ReadValue`.
      for (size_t left = CheckCount(in.Compact(), *type.parts[0], in, "Uncompact_uint32"); left > 0; --left) {
        SkipValue(*type.parts[0], in);
        SkipValue(*type.parts[1], in);
      }
      return;
    default:
      if (in.Left() < type.size) Reader::Fail(ReadName(type.kind));
      in.Take(type.size);
  }
}

void ReadItems(const Type& list, void* value, size_t count, Reader& in) {
  // Items take far more memory than their least size on the wire, so a count is trusted with this much at most.
  constexpr size_t ON_TRUST = 64 << 10;
  const Type& item = *list.parts[0];
  // For items of 40 bytes in memory the limit is 65536 / 40 = 1638. A longer list is walked to its
  // end first, so that a false count fails before room is made for it.
  if (count > ON_TRUST / item.size) {
    // A copy of the reader does the walking; `in` stays at the first item for the real reading.
    Reader ahead = in;
    SkipItems(item, count, ahead);
  }
  void* items = Refill(list, value, count);
  if (WidthOf(item.kind)) return ReadNumbers(item, items, count, in);
  for (size_t i = 0; i < count; ++i) ReadValue(item, At(items, i * item.size), in);
}

void ReadRecord(const Plan& plan, void* record, Reader& in) {
  for (const Plan::Stretch& stretch : plan.stretches) {
    // One check covers all runs of the stretch, which are then read without further ones.
    if (in.Left() < stretch.size) FailWithin(stretch, in.Left());
    const uint8_t* place = in.Take(stretch.size);
    for (const Plan::Run& run : stretch.runs) place = ReadNumbers(run.kind, At(record, run.offset), run.count, place);
    if (stretch.then) ReadValue(*stretch.then, At(record, stretch.thenOffset), in);
  }
}

void ReadValue(const Type& type, void* value, Reader& in) {
  switch (type.kind) {
    case Type::Text:
      ParseUtf16(in.Bytes("Unmarshal_string"), As<Text>(value));
      return;
    case Type::Octets:
      As<Octets>(value).Replace(in.Bytes("Unmarshal_Octets"));
      return;
    case Type::Record:
      return ReadRecord(PlanOf(type), value, in);
    case Type::List:
      ReadItems(type, value, CheckCount(in.Compact(), *type.parts[0], in, "Uncompact_uint32"), in);
      return;
    case Type::Table: {
      const Type& list = *type.parts[0];
      // The rows are read into a list of their own and appended at the end, so a failure among
      // them leaves the table untouched.
      const SharedRecord rows(list);
      ReadItems(list, rows.Get(), CheckCount(in.Int(), *list.parts[0], in, "Unmarshal_int"), in);
      type.append(value, rows.Get());
      return;
    }
    case Type::Set:
    case Type::Map: {
      const size_t count = CheckCount(in.Compact(), *type.parts[0], in, "Uncompact_uint32");
      for (size_t i = 0; i < count; ++i) {
        const bool isNew = AddEntry(type, value, [&](void* key, void* mapped) {
          ReadValue(*type.parts[0], key, in);
          if (mapped) ReadValue(*type.parts[1], mapped, in);
        });
        // An element that comes twice in a set is let pass, but in a map it ends the reading.
        if (!isNew && type.kind == Type::Map) throw MarshalException("a key comes twice");
      }
      return;
    }
    default:
      return ReadNumbers(type, value, 1, in);
  }
}

}  // namespace

void Write(const Type& type, const void* value, Octets& out) { WriteValue(type, value, out); }

// Gives the number of bytes used, and leaves it to the caller whether any may remain. When it
// throws, the value can be partly filled, as records are read stretch by stretch.
size_t Read(const Type& type, void* value, std::span<const uint8_t> bytes) {
  Reader in(bytes);
  ReadValue(type, value, in);
  return bytes.size() - in.Left();
}

}  // namespace kxio
