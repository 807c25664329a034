/*
 * Fills the entry of one buff and counts its seconds down until it hands itself to the release
 * action. InitData can run again on a live entry, which renews data, callbacks and countdown
 * together.
 */
#include "battlefield/hud/buffs/PanelGlobalBuffsItem.hpp"

#include "app/Utility.hpp"
#include "config/combat.hpp"

namespace kx {

COMPONENT(PanelGlobalBuffsItem) {
  Bind<&Self::_spIcon, &Self::_objGangFlag, &Self::_spSelectedBG, &Self::_lbTime, &Self::_lbLevel, &Self::OnItemClick>(
      type);
}

void PanelGlobalBuffsItem::InitData(const PNBuff& buff, const path::Buff& row, Action releaseAction,
                                    Action showInfoAction) {
  constexpr int32_t ENDLESS = -1;
  // A countdown from an earlier call would run on beside the new one and release a renewed buff
  // too early.
  StopIt();
  _buffId = buff.buffId;
  _releaseAction = std::move(releaseAction);
  _showInfoAction = std::move(showInfoAction);
  ToogleShowSelectedBG(false);

  const bool isOfGang = row.flag == 1;
  _spIcon->SetSprite(row.icon.Stored() + "_s");
  _spIcon->SetColor({1, 1, 1, 1});
  _lbLevel->GetObject().SetActive(buff.layer > 1);
  _lbLevel->SetText(std::to_string(buff.layer));
  _objGangFlag->SetActive(isOfGang);
  _lbTime->SetText(isOfGang ? "∞" : "");

  const auto leftTime = static_cast<int32_t>(buff.lifetime);
  // A buff with flag 1 shows ∞ whatever its lifetime; one with -1 leaves the label empty. Neither
  // gets a countdown.
  if (isOfGang || leftTime == ENDLESS) return;
  if (leftTime < 1) return _releaseAction(*this);
  Run(ValidateTime(leftTime));
}

/// The icon blinks through the last minute.
Task PanelGlobalBuffsItem::ValidateTime(int32_t seconds) {
  constexpr Color WHITE{1, 1, 1, 1}, GREY{0.5f, 0.5f, 0.5f, 1};
  while (seconds > 0) {
    co_await Seconds(1);
    _lbTime->SetText(Utility::SecondsToTimeLeftString(--seconds, true));
    // At 59 the icon is still white, at 58 it turns grey, and so on by odd and even.
    if (seconds < 60) _spIcon->SetColor(seconds % 2 == 1 ? WHITE : GREY);
  }
  _releaseAction(*this);
}

}  // namespace kx
