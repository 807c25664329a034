#include <boost/core/demangle.hpp>
#include <fmt/format.h>

#include "net/plan.hpp"
#include "net/shared_record.hpp"
#include "net/wire.hpp"

namespace kxio {

namespace {

template <class N>
uint8_t* WriteNumbers(const void* numbers, size_t count, uint8_t* place) {
  for (size_t i = 0; i < count; ++i, place += sizeof(N)) {
    N number;
    std::memcpy(&number, At(numbers, i * sizeof(N)), sizeof(N));
    number = SwapBytes(number);
    std::memcpy(place, &number, sizeof(N));
  }
  return place;
}
uint8_t* WriteNumbers(Type::Kind kind, const void* numbers, size_t count, uint8_t* place) {
  switch (WidthOf(kind)) {
    case 1: return std::copy_n(static_cast<const uint8_t*>(numbers), count, place);
    case 2: return WriteNumbers<uint16_t>(numbers, count, place);
    case 4: return WriteNumbers<uint32_t>(numbers, count, place);
    default: return WriteNumbers<uint64_t>(numbers, count, place);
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
      if (kind == Type::Byte) return std::copy_n(place, count, static_cast<uint8_t*>(numbers)), place + count;
      for (size_t i = 0; i < count; ++i) static_cast<bool*>(numbers)[i] = *place++ == 1;
      return place;
    case 2: return ReadNumbers<uint16_t>(numbers, count, place);
    case 4: return ReadNumbers<uint32_t>(numbers, count, place);
    default: return ReadNumbers<uint64_t>(numbers, count, place);
  }
}

void WriteValue(const Type& type, const void* value, Octets& out);

void WriteItems(const Type& item, const void* list, size_t count, Octets& out) {
  if (count == 0) return;
  if (WidthOf(item.kind)) {
    WriteNumbers(item.kind, ItemAt(item, list, 0), count, out.Extend(count * item.size));
  } else {
    for (size_t i = 0; i < count; ++i) WriteValue(item, ItemAt(item, list, i), out);
  }
}

void WriteRecord(const Plan& plan, const void* record, Octets& out) {
  for (const Plan::Stretch& stretch : plan.stretches) {
    uint8_t* place = out.Extend(stretch.size);
    for (const Plan::Run& run : stretch.runs) place = WriteNumbers(run.kind, At(record, run.offset), run.count, place);
    if (stretch.then) WriteValue(*stretch.then, At(record, stretch.thenOffset), out);
  }
}

void WriteValue(const Type& type, const void* value, Octets& out) {
  switch (type.kind) {
    case Type::Bool:
    case Type::Byte:
    case Type::Int16:
    case Type::Int32:
    case Type::Int64:
    case Type::Float:
    case Type::Double: WriteNumbers(type.kind, value, 1, out.Extend(type.size)); return;
    case Type::Text: return AppendUtf16(out, As<Text>(value).Stored());
    case Type::Octets: return AppendBytes(out, As<Octets>(value).Used());
    case Type::Record: return WriteRecord(PlanOf(type), value, out);
    case Type::List: {
      const size_t count = SizeOf(type, value);
      AppendCompact(out, static_cast<int32_t>(count));
      return WriteItems(*type.parts[0], value, count, out);
    }
    case Type::Table: {  // begins with its list of rows
      const size_t count = SizeOf(type, value);
      AppendBigEndian(out, static_cast<uint32_t>(count));
      return WriteItems(*type.parts[0]->parts[0], value, count, out);
    }
    case Type::Set:
    case Type::Map:
      AppendCompact(out, static_cast<int32_t>(SizeOf(type, value)));
      ForEachEntry(type, value, [&](const void* key, const void* mapped) {
        WriteValue(*type.parts[0], key, out);
        if (mapped) WriteValue(*type.parts[1], mapped, out);
      });
      return;
  }
}

/// Checks a count of items: one that the bytes left can't hold is refused before any memory is taken.
size_t CheckCount(int32_t count, const Type& item, const Reader& in, const char* read) {
  if (count < 0 || static_cast<size_t>(count) > in.Left() / std::max(LeastSize(item), size_t(1))) Reader::Fail(read);
  return count;
}

void ReadValue(const Type& type, void* value, Reader& in);

const char* ReadName(Type::Kind kind) {
  switch (WidthOf(kind)) {
    case 1: return "Unmarshal_byte";
    case 2: return "Unmarshal_short";
    case 4: return "Unmarshal_int";
    default: return "Unmarshal_long";
  }
}

/// Names the number for which the bytes didn't last.
[[noreturn]] void FailWithin(const Plan::Stretch& stretch, size_t left) {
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

void ReadItems(const Type& list, void* value, size_t count, Reader& in) {
  const Type& item = *list.parts[0];
  void* items = Refill(list, value, count);
  if (WidthOf(item.kind)) return ReadNumbers(item, items, count, in);
  for (size_t i = 0; i < count; ++i) ReadValue(item, At(items, i * item.size), in);
}

void ReadRecord(const Plan& plan, void* record, Reader& in) {
  for (const Plan::Stretch& stretch : plan.stretches) {
    if (in.Left() < stretch.size) FailWithin(stretch, in.Left());
    const uint8_t* place = in.Take(stretch.size);
    for (const Plan::Run& run : stretch.runs) place = ReadNumbers(run.kind, At(record, run.offset), run.count, place);
    if (stretch.then) ReadValue(*stretch.then, At(record, stretch.thenOffset), in);
  }
}

void ReadValue(const Type& type, void* value, Reader& in) {
  switch (type.kind) {
    case Type::Bool:
    case Type::Byte:
    case Type::Int16:
    case Type::Int32:
    case Type::Int64:
    case Type::Float:
    case Type::Double: return ReadNumbers(type, value, 1, in);
    case Type::Text: ParseUtf16(in.Bytes("Unmarshal_string"), As<Text>(value)); return;
    case Type::Octets: As<Octets>(value).Replace(in.Bytes("Unmarshal_Octets")); return;
    case Type::Record: return ReadRecord(PlanOf(type), value, in);
    case Type::List:
      ReadItems(type, value, CheckCount(in.Compact(), *type.parts[0], in, "Uncompact_uint32"), in);
      return;
    case Type::Table: {
      const Type& list = *type.parts[0];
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
        if (!isNew && type.kind == Type::Map) throw MarshalException("a key comes twice");
      }
      return;
    }
  }
}

/// What a collection and all that share it have in common.
const void* IdentityOf(const Type& type, const void* collection) {
  if (type.entry) return &type.entry->links(collection);
  ListBody*& body = const_cast<ListBody*&>(As<ListBody*>(collection));
  if (!body) body = ListBody::New(0, 0);
  return body;
}

void ShowValue(const Type& type, const void* value, std::string& out) {
  switch (type.kind) {
    case Type::Bool: out += As<bool>(value) ? "True" : "False"; return;
    case Type::Byte: out += std::to_string(As<uint8_t>(value)); return;
    case Type::Int16: out += std::to_string(As<int16_t>(value)); return;
    case Type::Int32: out += std::to_string(As<int32_t>(value)); return;
    case Type::Int64: out += std::to_string(As<int64_t>(value)); return;
    case Type::Float: out += fmt::format("{}", As<float>(value)); return;
    case Type::Double: out += fmt::format("{}", As<double>(value)); return;
    case Type::Text: out += As<Text>(value).Stored(); return;
    case Type::Octets: out += As<Octets>(value).ToString(); return;
    case Type::Record: {
      out += '(';
      const char* comma = "";
      for (const Plan::Field& field : PlanOf(type).fields) {
        out += std::exchange(comma, ",");
        ShowValue(*field.type, At(value, field.offset), out);
      }
      out += ')';
      return;
    }
    case Type::List: out += "list"; return;
    case Type::Set: out += "set"; return;
    case Type::Map: out += "map"; return;
    case Type::Table: out += "table"; return;
  }
}

}  // namespace

void Write(const Type& type, const void* value, Octets& out) { WriteValue(type, value, out); }

size_t Read(const Type& type, void* value, std::span<const uint8_t> bytes) {
  Reader in(bytes);
  ReadValue(type, value, in);
  return bytes.size() - in.Left();
}

bool Equal(const Type& type, const void* a, const void* b) {
  switch (type.kind) {
    case Type::Bool:
    case Type::Byte:
    case Type::Int16:
    case Type::Int32:
    case Type::Int64:
    case Type::Float:
    case Type::Double: return std::memcmp(a, b, type.size) == 0;
    case Type::Text: return As<Text>(a) == As<Text>(b);
    case Type::Octets: return As<Octets>(a) == As<Octets>(b);
    case Type::Record:
      for (const Plan::Field& field : PlanOf(type).fields) {
        if (!Equal(*field.type, At(a, field.offset), At(b, field.offset))) return false;
      }
      return true;
    case Type::List:
    case Type::Set:
    case Type::Map:
    case Type::Table: return a == b || (As<void*>(a) && As<void*>(a) == As<void*>(b));
  }
  return false;
}

int32_t Hash(const Type& type, const void* value) {
  const auto fold = [](uint64_t bits) { return static_cast<int32_t>(bits ^ bits >> 32); };
  switch (type.kind) {
    case Type::Bool: return As<bool>(value) ? 1231 : 1237;
    case Type::Byte: return As<uint8_t>(value);
    case Type::Int16: return As<int16_t>(value);
    case Type::Int32: return As<int32_t>(value);
    case Type::Int64: return fold(As<int64_t>(value));
    case Type::Float: return std::bit_cast<int32_t>(As<float>(value));
    case Type::Double: return fold(std::bit_cast<uint64_t>(As<double>(value)));
    case Type::Text: return As<Text>(value).GetHashCode();
    case Type::Octets: return As<Octets>(value).GetHashCode();
    case Type::Record: {
      uint32_t hash = 0;
      for (const Plan::Field& field : PlanOf(type).fields) {
        hash = hash * 31 + static_cast<uint32_t>(Hash(*field.type, At(value, field.offset)));
      }
      return static_cast<int32_t>(hash);
    }
    case Type::List:
    case Type::Set:
    case Type::Map:
    case Type::Table: return fold(reinterpret_cast<uintptr_t>(IdentityOf(type, value)) >> 4);
  }
  return 0;
}

std::string NameOf(const Type& type) {
  std::string name = boost::core::demangle(type.id->name());
  // `Data` alone says nothing: the message's name belongs to it.
  size_t end = name.ends_with("::Data") ? name.size() - 6 : name.find('<');
  const size_t colon = name.rfind("::", end - 1);
  return colon == name.npos ? name : name.substr(colon + 2);
}

std::string Layout(const Type& type) {
  static constexpr const char* KINDS[] = {"bool", "byte",   "int16", "int32",    "int64",   "float32", "float64",
                                          "text", "octets", "",      "list of ", "set of ", "map of ", "table of "};
  std::string out = KINDS[type.kind];
  if (type.kind == Type::Record) {
    for (const Plan::Field& field : PlanOf(type).fields) out += fmt::format("{}:{},", field.name, Layout(*field.type));
    return "(" + out + ")";
  }
  for (uint32_t i = 0; i < type.partCount; ++i) out += (i ? " to " : "") + Layout(*type.parts[i]);
  return out;
}

std::string Show(const Type& type, const void* value) {
  std::string out;
  ShowValue(type, value, out);
  return out;
}

}  // namespace kxio
