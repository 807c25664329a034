/*
 * Asks the server for the role's officers, lets the player mark some of them and sends the marked
 * ids back. The reply fills the full list and the set of marked ids; tabs only filter what is
 * shown, so marks outlast a change of tab. Whatever changes the set ends in RefreshSelectLabel,
 * which rewrites the counter and redraws the rows, and these read their marks from the set.
 */
#include "battlefield/hud/update/PanelBattleUpdateOfficerChoose.hpp"

#include <tuple>

#include "base/format.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "config/officer.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

COMPONENT(PanelBattleUpdateOfficerChoose) {
  Bind<&Self::_tabs, &Self::_scrollView, &Self::_lbSelected, &Self::_limit, &Self::_empty, &Self::OnItemClick,
       &Self::OnAutoSelectedAllClick, &Self::OnClear, &Self::OnCommit, &Self::OnClose>(type);
}

void PanelBattleUpdateOfficerChoose::Start() {
  _curShowList.Bind(_scrollView, [this](const Ref<Object>& item, const OfficerData& officer) {
    const bool isSelected = _selected.contains(officer._data.officerId);
    StandFor(*item, officer._data.officerId, isSelected);  // a double click sets it once
    item->Get<PanelBattleUpdateOfficerChoose_Item>()->SetData(officer, isSelected);
  });
  _tabs->onSelect.Add(this, &Self::OnTabChanged);
  // Whoever committed a list that hasn't come would dismiss all officers.
  Request<ls::protocol::role::AdjustBattleReq, AdjustBattleRep>(this, {.sceneId = GameLobbyManager::EnterBattleData.id})
      .Then(&Self::OnAdjustBattleRep)
      .Else([this](int32_t) { OnClose(); });
}

void PanelBattleUpdateOfficerChoose::OnAdjustBattleRep(const AdjustBattleRep::Data& reply) {
  _maxOfficers = reply.maxEnterCnt;
  _limit->SetText(Format(Localization::Get("BATTLE_UPDATE_LIMIT"), _maxOfficers));
  _officersAll.clear();
  _selected.clear();
  for (const auto& officer : reply.result) {
    const auto* row = ResourceLoader::ConfigSets()._configOfficer.officerMap.Find(officer.prototypeId);
    // An officer without a row in the table is dropped here, so later code may use _proto
    // unchecked. His id stays out of _selected too, even if the server names him as chosen.
    if (!row) continue;
    _officersAll.push_back({officer, row});
    if (reply.adjust.Contains(officer.officerId)) _selected.insert(officer.officerId);
  }
  // std::greater puts the highest first: officers already chosen, then by historical, quality,
  // rank and power. Full ties keep the server's order. Later clicks don't sort again, so rows stay
  // where they are while the player marks them.
  std::ranges::stable_sort(_officersAll, std::greater(), [this](const OfficerData& officer) {
    return std::tuple(_selected.contains(officer._data.officerId), officer._proto->historical, officer._proto->quality,
                      officer._data.rank, officer._data.power);
  });
  _empty->SetActive(_officersAll.empty());
  // This must follow the sort, since OnTabChanged copies the officers in the order in which it
  // finds them.
  OnTabChanged(_tabs->Selected());
  RefreshSelectLabel();
}

void PanelBattleUpdateOfficerChoose::OnTabChanged(int tab) {
  // Indexed by tab - 1, so tab 2 picks SERVICE_AIR. For tab 0 the test below stops at `tab < 1`
  // and never reads index -1.
  constexpr int32_t SERVICES[] = {ActorKinds::SERVICE_ARMY, ActorKinds::SERVICE_AIR, ActorKinds::SERVICE_NAVY};
  List<OfficerData> shown;
  for (const OfficerData& officer : _officersAll) {
    if (tab < 1 || officer._proto->serviceType == SERVICES[tab - 1]) shown.Add(officer);  // the first tab has all
  }
  _curShowList.Show(shown);
}

