/*
 * Describes a levelled technology from its id and current level. SetData looks up the policy of
 * the present level for name, icon and text, and then that of the next level for what an upgrade
 * brings. At the highest level both lower labels say so instead.
 */
#include "alliance/tech/PanelGangTechDetail.hpp"

#include "alliance/GangSceneManager.hpp"
#include "alliance/tech/GangTechFacts.hpp"
#include "base/format.hpp"
#include "config/tech.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

/// An empty one where the tables have none.
path::Policy PolicyOfTechLevel(int32_t techId, int32_t level) {
  // Two lookups: technology and level lead to a policy id, and that id to the policy. The result
  // is a copy, so callers can read its fields without a null check.
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TLobbyTechLevel>().Get(techId, level);
  const path::Policy* policy = row ? PolicyOfEffect(row->policy) : nullptr;
  return policy ? *policy : path::Policy();
}

}  // namespace

COMPONENT(PanelGangTechDetail) {
  Bind<&Self::_icon, &Self::_nameLabel, &Self::_level, &Self::_curLevelDescLabel, &Self::_nextLevelDescLabel,
       &Self::_upgradeDescLabel, &Self::OnClose>(type);
}

void PanelGangTechDetail::SetData(const lobby::protocol::gang::GangTechBean& bean) {
  const path::Policy present = PolicyOfTechLevel(bean.techId, bean.curlevel);
  _nameLabel->SetText(present.name.Get());
  _icon->SetSprite(present.icon.Stored());
  _level->SetText(fmt::format("Lv.{}", bean.curlevel));
  _curLevelDescLabel->SetText(present.describe.Get());
  // Returns before the next level is looked up or named. The colour is set here too, so a red or
  // green from an earlier call does not remain.
  if (bean.curlevel >= MaxLevel) {
    for (const auto& label : {_nextLevelDescLabel, _upgradeDescLabel})
      label->SetText(Localization::Get("LOBBY_REFIT_TECH_DETAIL_MAX_LEVEL"));
    return _upgradeDescLabel->SetColor(UIManager::ColorWhite());
  }
  // The centre has to have reached the next level: from level 2 to 3, a centre at 2 shows red and
  // one at 3 green.
  const bool isMet = bean.curlevel < GangSceneManager::GetBuildingLevel(LobbyGangBuild::TechCenter);
  _nextLevelDescLabel->SetText(PolicyOfTechLevel(bean.techId, bean.curlevel + 1).describe.Get());
  _upgradeDescLabel->SetText(Format(Localization::Get("LOBBY_GANG_TECH_DETAIL_UPGRADE_VALUE"), bean.curlevel + 1));
  _upgradeDescLabel->SetColor(isMet ? UIManager::ColorGreen() : UIManager::ColorRed());
}

void PanelGangTechDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
