/*
 * Offers alliance badges in a row and reports the one in the middle. ShowForFounder and Show
 * choose from the configuration which badges go into _badges, and Fill makes one cell for each in
 * the same order. That shared order lets Centered turn a cell's row number back into its badge, on
 * which Chosen and IsLocked rest.
 */
#include "alliance/widgets/BadgeRow.hpp"

#include "alliance/widgets/PanelGangFlag.hpp"
#include "base/format.hpp"
#include "config/alliance.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/lists/CenterAtOnce.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {

COMPONENT(BadgeRow) { Bind<&Self::_uiCenter, &Self::_badgeItem, &Self::OnBadgeToggle>(type); }

void BadgeRow::ShowForFounder() {
  _badges.clear();
  for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangBadgeEnum>()) {
    if (row.unlockLevel == 0 && row.locked <= 0) _badges.push_back({row.enumName.Stored()});
  }
  Fill({});
}

void BadgeRow::Show(int32_t gangLevel, const std::string& current, const List<Text>& extraBadges) {
  constexpr int32_t NEVER = 99;
  _badges.clear();
  for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangBadgeEnum>()) {
    // A badge with locked 1 appears just when extraBadges names it; one whose unlock level is
    // NEVER stays out even then.
    if (row.unlockLevel == NEVER || (row.locked == 1 && !extraBadges.Contains(row.enumName))) continue;
    // At alliance level 3 a badge for level 5 is stored with 5 and shown locked, while one for
    // level 3 is stored with 0 and is free.
    _badges.push_back({row.enumName.Stored(), gangLevel < row.unlockLevel ? row.unlockLevel : 0});
  }
  Fill(current);
}

void BadgeRow::Fill(const std::string& current) {
  FillRows(&_uiCenter->GetObject(), _badgeItem, _badges, [](const Ref<Object>& cell, const Badge& badge) {
    const auto picture = cell->Find("img"), lock = cell->Find("lock");
    picture->Get<TextureWidget>()->SetTexture(PanelGangFlag::BadgePicture(badge.name));
    SetGreyed(picture, badge.lockedUntil > 0);
    lock->SetActive(badge.lockedUntil > 0);
    lock->Below<Label>(true)->SetText(Format(Localization::Get("GANG_BADGE_LOCK"), badge.lockedUntil));
  });
  // Without badges there is no cell to centre on, not even the first.
  if (_badges.empty()) return;
  // An unknown or empty current name falls back to the first badge.
  const auto found = std::ranges::find(_badges, current, &Badge::name);
  CenterAtOnce(_uiCenter, _badges.size(), found == _badges.end() ? 0 : static_cast<size_t>(found - _badges.begin()));
}

const BadgeRow::Badge* BadgeRow::Centered() const {
  const auto index = _uiCenter->Centered() ? RowOf(_uiCenter->Centered()) : std::nullopt;
  // Null when nothing is centred or the row has no matching badge, so callers must test it.
  return index && *index < _badges.size() ? &_badges[*index] : nullptr;
}

std::string BadgeRow::Chosen() const { return Centered() ? Centered()->name : ""; }
bool BadgeRow::IsLocked() const { return Centered() && Centered()->lockedUntil > 0; }

}  // namespace kx
