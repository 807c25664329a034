#include <mutex>
#include <vector>

#include <fmt/format.h>

#include "net/plan.hpp"
#include "net/record.hpp"
#include "net/wire.hpp"

namespace kxio {
namespace {

/// The smallest number of bytes that a value takes on the wire.
size_t LeastSize(const Type& type) {
  switch (type.kind) {
    case Type::Bool:
    case Type::Byte: return 1;
    case Type::Int16: return 2;
    case Type::Int32:
    case Type::Float: return 4;
    case Type::Int64:
    case Type::Double: return 8;
    case Type::Record: return PlanOf(type).leastSize;
    default: return 1;
  }
}

const Plan& MakePlan(const Type& record) {
  auto* plan = new Plan;
  size_t offset = 0;
  for (uint32_t i = 0; i < record.partCount; ++i) {
    const Type& type = *record.parts[i];
    offset = (offset + type.align - 1) / type.align * type.align;
    plan->fields.push_back({&type, offset});
    plan->leastSize += LeastSize(type);
    offset += type.size;
  }
  const Plan* expected = nullptr;
  if (!record.plan->compare_exchange_strong(expected, plan)) delete plan;  // another thread was quicker
  return *record.plan->load();
}

}  // namespace

const Plan& PlanOf(const Type& record) {
  const Plan* plan = record.plan->load(std::memory_order_acquire);
  return plan ? *plan : MakePlan(record);
}

namespace {

template <class T>
const T& As(const void* value) {
  return *static_cast<const T*>(value);
}
template <class T>
T& As(void* value) {
  return *static_cast<T*>(value);
}
const void* At(const void* place, size_t offset) { return static_cast<const char*>(place) + offset; }
void* At(void* place, size_t offset) { return static_cast<char*>(place) + offset; }

/// Calls `use(key, value)` for the entries of a Map or Set.
template <class Use>
void ForEachEntry(const Type& type, const void* collection, Use use) {
  if (!As<void*>(collection)) return;
  for (auto* node = type.entry->links(collection).First(); node; node = node->next) {
    const EntryType::Parts parts = type.entry->parts(node);
    use(parts.key, parts.value);
  }
}

size_t SizeOf(const void* list) {
  const ListBody* body = As<ListBody*>(list);
  return body ? body->size : 0;
}

void WriteValue(const Type& type, const void* value, Octets& out);

void WriteItems(const Type& item, const void* list, Octets& out) {
  const ListBody* body = As<ListBody*>(list);
  for (size_t i = 0, size = SizeOf(list); i < size; ++i) WriteValue(item, At(body->items, i * item.size), out);
}

void WriteValue(const Type& type, const void* value, Octets& out) {
  switch (type.kind) {
    case Type::Bool: return AppendBigEndian<uint8_t>(out, As<bool>(value));
    case Type::Byte: return AppendBigEndian(out, As<uint8_t>(value));
    case Type::Int16: return AppendBigEndian(out, As<uint16_t>(value));
    case Type::Int32:
    case Type::Float: return AppendBigEndian(out, As<uint32_t>(value));
    case Type::Int64:
    case Type::Double: return AppendBigEndian(out, As<uint64_t>(value));
    case Type::Text: return AppendUtf16(out, As<Text>(value).Stored());
    case Type::Octets: return AppendBytes(out, As<Octets>(value).Used());
    case Type::Record:
      for (const Plan::Field& field : PlanOf(type).fields) WriteValue(*field.type, At(value, field.offset), out);
      return;
    case Type::List:
      AppendCompact(out, static_cast<int32_t>(SizeOf(value)));
      return WriteItems(*type.parts[0], value, out);
    case Type::Table:  // begins with its list of rows
      AppendBigEndian(out, static_cast<uint32_t>(SizeOf(value)));
      return WriteItems(*type.parts[0]->parts[0], value, out);
    case Type::Set:
    case Type::Map: {
      AppendCompact(out, As<void*>(value) ? static_cast<int32_t>(type.entry->links(value).Size()) : 0);
      ForEachEntry(type, value, [&](const void* key, const void* mapped) {
        WriteValue(*type.parts[0], key, out);
        if (mapped) WriteValue(*type.parts[1], mapped, out);
      });
      return;
    }
  }
}

/// Checks a count of items: one that the bytes left can't hold is refused before any memory is taken.
size_t CheckCount(int32_t count, const Type& item, const Reader& in, const char* read) {
  if (count < 0 || static_cast<size_t>(count) > in.Left() / std::max(LeastSize(item), size_t(1))) Reader::Fail(read);
  return count;
}

void ReadValue(const Type& type, void* value, Reader& in);

/// Gives `list` these items in place of its old ones.
void ReadItems(const Type& list, void* value, size_t count, Reader& in) {
  list.destroy(value, 1);
  list.create(value, 1);
  if (count == 0) return;
  const Type& item = *list.parts[0];
  ListBody* body = ListBody::New(count, item.size);
  As<ListBody*>(value) = body;
  item.create(body->items, count);
  body->size = count;
  for (size_t i = 0; i < count; ++i) ReadValue(item, At(body->items, i * item.size), in);
}

/// A value that lives for one block.
class Temporary {
 public:
  explicit Temporary(const Type& type) : _type(type), _place(::operator new(type.size)) { type.create(_place, 1); }
  Temporary(const Temporary&) = delete;
  ~Temporary() {
    _type.destroy(_place, 1);
    ::operator delete(_place);
  }
  void* Get() const { return _place; }

