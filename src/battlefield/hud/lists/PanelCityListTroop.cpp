/*
 * Lists the troop groups, or the troops of one opened group, and selects the troops of a group. A
 * group's id doubles as its position in _layer1Data. An answer with a group's troops can serve two
 * ends: one that matches _selectGroup becomes a selection, and one that matches _selectGroupIndex
 * fills the opened page. UpdateLayer draws from the data held and turns to the troops only when
 * they belong to the opened group. Moving a troop between groups changes no data here until the
 * server confirms it; Refresh then asks for counts and rows anew.
 */
#include "battlefield/hud/lists/PanelCityListTroop.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "config/combat.hpp"
#include "config/officer.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using namespace listed;
using namespace ls::protocol::globallist;

const char* PennantOf(bool hasMembers) { return hasMembers ? "icon_team_green" : "icon_team_gray"; }
bool IsCarried(const GroupArmy& troop) { return troop.armyState.show.type == ArmyShowInfo::BeLoading; }

void ShowGroupLine(const Ref<Object>& line, const ArmyGroup& group) {
  // Group 3 with 5 troops shows a green pennant, a 3 and a 5. An empty group is grey and has no
  // count; NoGroup has its own sprite and no id.
  const bool isNone = group.id == ArmyGroup::NoGroup;
  LabelIn(*line, "lbl_name").SetKey(isNone ? "TroopList_UnGroup" : Format("TroopList_Group{0}", group.id));
  SpriteIn(*line, "spr_area").SetSprite(isNone ? "group_no" : PennantOf(group.armynum != 0));
  LabelIn(*line, "lbl_groupId").SetText(isNone ? "" : std::to_string(group.id));
  LabelIn(*line, "lbl_show").SetText(group.armynum == 0 ? "" : std::to_string(group.armynum));
}

std::string OfficerOf(const GroupArmy& troop) {
  // An officer that the config doesn't know gives an empty string, which ShowTroop takes as none.
  const auto* officer = ResourceLoader::ConfigSets()._configOfficer.officerMap.Find(troop.officer);
  return officer ? Format("{0}{1}[-]", UIManager::GetQualityColor(officer->quality), officer->name.Get()) : "";
}

void ShowActivity(Object& line, const ArmyState& activity) {
  const ArmyShowInfo& show = activity.show;
  const bool hasLoad = show.type == ArmyShowInfo::LoadingNum;
  // Relies on the order of the values: whatever is declared from Supplying to BeLoading counts as
  // inside something, and value1 is then shown as a name. For LoadingNum the same field is shown
  // as the load.
  const bool isInside = show.type >= ArmyShowInfo::Supplying && show.type <= ArmyShowInfo::BeLoading;
  SpriteIn(line, "spr_state").SetSprite("state_" + activity.Name());
  ShowIn(line, "spr_show", hasLoad);
  LabelIn(line, "lbl_show").SetText(hasLoad ? show.value1.Get() : "");
  LabelIn(line, "lbl_show_load").SetText(isInside ? Format("【{0}】", NameToShow(show.value1)) : "");
  ShowIn(line, "spr_bulletLess", show.bulletLess);
  ShowIn(line, "spr_fuelLess", show.fuelLess);
  ShowIn(line, "spr_foodLess", show.foodLess);
}

void ShowTroop(Object& line, const GroupArmy& troop, int32_t group) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(troop.weapType);
  const std::string officer = OfficerOf(troop);
  StandFor(line, IdentityOf(troop), group);
  ShowPicture(line, troop.weapType);
  SpriteIn(line, "spr_troop").SetSprite(weapon ? weapon->artPrefix.Stored() + "_s" : "");
  LabelIn(line, "lbl_troopName").SetText(TroopTitle(troop.name, troop.num, troop.weapType));
  LabelIn(line, "lbl_num").SetText(std::to_string(troop.num));
  LabelIn(line, "lbl_officerName").SetText(officer);
  SpriteIn(line, "spr_level").SetSprite(Format("troop_level{0}", troop.level));
  ShowActivity(line, troop.armyState);
  // Reads back lbl_show_load, so it has to follow ShowActivity, which writes it.
  ShowIn(line, "notes", !officer.empty() || !LabelIn(line, "lbl_show_load").Text().empty());
  ShowIn(line, "btn_group_add", group == ArmyGroup::NoGroup);
  ShowIn(line, "btn_group_remove", group != ArmyGroup::NoGroup);
  TechAndPolicyManager::SetTechUI(troop.weapType, &LabelIn(line, "lbLevel"), &SpriteIn(line, "flagbg"));
}

