/*
 * Fills values of any described type with random contents and uses them for two checks.
 * ExpectRoundTrips writes a value, reads it back and writes it again; Fuzz damages the written
 * bytes and watches how reading them ends. FillRandomly walks the type description, calling itself
 * for fields, items, keys and rows. All contents are drawn from the generator passed in, so the
 * same seed gives the same values.
 */
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <random>

#include "net/plan.hpp"
#include "net/shared_record.hpp"
#include "net/wire.hpp"

/// Fills a value of any type with random contents, all bit patterns included.
inline void FillRandomly(const kxio::Type& type, void* value, std::mt19937_64& random) {
  using namespace kxio;
  // Zero to three entries: empty containers occur, and nested ones stay small.
  const auto count = [&] { return random() % 4; };
  switch (type.kind) {
    case Type::Bool:
      // Kept apart from the numbers below, because a bool may hold no bit pattern but those of
      // false and true.
      As<bool>(value) = random() % 2;
      return;
    case Type::Byte:
    case Type::Int16:
    case Type::Int32:
    case Type::Int64:
    case Type::Float:
    case Type::Double: {
      const uint64_t bits = random();
      std::memcpy(value, &bits, type.size);
      return;
    }
    case Type::Text: {
      // The pieces include characters of one, two, three and four bytes in UTF-8. Up to five are
      // joined, or none.
      static constexpr const char* PIECES[] = {
          "a",  "Z9", "##KEY",        "é",
          "漢", "😀",  "\xED\xA0\x80", "plain letters, enough of them to fill more than one step"};
      std::string text;
      for (size_t i = random() % 6; i > 0; --i) text += PIECES[random() % std::size(PIECES)];
      As<Text>(value) = text;
      return;
    }
    case Type::Octets:
      // Fills 40 bytes and then keeps between 0 and 39 of them.
      for (uint8_t& byte : std::span(As<Octets>(value).Clear().Extend(40), 40)) byte = static_cast<uint8_t>(random());
      As<Octets>(value).Truncate(random() % 40);
      return;
    case Type::Record:
      for (const Plan::Field& field : PlanOf(type).fields) FillRandomly(*field.type, At(value, field.offset), random);
      return;
    case Type::List: {
      const size_t size = count();
      // The items lie one after another, each as far from the next as the item type is large.
      void* items = Refill(type, value, size);
      for (size_t i = 0; i < size; ++i) FillRandomly(*type.parts[0], At(items, i * type.parts[0]->size), random);
      return;
    }
    case Type::Set:
    case Type::Map:
      for (size_t i = count(); i > 0; --i) {
        AddEntry(type, value, [&](void* key, void* mapped) {
          FillRandomly(*type.parts[0], key, random);
          // A Set has no mapped value, so there is only a key to fill.
          if (mapped) FillRandomly(*type.parts[1], mapped, random);
        });
      }
      return;
    case Type::Table: {
      const SharedRecord rows(*type.parts[0]);
      FillRandomly(*type.parts[0], rows.Get(), random);
      // Random rows may repeat a key, which append refuses with a KeyError. That is no failure
      // here; the filling simply ends.
      try {
        type.append(value, rows.Get());
      } catch (const base::KeyError&) {
      }
      return;
    }
  }
}

/// Every type survives the way to bytes and back with random contents, byte for byte.
inline void ExpectRoundTrips(const std::vector<const kxio::Type*>& types) {
  std::mt19937_64 random(1);
  for (const kxio::Type* type : types) {
    for (int i = 0; i < 5; ++i) {
      const kxio::SharedRecord record(*type);
      const kxio::SharedRecord again(*type);
      FillRandomly(*type, record.Get(), random);
      kxio::Octets bytes;
      kxio::Octets bytesAgain;
      kxio::Write(*type, record.Get(), bytes);
      // The read has to consume exactly as many bytes as were written.
      EXPECT_EQ(kxio::Read(*type, again.Get(), bytes.Used()), bytes.Size()) << kxio::NameOf(*type);
      kxio::Write(*type, again.Get(), bytesAgain);
      // Compares bytes and not values, since a random float may be a NaN, which is not equal even
      // to itself.
      EXPECT_EQ(bytesAgain, bytes) << kxio::NameOf(*type);
    }
  }
}

/// Reads damaged bytes of every type: each read ends with a value or an exception. Runs a second, or as many as the
/// environment variable FUZZ_SECONDS says, and then each time with other bytes.
inline void Fuzz(const std::vector<const kxio::Type*>& types) {
  const char* wanted = std::getenv("FUZZ_SECONDS");
  // Without the variable the seed is fixed, so a failure can be repeated; otherwise the trace
  // below shows the seed with each failure.
  const uint64_t seed = wanted ? std::random_device()() : 1;
  SCOPED_TRACE(seed);
  std::mt19937_64 random(seed);
  // atoi gives 0 for text that is no number. The loop then does not run, and the checks at the end
  // fail.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(wanted ? std::atoi(wanted) : 1);
  size_t whole = 0;
  size_t refused = 0;
  while (std::chrono::steady_clock::now() < end) {
    const kxio::Type& type = *types[random() % types.size()];
    const kxio::SharedRecord record(type);
    FillRandomly(type, record.Get(), random);
    kxio::Octets good;
    kxio::Write(type, record.Get(), good);
    for (int i = 0; i < 20; ++i) {
      // An allocation of exactly this size lets the sanitizer see any step beyond it.
      std::vector<uint8_t> bytes(good.GetBytes());
      // Changes up to three bytes, about half of them to a value from TELLING and the rest to any
      // value.
      for (size_t change = random() % 4; change > 0 && !bytes.empty(); --change) {
        static constexpr uint8_t TELLING[] = {0, 1, 0x3F, 0x7F, 0x80, 0xC0, 0xDF, 0xE0, 0xFF};
        bytes[random() % bytes.size()] = random() % 2 ? TELLING[random() % std::size(TELLING)] : random();
      }
      // Cuts about one input in three to a random length. The + 1 allows the full length and
      // avoids a division by zero when nothing is left.
      bytes.resize(random() % 3 ? bytes.size() : random() % (bytes.size() + 1));
      bytes.shrink_to_fit();
      // Only these two exceptions count as a refusal; any other leaves the function and fails the
      // test.
      try {
        const kxio::SharedRecord read(type);
        kxio::Read(type, read.Get(), bytes);
        // Walks through the whole value, so that damaged contents which Read accepted are used as
        // well.
        kxio::Show(type, read.Get());
        ++whole;
      } catch (const kxio::MarshalException&) {
        ++refused;
      } catch (const base::KeyError&) {
        ++refused;
      }
    }
  }
  // Both outcomes have to occur, or the damage was too heavy or too light to test anything.
  EXPECT_GT(whole, 0u);
  EXPECT_GT(refused, 0u);
}
