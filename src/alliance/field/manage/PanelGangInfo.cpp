/*
 * Draws the alliance's record as a page of facts: flag, name, level, camp, notice and a short
 * table. FieldGangPage holds the record and does the work behind the buttons, so the handlers here
 * only pass the click on. Showing the page goes through ShowOrRequest, and the drawing itself
 * happens in UpdateView.
 */
#include "alliance/UIGangFlag.hpp"
#include "alliance/field/manage/FieldGangPage.hpp"
#include "alliance/widgets/GangFacts.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

/// The page with the facts of the player's alliance in a battle, and the way out of it.
class PanelGangInfo : public FieldGangPage {
  COMPONENT_CLASS(PanelGangInfo);

  void Shown() override { ShowOrRequest(); }
  void UpdateView() override;
  void ShowFacts(const FieldGangRecord& gang);
  void OnShowDetail() { ExplainRanks(); }
  void OnLeaveGangClick() { ConfirmLeaving(); }
  void OnChangeAfficheClick() { EditNotice(); }

  Ref<Object> _infoView;
  Ref<GangFacts> _facts;
  Ref<UIGangFlag> _badge;
  Ref<Slider> _level;
};

COMPONENT(PanelGangInfo) {
  Bind<&Self::_infoView, &Self::_facts, &Self::_badge, &Self::_level, &Self::OnShowDetail, &Self::OnLeaveGangClick,
       &Self::OnChangeAfficheClick>(type);
}

// `_data` is dereferenced without a check, so a record must have arrived before this is called.
void PanelGangInfo::UpdateView() {
  const FieldGangRecord& gang = *_data;
  _infoView->SetActive(true);
  _badge->UpdateView({.gangIcon = gang.gangIcon, .scoreLevel = gang.gangScoreLevevl}, false);
  // The casts keep the division from being cut to whole numbers: 30 of 120 gives 0.25. A maximum
  // of 0 shows a full bar instead of dividing by it.
  _level->SetValue(gang.levelMax > 0 ? static_cast<float>(gang.levelExp) / static_cast<float>(gang.levelMax) : 1);
  WriteIn(_infoView, "lbGangName", gang.gangName.Verbatim());
  WriteIn(_infoView, "lbGangId", std::to_string(gang.seqId));
  WriteIn(_infoView, "lbTime", FormatDate(UtilityTools::UtcToServerTime(gang.buildTime), "yy-MM-dd"));
  WriteIn(_infoView, "level", std::to_string(gang.gangLevel));
  WriteIn(_infoView, "lbExp", fmt::format("{}/{}", gang.levelExp, gang.levelMax));
  // The label is switched off when there is no camp, and on again when a later record has one.
  WriteIn(_infoView, "lbCamp", gang.campName.Get())->GetObject().SetActive(!gang.campName.IsEmpty());
  WriteIn(_infoView, "lbAffiche",
          gang.announcement.IsEmpty() ? Localization::Get("FIELD_GANG_NO_NOTICE") : gang.announcement.Verbatim());
  ShowFacts(gang);
}

// A negative ranking means unranked, while 0 is still printed as a number. The last row shows
// `techPoints` in either kind of battle; only its heading depends on IsInGangBattle.
void PanelGangInfo::ShowFacts(const FieldGangRecord& gang) {
  _facts->Show(
      {{"GANG_BATTLE_LEADER", gang.gangLeaderName.Verbatim()},
       {"GANG_BATTLE_RANK", gang.ranking < 0 ? Localization::Get("GANG_NOT_IN_RANK") : std::to_string(gang.ranking)},
       {"GANG_BATTLE_MEMBER", fmt::format("{}/{}", gang.gangMembers, gang.gangMembersTop)},
       {"GANG_SCORE", std::to_string(gang.gangScore)},
       {GameLobbyManager::IsInGangBattle() ? "GANG_GANG_VECTORY_POINT" : "GANG_VECTORY_POINT",
        std::to_string(gang.techPoints)}});
}

}  // namespace kx