void SelectTroops(const ArmyListGroupArmyListRes::Data& group) {
  if (group.armies.IsEmpty()) {
    const char* key = group.id == ArmyGroup::NoGroup ? "TroopList_Tip_NoMemberInGroup0" : "TroopList_Tip_NoMember";
    return UIManager::ShowErrorMessage(Format(Localization::Get(key), group.id));
  }
  // Those inside a base or a ship can't be.
  Selector::Picks picks;
  for (const GroupArmy& troop : group.armies) {
    if (IsCarried(troop)) continue;
    PickInfo& pick = picks.emplace_back(PickOf(troop));
    pick._num = pick._hp = troop.num;  // nothing else tells it while they are out of view
  }
  Selector::Instance()->SelectUnlessAwaited(std::move(picks));
}

/// A troop that should be on the screen but isn't there means that the server has another view in mind.
void CheckView(const PickInfo& troop) {
  TerrainCamera& camera = *TerrainCamera::Instance();
  // While the camera glides the view is still changing, so a missing actor proves nothing.
  if (troop.FindActor() || camera.Gliding()) return;
  if (!TerrainCamera::IsLogicPosInLayerVisibleRect(troop._logicPos, camera.CalculateVisibleRectInLogicLayer())) return;
  Log::Error("The actor:{} should be visible,but not.", ActorKinds::MapObjIdToString(*troop._id));
  camera.RequestCameraViewSet();
}

}  // namespace

COMPONENT(PanelCityListTroop) {
  Bind<&Self::_groupPage, &Self::_item_1, &Self::_groupGrid, &Self::_layer1, &Self::_panelScrollView, &Self::_empty,
       &Self::_chooseGroup, &Self::_groupChoices, &Self::OnLayer1ItemClick, &Self::OnLayer1Click,
       &Self::OnLayer2ItemClick, &Self::OnChooseGroup, &Self::OnChooseGroupClick, &Self::OnChooseNothing>(type);
}

void PanelCityListTroop::Wake() {
  SocketWorker::AddProtListener<ArmyListGroupListRes>(this, &Self::OnArmyListGroupListRes);
  SocketWorker::AddProtListener<ArmyListGroupArmyListRes>(this, &Self::OnArmyListGroupArmyListRes);
  SocketWorker::AddProtListener<ArmyListArmyToGroupRes>(this, &Self::OnArmyListArmyToGroupRes);
}

void PanelCityListTroop::ShowPennants(const Object& buttons) const {
  for (const auto& button : buttons.Children()) {
    // The name is the group's number: 4 looks at _layer1Data[4]. A group beyond the end of the
    // list, as before the first answer, gets the grey pennant.
    const auto group = static_cast<size_t>(ParseOr(button->name, 0));
    SpriteIn(*button, "Sprite").SetSprite(PennantOf(group < _layer1Data.Size() && _layer1Data[group].armynum != 0));
  }
}

// The server.

void PanelCityListTroop::RequestArmyListGroupList() { SocketWorker::Send<ArmyListGroupListReq>({}); }

void PanelCityListTroop::RequestArmyListGroupArmyList(int32_t group) {
  // Unmasked, as this only renews rows and the player can go on meanwhile. The rows are taken over
  // in OnArmyListGroupArmyListRes.
  Request<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = group}, {.isMasked = false});
}

void PanelCityListTroop::Refresh() {
  RequestArmyListGroupList();
  if (_isOpenGroup) RequestArmyListGroupArmyList(_selectGroupIndex);
}

/// The mask keeps the player from giving the former selection orders that are for this group.
void PanelCityListTroop::QuickSelectGroup(int32_t group) {
  CommandManager::Instance()->StopWaiting();
  // Set before sending, so that the answer is recognised. A later pick replaces it, and an answer
  // for the former group then no longer selects.
  _selectGroup = group;
  Request<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = group}).Else([this](int32_t) {
    // A failed request must not leave the group behind, or the next answer for it, asked for by
    // the page, would change the selection.
    _selectGroup.reset();
  });
}

void PanelCityListTroop::OnArmyListGroupListRes(const ArmyListGroupListRes::Data& reply) {
  _layer1Data = reply.groups;
  UpdateLayer();
  // Comes after the new data are stored, since ShowPennants reads them when the drawer is told.
  OnGroupsChange();
  // The flag is cleared first because NotifyIsShow may set it again: if the list is still too
  // short, it waits for the next answer.
  if (std::exchange(_isNeedInit, false)) NotifyIsShow(true);
}

/// Others ask for troops, too: only the groups that this page waits for count.
void PanelCityListTroop::OnArmyListGroupArmyListRes(const ArmyListGroupArmyListRes::Data& reply) {
  // An empty _selectGroup equals no id, so without a pending pick this falls through to the page.
  if (_selectGroup == reply.id) {
    _selectGroup.reset();
    return SelectTroops(reply);
  }
  if (!_isOpenGroup || reply.id != _selectGroupIndex) return;
  _layer2Data = {reply.id, reply.armies.Copy()};
  Sort(_layer2Data.armies);
  UpdateLayer();
}