void PanelBattleUpdateOfficerChoose::RefreshSelectLabel() {
  // The second number counts all officers and is not the limit: 3 marked out of 20 gives "3/20",
  // even if only 10 may enter.
  _lbSelected->SetText(Format("{0}/{1}", _selected.size(), _officersAll.size()));
  _curShowList.Refresh();
}

void PanelBattleUpdateOfficerChoose::OnItemClick(Ref<Object> item) {
  const int32_t id = _curShowList.Of(item)._data.officerId;
  // erase returns how many ids it removed: 0 means that the officer wasn't marked, so he is added
  // now.
  if (!_selected.erase(id)) _selected.insert(id);
  RefreshSelectLabel();
}

void PanelBattleUpdateOfficerChoose::OnAutoSelectedAllClick() {
  for (const OfficerData& officer : _officersAll) {
    // Takes officers of all services, whatever tab is open, in sorted order. Marks made before
    // stay and count: with a limit of 5 and 2 marked, the first 3 unmarked officers are added.
    if (std::ssize(_selected) < _maxOfficers) _selected.insert(officer._data.officerId);
  }
  RefreshSelectLabel();
}

void PanelBattleUpdateOfficerChoose::OnClear() {
  _selected.clear();
  RefreshSelectLabel();
}

void PanelBattleUpdateOfficerChoose::OnCommit() {
  using ls::protocol::role::SaveAdjustBattleRep;
  using ls::protocol::role::SaveAdjustBattleReq;
  List<int32_t> ids;
  // Walking the list instead of the set sends the ids in the order of the list, not sorted by
  // number.
  for (const OfficerData& officer : _officersAll) {
    if (_selected.contains(officer._data.officerId)) ids.Add(officer._data.officerId);
  }
  Request<SaveAdjustBattleReq, SaveAdjustBattleRep>(this, {.sceneId = GameLobbyManager::EnterBattleData.id, .ids = ids})
      .Then([this](const SaveAdjustBattleRep::Data&) {
        onAdjustOfficerSaved(static_cast<int32_t>(_selected.size()));
        OnClose();
      });
}

void PanelBattleUpdateOfficerChoose::OnClose() { ClosePopup(this); }

COMPONENT(PanelBattleUpdateOfficerChoose_Item) {
  Bind<&Self::_icon, &Self::_nameLabel, &Self::_powerLabel, &Self::_bgSprite, &Self::_serviceTypeSprite,
       &Self::_rankSprite, &Self::_historySprite, &Self::_usedSprite, &Self::_highlightSprite>(type);
}

// Sets all widgets on each call, also those to be hidden or emptied, so nothing of another officer
// remains when a row is filled again.
void PanelBattleUpdateOfficerChoose_Item::SetData(const PanelBattleUpdateOfficerChoose::OfficerData& officer,
                                                  bool isSelected) {
  const path::Officer& row = *officer._proto;
  const int32_t enhanced = officer._data.enhance_level;
  const auto* rank = ResourceLoader::ConfigSets()._configOfficerRankPro.Get(row.serviceType, officer._data.rank);
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, row.icon.Stored() + "_b"));
  // An enhancement of 3 appends " +3" to the name; below 1 nothing is appended.
  _nameLabel->SetText(UIManager::GetQualityColor(row.quality) + row.name.Get() +
                      (enhanced >= 1 ? Format(" +{0}", enhanced) : ""));
  _powerLabel->SetText(std::to_string(officer._data.power));
  _bgSprite->SetSprite(Format("quality_{0}", row.quality));
  _historySprite->SetActive(row.historical > 0);
  _serviceTypeSprite->SetSprite(row.serviceType == ActorKinds::SERVICE_ARMY   ? "army_type"
                                : row.serviceType == ActorKinds::SERVICE_NAVY ? "navy_type"
                                : row.serviceType == ActorKinds::SERVICE_AIR  ? "air_type"
                                                                              : "");
  // The rank's icon depends on the service as well as the rank. A pair that the table lacks gives
  // null and so an empty sprite name.
  _rankSprite->SetSprite(rank ? rank->icon.Stored() : "");
  _usedSprite->SetActive(isSelected);
  _highlightSprite->SetActive(isSelected);
}

}  // namespace kx
