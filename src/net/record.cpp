/*
 * Compares, hashes and shows values of any described type by switching on the kind and recursing
 * into records through their plans. Equal, Hash and AddToHash follow the same rule: numbers, texts
 * and octets count by content, collections by identity. That agreement has to be kept, because
 * KeyOf for records finds keys with AddToHash and Equal together. NameOf and Layout describe the
 * type itself and need no value.
 */
#include "net/record.hpp"

#include <fmt/format.h>
#include <boost/core/demangle.hpp>

#include "net/plan.hpp"

namespace kxio {

namespace {

/// What a collection and all that share it have in common.
const void* IdentityOf(const Type& type, const void* collection) {
  if (type.entry) return &type.entry->links(collection);
  ListBody*& body = const_cast<ListBody*&>(As<ListBody*>(collection));
  // A list without a body gets an empty one here, even through a const pointer, so that it has an
  // address to be known by. Hashing can therefore change the list's pointer, though not its
  // contents.
  if (!body) body = ListBody::New(0, 0);
  return body;
}

void ShowValue(const Type& type, const void* value, std::string& out) {
  switch (type.kind) {
    case Type::Bool:
      out += As<bool>(value) ? "True" : "False";
      return;
    case Type::Byte:
      out += std::to_string(As<uint8_t>(value));
      return;
    case Type::Int16:
      out += std::to_string(As<int16_t>(value));
      return;
    case Type::Int32:
      out += std::to_string(As<int32_t>(value));
      return;
    case Type::Int64:
      out += std::to_string(As<int64_t>(value));
      return;
    case Type::Float:
      out += fmt::format("{}", As<float>(value));
      return;
    case Type::Double:
      out += fmt::format("{}", As<double>(value));
      return;
    case Type::Text:
      out += As<Text>(value).Stored();
      return;
    case Type::Octets:
      out += As<Octets>(value).ToString();
      return;
    case Type::Record: {
      out += '(';
      const char* comma = "";
      for (const Plan::Field& field : PlanOf(type).fields) {
        // The first exchange yields the empty string and later ones a comma, so none stands before
        // the first field.
        out += std::exchange(comma, ",");
        ShowValue(*field.type, At(value, field.offset), out);
      }
      out += ')';
      return;
    }
    case Type::List:
      out += "list";
      return;
    case Type::Set:
      out += "set";
      return;
    case Type::Map:
      out += "map";
      return;
    case Type::Table:
      out += "table";
      return;
  }
}

}  // namespace

bool Equal(const Type& type, const void* a, const void* b) {
  switch (type.kind) {
    case Type::Text:
      return As<Text>(a) == As<Text>(b);
    case Type::Octets:
      return As<Octets>(a) == As<Octets>(b);
    case Type::Record:
      for (const Plan::Field& field : PlanOf(type).fields) {
        if (!Equal(*field.type, At(a, field.offset), At(b, field.offset))) return false;
      }
      return true;
    case Type::List:
    case Type::Set:
    case Type::Map:
    case Type::Table:
      // The first pointer inside the collection is compared. Two collections that are both still
      // null are different unless they are the same object.
      return a == b || (As<void*>(a) && As<void*>(a) == As<void*>(b));
    default:
      // Compares bits, not numbers: 0.0 and -0.0 differ, and a NaN equals one with the same bits.
      // Hash and AddToHash use the bits too.
      return std::memcmp(a, b, type.size) == 0;
  }
}

int32_t Hash(const Type& type, const void* value) {
  // Mixes the upper half into the lower: an Int64 of 2^32 + 5 gives 5 ^ 1 = 4, and -1 gives 0.
  const auto fold = [](uint64_t bits) { return static_cast<int32_t>(bits ^ bits >> 32); };
  switch (type.kind) {
    case Type::Bool:
      return As<bool>(value) ? 1231 : 1237;
    case Type::Byte:
      return As<uint8_t>(value);
    case Type::Int16:
      return As<int16_t>(value);
    case Type::Int32:
      return As<int32_t>(value);
    case Type::Int64:
      return fold(As<int64_t>(value));
    case Type::Float:
      return std::bit_cast<int32_t>(As<float>(value));
    case Type::Double:
      return fold(std::bit_cast<uint64_t>(As<double>(value)));
    case Type::Text:
      return As<Text>(value).GetHashCode();
    case Type::Octets:
      return As<Octets>(value).GetHashCode();
    case Type::Record: {
      uint32_t hash = 0;
      for (const Plan::Field& field : PlanOf(type).fields) {
        // Unsigned, so that overflow wraps. Int32 fields 5 and 2 give (0 * 31 + 5) * 31 + 2 = 157.
        hash = hash * 31 + static_cast<uint32_t>(Hash(*field.type, At(value, field.offset)));
      }
      return static_cast<int32_t>(hash);
    }
    case Type::List:
    case Type::Set:
    case Type::Map:
    case Type::Table:
      return fold(reinterpret_cast<uintptr_t>(IdentityOf(type, value)) >> 4);
  }
  return 0;
}

void AddToHash(const Type& type, const void* value, base::Hasher& hasher) {
  if (WidthOf(type.kind)) {
    uint64_t bits = 0;
    // Narrow numbers fill part of `bits`; the rest must be zero beforehand, or equal keys would
    // hash differently.
    std::memcpy(&bits, value, type.size);
    hasher.Add(bits);
  } else if (type.kind == Type::Text) {
    hasher.Add(As<Text>(value).Stored());
  } else if (type.kind == Type::Octets) {
    hasher.Add(AsText(As<Octets>(value).Used()));
  } else if (type.kind == Type::Record) {
    for (const Plan::Field& field : PlanOf(type).fields) AddToHash(*field.type, At(value, field.offset), hasher);
  } else {
    hasher.Add(reinterpret_cast<uintptr_t>(IdentityOf(type, value)));
  }
}

std::string NameOf(const Type& type) {
  std::string name = boost::core::demangle(type.id->name());
  // `Data` alone says nothing: the message's name belongs to it.
  const size_t end = name.ends_with("::Data") ? name.size() - 6 : name.find('<');
  // For "kx::AuthReq::Data", `end` is 11 and the search backwards finds the "::" at 2, which
  // leaves "AuthReq::Data". For a template, `end` is the "<", so that a "::" among its arguments
  // is not taken.
  const size_t colon = name.rfind("::", end - 1);
  return colon == name.npos ? name : name.substr(colon + 2);
}

std::string Layout(const Type& type) {
  // Indexed by Type::Kind, so the order must follow that enum. The empty entry is Record, which
  // spells out its fields instead.
  static constexpr const char* KINDS[] = {"bool", "byte",   "int16", "int32",    "int64",   "float32", "float64",
                                          "text", "octets", "",      "list of ", "set of ", "map of ", "table of "};
  std::string out = KINDS[type.kind];
  if (type.kind == Type::Record) {
    for (const Plan::Field& field : PlanOf(type).fields) out += fmt::format("{}:{},", field.name, Layout(*field.type));
    return "(" + out + ")";
  }
  // A Map has two parts and reads "map of int32 to text"; kinds without parts stay a bare word.
  for (uint32_t i = 0; i < type.partCount; ++i) out += (i ? " to " : "") + Layout(*type.parts[i]);
  return out;
}

std::string Show(const Type& type, const void* value) {
  std::string out;
  ShowValue(type, value, out);
  return out;
}

}  // namespace kxio