void PanelCityListTroop::OnArmyListArmyToGroupRes(const ArmyListArmyToGroupRes::Data& reply) {
  // No list was changed ahead of the answer, so a refusal needs no undoing.
  if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
  Refresh();
}

// The list.

void PanelCityListTroop::NotifyIsShow(bool isShow) {
  if (!isShow) return OnChooseNothing();
  if (_isOpenGroup) return;
  // Before the first answer the size is 0, so any index is too large; opening is then put off
  // until OnArmyListGroupListRes calls this again.
  _isNeedInit = static_cast<size_t>(_selectGroupIndex) >= _layer1Data.Size();
  if (!_isNeedInit) OpenGroup(_selectGroupIndex);
}

void PanelCityListTroop::OpenGroup(int32_t group) {
  _isOpenGroup = true;
  _selectGroupIndex = group;
  RequestArmyListGroupArmyList(group);
}

void PanelCityListTroop::ResizePanel(int32_t downHeight) {
  LeaveRoomBelow(GetObject(), downHeight);
  UpdateLayer();
}

void PanelCityListTroop::UpdateLayer() {
  const auto open = static_cast<size_t>(_selectGroupIndex);
  // All three must hold. With group 3 opened while _layer2Data is still that of group 1, the page
  // of groups stays.
  const bool showsTroops = _isOpenGroup && _layer2Data.id == _selectGroupIndex && open < _layer1Data.Size();
  // Read before SetActive below changes it; it tells Init whether the troops were on the screen
  // already.
  const bool wasShowingTroops = _layer1->IsActiveSelf();
  _groupPage->SetActive(!showsTroops);
  _layer1->SetActive(showsTroops);
  _panelScrollView->GetObject().SetActive(showsTroops);
  _empty->SetActive(showsTroops && _layer2Data.armies.IsEmpty());
  if (!showsTroops) return FillRows(_groupGrid, _item_1, _layer1Data, ShowGroupLine);

  ShowGroupLine(_layer1, _layer1Data[open]);
  World::Current().Service<Screen>().Settle();
  const auto fill = [this](Ref<Object> line, int index) {
    ShowTroop(*line, _layer2Data.armies[index], _layer2Data.id);
  };
  _panelScrollView->Init(nullptr, static_cast<int>(_layer2Data.armies.Size()), fill, !wasShowingTroops);
}

// Taps. The header stands in no row.

void PanelCityListTroop::OnLayer1ItemClick(Ref<Object> line) {
  // Row and group id are the same number; the header stands for the opened group.
  QuickSelectGroup(static_cast<int32_t>(RowOf(line).value_or(_selectGroupIndex)));
}

void PanelCityListTroop::OnLayer1Click(Ref<Object> button) {
  if (const auto row = RowOf(button)) return OpenGroup(static_cast<int32_t>(*row));
  // Cleared before Refresh, which would otherwise ask for the group's troops, too. UpdateLayer
  // goes back to the groups at once with the data at hand.
  _isOpenGroup = false;
  UpdateLayer();
  Refresh();
}

void PanelCityListTroop::OnLayer2ItemClick(Ref<Object> line) {
  const GroupArmy& troop = _layer2Data.armies[RowOf(line).value()];
  const PickInfo pick = PickOf(troop);
  // What is carried can't be selected, so the former selection is dropped and the camera only
  // turns to its position.
  if (IsCarried(troop)) {
    Selector::Instance()->ClearSelection();
    return TerrainCamera::Instance()->LookAtLogicPos(pick._logicPos);
  }
  // Checked before SelectAndLook, so that it judges the view in which the player tapped.
  CheckView(pick);
  SelectAndLook(pick);
}

void PanelCityListTroop::OnChooseGroup(Ref<Object> button) {
  // Kept as a troop and not as a row, since an answer may replace or reorder the rows while the
  // player is choosing.
  _chosenTroop = _layer2Data.armies[RowOf(button).value()];
  // A troop in a group can only be taken out of it here, so no choice is offered.
  if (_layer2Data.id != ArmyGroup::NoGroup) return RequestArmyToGroup(_chosenTroop, ArmyGroup::NoGroup);
  _chooseGroup->SetActive(true);
  ShowPennants(*_groupChoices);
}

void PanelCityListTroop::OnChooseGroupClick(Ref<Object> button) {
  _chooseGroup->SetActive(false);
  RequestArmyToGroup(_chosenTroop, ParseOr(button->name, 0));
}

void PanelCityListTroop::RequestArmyToGroup(const GroupArmy& troop, int32_t group) {
  SocketWorker::Send<ArmyListArmyToGroupReq>({.id = troop.id, .group = group});
  // Relies on NoGroup being lower than the id of a real group.
  if (group > ArmyGroup::NoGroup) return Monitor::AddToGroup(troop.weapType, group);
  Monitor::DeleteFromGroup(troop.weapType, _layer2Data.id);
}

}  // namespace kx
