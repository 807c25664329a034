/*
 * Cuts the lobby's text into condition, sprite name and value for a battle card, using a general
 * locked text when no reason is given.
 */
#include "lobby/battle/LockReason.hpp"

#include "base/text.hpp"
#include "resources/Localization.hpp"

namespace kx {

LockReason LockReason::Of(const lobby::protocol::battle::LobbyBattles& offer) {
  std::string text =
      offer.whyCantEnter.IsEmpty() ? Localization::Get("BATTLE_LIST_LOCKED") : offer.whyCantEnter.First().Get();
  LockReason reason;
  const size_t open = text.find('['), close = text.rfind(']');
  if (open != text.npos && close != text.npos && open < close) {
    reason.sprite = text.substr(open + 1, close - open - 1);
    // "Need [star] 5" gives sprite "star"; the blank put in here guarantees that rfind finds one,
    // then "5" becomes the value and "Need" the condition.
    text.replace(open, close - open + 1, " ");
    const size_t blank = text.rfind(' ');
    reason.value = Trim(std::string_view(text).substr(blank));
    text.resize(blank);
  } else if (open != close) {
    // Text without brackets has npos in both and isn't logged.
    Log::Error("Data error {}", text);
  }
  reason.condition = Trim(text);
  return reason;
}

}  // namespace kx
