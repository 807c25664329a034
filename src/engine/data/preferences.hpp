#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

namespace engine {

/// Small values that outlive the program: settings and marks. A value is on the disk when its setter returns.
/// Should that fail, an error is logged, and the value holds until the program ends or `TrySaving` has kept it.
class Preferences {
 public:
  explicit Preferences(std::filesystem::path file);

  // A value that is absent or of another kind reads as `otherwise`.
  int32_t GetInt(std::string_view key, int32_t otherwise = 0) const;
  float GetFloat(std::string_view key, float otherwise = 0) const;
  std::string GetText(std::string_view key, std::string_view otherwise = {}) const;

  void SetInt(std::string_view key, int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

  bool Has(std::string_view key) const { return _values.contains(key); }
  void Remove(std::string_view key);

  /// False while there are values that could not be written.
  bool IsSaved() const { return _isSaved; }
  /// Tells whether it worked.
  bool TrySaving();

  /// Whether the file was damaged, and the former one, too: only what could be read of them is left. A copy of the file
  /// then lies beside it as "….damaged". True once, for who tells the player.
  bool TakeLoss() { return std::exchange(_isLossUntold, false); }

 private:
  using Value = std::variant<int32_t, float, std::string>;
  using Values = std::map<std::string, Value, std::less<>>;

  template <class T>
  T Get(std::string_view key, T otherwise) const;

  static bool Read(std::string_view text, Values& values);
  void Load();
  void Set(std::string_view key, Value value);
  void Save();

  std::filesystem::path _file;
  std::filesystem::path _former;  // the file as it was before the last change
  Values _values;
  bool _isSaved = true, _isLossUntold = false;
};

}  // namespace engine
