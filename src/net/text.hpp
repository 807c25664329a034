#pragma once

#include <functional>
#include <iosfwd>
#include <string>
#include <string_view>

#include "base/ordered.hpp"

namespace kxio {

/// Turns the texts of records into what people read. The translation service puts its function in here.
class Localization {
 public:
  using DTryParse = std::function<std::string(const std::string& key)>;

  static Localization& instance();

  /// Replaces the function; an empty one lets texts pass unchanged.
  void Init(DTryParse OnTryparse) { _onTryparse = std::move(OnTryparse); }
  std::string TryParse(const std::string& key) const { return _onTryparse ? _onTryparse(key) : key; }

 private:
  DTryParse _onTryparse;
};

/// A text of a record. It keeps what came over the wire, which may be a translation key, and is read through the
/// text hook. Codec, comparison, hash and log see the stored text.
///
/// The stored text is UTF-8, in which a surrogate without its partner takes three bytes like any other character.
class Text {
 public:
  Text() = default;
  Text(const char* text) : _stored(text) {}
  Text(std::string_view text) : _stored(text) {}
  Text(std::string text) noexcept : _stored(std::move(text)) {}

  /// What people read.
  std::string Get() const { return Localization::instance().TryParse(_stored); }
  operator std::string() const { return Get(); }
  /// What a player wrote, such as a name, a notice or a mail, to be shown: never translated, and without colours.
  std::string Verbatim() const;

  const std::string& Stored() const { return _stored; }
  void Assign(std::string_view stored) { _stored.assign(stored); }
  bool IsEmpty() const { return _stored.empty(); }

  /// The number of UTF-16 units of the stored text, and the hash over them.
  size_t Length() const;
  int32_t GetHashCode() const;

  friend bool operator==(const Text& a, const Text& b) { return a._stored == b._stored; }
  friend std::ostream& operator<<(std::ostream& out, const Text& text);

 private:
  std::string _stored;
};

}  // namespace kxio

template <>
struct base::KeyOf<kxio::Text> {
  using View = const kxio::Text&;

  static uint32_t Hash(View key) { return KeyOf<std::string>::Hash(key.Stored()); }
  static bool Equal(View a, View b) { return a == b; }
};
