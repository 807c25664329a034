#pragma once

#include <optional>
#include <string>

#include "engine/data/storage.hpp"
#include "net/octets_stream.hpp"
#include "resources/Localization.hpp"

namespace kx {

/// Texts that a file keeps for the next start: an int32 count, so many keys with their texts, an int32 language, and
/// the version that the server knows them by, which is a text or a number.
template <class Version>
struct TextCache {
  KeyedTexts texts;
  Language language = Language::none;
  Version version = {};

  /// None without such a file. A damaged one is removed.
  static std::optional<TextCache> Load(const std::string& file) {
    if (!GetFiles().Has(file)) return {};
    TextCache cache;
    const bool isWhole = Guard(file, [&] {
      const std::string bytes = GetFiles().Read(file);
      Reader in(AsBytes(bytes));
      const auto text = [&] { return ParseUtf16(in.Bytes("Unmarshal_string")); };
      for (int32_t left = in.Int(); left > 0; --left) {
        std::string key = text();
        cache.texts.emplace_back(std::move(key), text());
      }
      cache.language = static_cast<Language>(in.Int());
      if constexpr (std::is_same_v<Version, std::string>) {
        cache.version = text();
      } else {
        cache.version = in.Long();
      }
    });
    if (isWhole) return cache;
    Log::Warning("Error loading cache translation {}, download from server...", file);
    Guard(file, [&] { GetFiles().Remove(file); });
    return {};
  }

  /// A failure is only logged: the next start has to download the texts again.
  static void Save(const std::string& file, const KeyedTexts& texts, Language language, const Version& version) {
    Guard(file, [&] {
      OctetsStream out;
      out.Marshal(static_cast<int32_t>(texts.size()));
      for (const auto& [key, text] : texts) out.Marshal(key).Marshal(text);
      out.Marshal(static_cast<int32_t>(language)).Marshal(version);
      GetFiles().Write(file, AsText(out.Used()));
    });
  }
};

}  // namespace kx