 private:
  const Type& _type;
  void* _place;
};

void ReadValue(const Type& type, void* value, Reader& in) {
  switch (type.kind) {
    case Type::Bool: As<bool>(value) = in.Bool(); return;
    case Type::Byte: As<uint8_t>(value) = in.Byte(); return;
    case Type::Int16: As<int16_t>(value) = in.Short(); return;
    case Type::Int32:
    case Type::Float: As<int32_t>(value) = in.Int(); return;
    case Type::Int64:
    case Type::Double: As<int64_t>(value) = in.Long(); return;
    case Type::Text: As<Text>(value) = ParseUtf16(in.Bytes("Unmarshal_string")); return;
    case Type::Octets: As<Octets>(value).Replace(in.Bytes("Unmarshal_Octets")); return;
    case Type::Record:
      for (const Plan::Field& field : PlanOf(type).fields) ReadValue(*field.type, At(value, field.offset), in);
      return;
    case Type::List:
      ReadItems(type, value, CheckCount(in.Compact(), *type.parts[0], in, "Uncompact_uint32"), in);
      return;
    case Type::Table: {
      const Type& list = *type.parts[0];
      const Temporary rows(list);
      ReadItems(list, rows.Get(), CheckCount(in.Int(), *list.parts[0], in, "Unmarshal_int"), in);
      type.append(value, rows.Get());
      return;
    }
    case Type::Set:
    case Type::Map: {
      const size_t count = CheckCount(in.Compact(), *type.parts[0], in, "Uncompact_uint32");
      for (size_t i = 0; i < count; ++i) {
        std::unique_ptr<EntryType::Node, void (*)(EntryType::Node*)> node(type.entry->make(), type.entry->drop);
        const EntryType::Parts parts = type.entry->parts(node.get());
        ReadValue(*type.parts[0], const_cast<void*>(parts.key), in);
        if (parts.value) ReadValue(*type.parts[1], const_cast<void*>(parts.value), in);
        if (type.entry->link(value, node.get())) {
          node.release();
        } else if (type.kind == Type::Map) {
          throw MarshalException("a key came twice");
        }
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
    case Type::Byte: return As<uint8_t>(a) == As<uint8_t>(b);
    case Type::Int16: return As<int16_t>(a) == As<int16_t>(b);
    case Type::Int32:
    case Type::Float: return As<uint32_t>(a) == As<uint32_t>(b);
    case Type::Int64:
    case Type::Double: return As<uint64_t>(a) == As<uint64_t>(b);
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
    case Type::Int32:
    case Type::Float: return As<int32_t>(value);
    case Type::Int64:
    case Type::Double: return fold(As<uint64_t>(value));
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

std::string Layout(const Type& type) {
  static constexpr const char* KINDS[] = {"bool", "byte", "int16", "int32", "int64", "float32", "float64", "text",
                                          "octets", "", "list of ", "set of ", "map of ", "table of "};
  std::string out = KINDS[type.kind];
  std::string_view names = type.names ? type.names : "";
  if (type.kind == Type::Record) out += '(';
  for (uint32_t i = 0; i < type.partCount; ++i) {
    const size_t comma = names.find(',');
    if (comma != names.npos) {
      out += std::string(names.substr(0, comma)) + ":";
      names.remove_prefix(comma + 1);
    }
    out += Layout(*type.parts[i]);
    if (type.kind == Type::Record || (type.kind == Type::Map && i == 0)) out += ',';
  }
  if (type.kind == Type::Record) out += ')';
  return out;
}

std::string Show(const Type& type, const void* value) {
  std::string out;
  ShowValue(type, value, out);
  return out;
}

}  // namespace kxio
