#pragma once

#include "app/Utility.hpp"
#include "base/format.hpp"
#include "engine/ui.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/Countdown.hpp"

/// What the windows of a battle's research say alike.
namespace kx {

/// Writes the text of a key with its values.
template <class... Values>
void WriteText(const Ref<Label>& label, std::string_view key, const Values&... values) {
  label->SetText(Format(Localization::Get(key), values...));
}

/// For a `Countdown` whose time stands in the text of a key.
inline Countdown::Text TimeLeftIn(const char* key) {
  return [key](int64_t milliseconds) {
    return Format(Localization::Get(key), Utility::SecondsToTimeLeftString(static_cast<double>(milliseconds / 1000)));
  };
}

inline void AskToStopStudy(Callback<> onYes) {
  UIManager::Confirm(Localization::Get("MESSAGEBOX_CANCELPROCESS"), std::move(onYes));
}

}  // namespace kx
