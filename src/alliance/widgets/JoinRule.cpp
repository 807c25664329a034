/*
 * Lets the player set how others join an alliance and the honour level they need. The arrow
 * handlers pass one changed value and one unchanged value to Show, which stores both and redraws
 * both, so state and labels cannot drift apart.
 */
#include "alliance/widgets/JoinRule.hpp"

#include "config/role.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

const auto& HonourLevels() { return ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleBattlescoreLevel>(); }

}  // namespace

COMPONENT(JoinRule) {
  Bind<&Self::_value1, &Self::_value2, &Self::_icon, &Self::ValueLeft1Click, &Self::ValueRight1Click,
       &Self::ValueLeft2Click, &Self::ValueRight2Click>(type);
}

void JoinRule::Show(int32_t rule, int32_t level) {
  _selectedIndex = rule;
  curLevel = level;
  // A rule other than OPEN is shown with the second text.
  _value1->SetText(Localization::Get(rule == OPEN ? "APPLY_OP_LB1" : "APPLY_OP_LB2"));
  ShowHonourLevel(_icon, _value2, level);
}

void JoinRule::ValueLeft2Click() { Show(_selectedIndex, std::max(curLevel - 1, 0)); }

void JoinRule::ValueRight2Click() {
  // Takes the ids to run from 0 without gaps: ten rows give 9 as the highest. A gap would lead
  // ShowHonourLevel to a missing row.
  const auto highest = static_cast<int32_t>(std::ranges::distance(HonourLevels())) - 1;
  Show(_selectedIndex, std::min(curLevel + 1, highest));
}

void ShowHonourLevel(const Ref<SpriteWidget>& icon, const Ref<Label>& name, int32_t level) {
  const auto* row = HonourLevels().Get(level);
  // A missing level is logged and shown as blank, so that no earlier icon or name stays behind.
  if (!row) Log::Error("can't find data by id:{} in TLobbyRoleBattlescoreLevel", level);
  if (icon) icon->SetSprite(row ? row->icon.Stored() : "");
  name->SetText(!row ? "" : icon ? row->name.Get() : "≥" + row->name.Get());
}

}  // namespace kx
