/*
 * Draws an alliance's flag from its data and opens the fitting alliance window when it is tapped.
 * UpdateView switches between the badge with cloth and stars and the empty look, and sets the
 * parts for both cases, so the same flag can be updated again with other data.
 */
#include "alliance/widgets/PanelGangFlag.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelGangFlag) {
  Bind<&Self::_bgBadage, &Self::_gangIcon, &Self::_starts, &Self::_effect, &Self::_empty, &Self::_touch,
       &Self::ShowGangPanel>(type);
}

std::string PanelGangFlag::GetFlagNameById(int32_t id, bool& isShowEffect) {
  // A cloth has two levels, of which the first shines.
  constexpr std::pair<int32_t, const char*> CLOTHS[] = {
      {1001, "bg_gang_purple"}, {10011, "bg_gang_org"}, {10021, "bg_gang_gold"}};
  for (const auto& [shining, cloth] : CLOTHS) {
    // Written in each pass, so it ends up false when no cloth matches. 10011 gives the orange
    // cloth with shine, 10012 the same cloth without, and 5 the red one without.
    isShowEffect = id == shining;
    if (id == shining || id == shining + 1) return cloth;
  }
  return "bg_gang_red";
}

TexturePtr PanelGangFlag::BadgePicture(const std::string& badge) {
  return ResourceLoader::LoadTexture("icon_badge", badge);
}

void PanelGangFlag::UpdateView(const protocol::common::GangFlagBean& bean, bool isNeedClick) {
  const bool hasBadge = bean.HasBadge();
  bool shines = false;
  // GetFlagNameById also sets shines, so this line must come before the effect is switched.
  // Without a badge shines stays false.
  _bgBadage->SetSprite(hasBadge ? GetFlagNameById(bean.flagLevel, shines) : "bg_gang_badage");
  _effect->SetActive(shines);
  _touch->SetActive(isNeedClick);
  _empty->SetActive(!hasBadge);
  _starts->SetActive(hasBadge);
  _gangIcon->GetObject().SetActive(hasBadge);
  // The picture and score are read just for a flag with a badge; their objects are already hidden
  // otherwise.
  if (!hasBadge) return;
  _gangIcon->SetTexture(BadgePicture(bean.gangIcon.Stored()));
  PanelLobbyManageGang::UpdateScoreLevelView(_starts, bean.scoreLevel, "start_");
}

void PanelGangFlag::ShowGangPanel() {
  // Membership is tested first: without an alliance there is nothing to manage, in the lobby or
  // elsewhere.
  if (GameLobbyManager::EnterBattleData.gangId <= 0) return PanelJoinGangMessageBox::Open();
  if (GameLobbyManager::Instance()) return PanelLobbyManageGang::Open();
  PanelManageGang::Open();
}

}  // namespace kx
