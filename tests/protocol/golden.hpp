#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <sstream>
#include <string>
#include <vector>

#include "net/protocol.hpp"

/// "00 00 00 05 0461" as bytes. "00*12" stands for twelve zeros.
inline std::vector<uint8_t> Hex(const std::string& text) {
  std::vector<uint8_t> bytes;
  std::string digits;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == ' ') continue;
    if (text[i] == '*') {
      size_t length = 0;
      const int times = std::stoi(text.substr(i + 1), &length);
      bytes.insert(bytes.end(), times - 1, uint8_t{bytes.back()});
      i += length;
      continue;
    }
    digits += text[i];
    if (digits.size() < 2) continue;
    bytes.push_back(static_cast<uint8_t>(std::stoi(digits, nullptr, 16)));
    digits.clear();
  }
  return bytes;
}

inline std::string ToHex(std::span<const uint8_t> bytes) {
  std::string text;
  for (uint8_t byte : bytes) text += fmt::format("{}{:02X}", text.empty() ? "" : " ", byte);
  return text;
}

/// A record and what it must look like. What is left out isn't checked.
struct Golden {
  kxio::SharedRecord record;
  std::string hex;
  std::optional<std::string> text = {};
  std::optional<int32_t> hash = {};
};

/// Checks encoding, decoding and encoding again, text form and hash of each:
///
///   ExpectGolden({
///       {MapObjId{1, 2}, "0000000000000001 00000002", "(1,2)", 33},
///       {AuthReq::Data{.username = "ab"}, "04 61006200 ..."},
///   });
inline void ExpectGolden(const std::vector<Golden>& cases) {
  for (const Golden& golden : cases) {
    const kxio::Type& type = golden.record.GetType();
    SCOPED_TRACE(base::TypeName(*type.id) + golden.record.ToString());
    const std::string hex = ToHex(Hex(golden.hex));
    const kxio::IProtocol protocol(type);
    EXPECT_EQ(ToHex(protocol.Marshal(golden.record).Used()), hex);
    const kxio::SharedRecord again = protocol.Unmarshal(Hex(golden.hex));
    EXPECT_EQ(ToHex(protocol.Marshal(again).Used()), hex);
    EXPECT_EQ(again.ToString(), golden.text.value_or(again.ToString()));
    const int32_t hash = kxio::Hash(type, again.Get());
    EXPECT_EQ(hash, golden.hash.value_or(hash));
  }
}

/// The size of a record's wire form.
template <kxio::Record R>
size_t WireSize(const R& record = {}) {
  return kxio::Encode(record).Size();
}
