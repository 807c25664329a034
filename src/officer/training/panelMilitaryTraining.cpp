/*
 * Lists the drills and passes the player's clicks on to the server. A reply to `InitRequest`
 * reaches `InitData`, which fills the table; a click then leads to choosing officers, starting or
 * collecting, according to the drill's state. Officers and a start are written into the item once
 * the server has agreed, while a reward or a failure loads the whole list again. Callbacks carry a
 * drill's id and find the item through `ItemOf`, since the table may have been filled anew in
 * between.
 */
#include "officer/training/panelMilitaryTraining.hpp"

#include "app/GameUtils.hpp"
#include "config/client.hpp"
#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/training/panelMTOfficerChoose.hpp"
#include "officer/training/panelMilitaryTrainingGetReward.hpp"
#include "officer/training/panelMilitaryTrainingItem.hpp"
#include "officer/training/paneltrainconfirmdialog.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

using namespace lobby::protocol::drill;

COMPONENT(panelMilitaryTraining) {
  Bind<&Self::m_UITable, &Self::m_ItemObj, &Self::_empty, &Self::OnClickBtn, &Self::OnClickOfficer, &Self::OnClose>(
      type);
}

void panelMilitaryTraining::Open() {
  if (GameLobbyManager::RoleData.level < GetValueLimit())
    return UIManager::ShowErrorMessage(Format(Localization::Get("MILITARYTRAINING_LOCKED"), GetValueLimit()));
  OpenPopup<panelMilitaryTraining>();
}

int32_t panelMilitaryTraining::GetValueLimit() {
  const auto& limits = ResourceLoader::ConfigSets().GetConfig<path::TFunctionOpenLimit>();
  return limits.LevelFor(limits.TRAINING);
}

void panelMilitaryTraining::Start() {
  // The listener has to be there before the first request, because `InitRequest` attaches no
  // handler of its own. Later calls of `InitRequest` are answered through it as well.
  SocketWorker::AddProtListener<LobbyDrillInfoRes>(this, &Self::InitData);
  InitRequest();
}

void panelMilitaryTraining::InitRequest() {
  Request<LobbyDrillInfoReq, LobbyDrillInfoRes>(this, {}, {.isRepeated = true});
}

// Leaves out drills without a row, and repeated ones.
void panelMilitaryTraining::InitData(const LobbyDrillInfoRes::Data& reply) {
  std::vector<DrillInfo> drills;
  for (const DrillInfo& drill : reply.drills) {
    // An item dereferences its row, so a drill without one must not get that far. `ItemOf` returns
    // the first item with an id, so each id may be listed only once.
    if (Item::RowOfDrill(drill.modelId) && std::ranges::count(drills, drill.modelId, &DrillInfo::modelId) == 0)
      drills.push_back(drill);
  }
  FillRows<Item>(m_UITable, m_ItemObj, drills, [](Item& item, const DrillInfo& drill) { item.InitData(drill); });
  _empty->SetActive(drills.empty());
}

Ref<panelMilitaryTrainingItem> panelMilitaryTraining::ItemOf(int32_t nBattleId) const {
  for (const auto& item : m_UITable->AllBelow<Item>()) {
    if (item->Drill().modelId == nBattleId) return item;
  }
  return {};
}

void panelMilitaryTraining::OnClickBtn(Ref<Object> button) {
  const auto item = button->Above<Item>();
  const DrillInfo& drill = item->Drill();
  if (drill.state == DrillInfo::Done) return RewardRequest(drill.modelId);
  if (drill.state != DrillInfo::UnStarted) return;
  // A full drill starts at once; otherwise the player has to confirm. With room for 5, 5 officers
  // go straight to `StartRequest` and 4 open the dialog, which calls the same method later.
  if (std::ssize(drill.drillOfficers) >= item->Row().maxofficernum) return StartRequest(drill.modelId);
  OpenPopup<paneltrainconfirmdialog>()->InitData(drill.modelId, {this, &Self::StartRequest});
}

void panelMilitaryTraining::OnClickOfficer(Ref<Object> slot) {
  const auto item = slot->Above<Item>();
  // The officers can be changed only before the start.
  if (item->Drill().state == DrillInfo::UnStarted) SelectOfficer(*item);
}

void panelMilitaryTraining::SelectOfficer(const Item& item) {
  std::vector<int32_t> ids;
  for (const DrillOfficer& officer : item.Drill().drillOfficers) ids.push_back(officer.id);
  // Keeps the id and not the item, which may be gone by the time the player commits.
  const auto onChosen = [this, id = item.Drill().modelId](const std::vector<LobbyOfficerDetail>& officers) {
    SetItemOfficerData(id, officers);
  };
  OpenPopup<panelMTOfficerChoose>()->InitData(item.Row().maxofficernum, ids, {this, onChosen});
}

void panelMilitaryTraining::SetItemOfficerData(int32_t nBattleId, const std::vector<LobbyOfficerDetail>& selected) {
  const auto item = ItemOf(nBattleId);
  if (!item) return;
  List<DrillOfficer> officers;
  List<int32_t> ids;
  for (const LobbyOfficerDetail& officer : selected) {
    officers.Add({officer.officerId, officer.prototypeId, officer.power});
    ids.Add(officer.officerId);
  }
  // Compares the ids alone and ignores their order: 7, 9 against 9, 7 sends nothing. An added,
  // removed or exchanged officer does.
  if (std::ranges::is_permutation(officers, item->Drill().drillOfficers, {}, &DrillOfficer::id, &DrillOfficer::id))
    return;
  Request<LobbyDrillSetOfficerReq, LobbyDrillSetOfficerRes>(this, {.drillId = nBattleId, .officers = ids})
      .Then([this, nBattleId, officers](const LobbyDrillSetOfficerRes::Data&) {
        // The item takes the list that was sent, with the models and powers it needs for its slots
        // and its strength.
        if (const auto item = ItemOf(nBattleId)) item->SetAllOfficerData(officers);
      })
      .Else(&Self::OnFailure);
}

void panelMilitaryTraining::StartRequest(int32_t nBattleId) {
  Request<LobbyDrillStartReq, LobbyDrillStartRes>(this, {.drillId = nBattleId})
      .Then([this, nBattleId](const LobbyDrillStartRes::Data&) {
        // The item starts its countdown itself, without loading the list again.
        if (const auto item = ItemOf(nBattleId)) item->StartTraining();
        GameLobbyManager::RequestDoingBattleCopy();
      })
      .Else(&Self::OnFailure);
}

void panelMilitaryTraining::RewardRequest(int32_t nBattleId) {
  Request<LobbyDrillRewardReq, LobbyDrillRewardRes>(this, {.drillId = nBattleId})
      .Then([this](const LobbyDrillRewardRes::Data& reward) {
        // The popup reads the officers and the strength from the item, so it has to be filled
        // before `InitRequest` asks for the new list.
        if (const auto item = ItemOf(reward.drillId)) {
          OpenPopup<panelMilitaryTrainingGetReward>()->InitData(*item, reward);
          GameLobbyManager::RequestDoingBattleCopy();
        }
        if (reward.goods) GameLobbyOfficerManager::RequestEquipList();  // an officer may be waiting for it
        GameUtils::SynPlayerGem(true);
        InitRequest();
      })
      .Else(&Self::OnFailure);
}

/// A drill may have begun all the same, or have been paid.
void panelMilitaryTraining::OnFailure(int32_t) { InitRequest(); }

void panelMilitaryTraining::OnClose() { ClosePopup(this); }

}  // namespace kx
