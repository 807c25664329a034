// The middle of the page of buildings: the chosen centre's stocks, its buildings, and the commands for one of them.

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/bar/PanelCommands.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "city/affairs/buildings/AffarisBuildBuildItem.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "city/construction/building_texts.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/PanelCommonPopupMenu.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using build_lists::OrderType;

// Kept per role, and Common until the player has chosen.
Preference<int32_t> StoredOrder() {
  return Preference<int32_t>("AffarisBuild_OrderType{0}", static_cast<int32_t>(OrderType::Common))
      .For(GameLobbyManager::EnterBattleData.roleId);
}

// A stored number other than Type reads as Common, so an unexpected value can't reach the sorting.
OrderType ChosenOrder() {
  return OrderType(StoredOrder().Get()) == OrderType::Type ? OrderType::Type : OrderType::Common;
}

std::string KeyOfOrder(OrderType order) { return Format("BuildingSortFilter{0}", static_cast<int32_t>(order)); }

/// Selects it on the battlefield, and gives the commands that the bar would offer then, but for building around it.
std::vector<const CommandType*> SelectBuilding(const build_lists::CurrBuildInfo& building) {
  Selector& selector = *Selector::Instance();
  const PickInfo* active = selector.ActiveSelection();
  // An unchanged choice isn't selected again, since this runs at each refresh of the commands. A
  // new state does renew the pick, which carries a copy of it.
  if (!active || active->_id != building.mapObjId || active->_state != building.state) {
    PickInfo pick = listed::OwnPick(building.mapObjId, building.name, building.weapType, building.pos, building.state);
    pick._gangId = building.gangId;
    pick._campId = building.campId;
    selector.SetSingleSelection(pick);
  }
  // Has to follow the selection, because the commands offered are those for what is selected now.
  auto commands = CommandManager::Instance()->GetCurrentCommandsSorted()._commands;
  std::erase_if(commands, [](const CommandType* row) { return row->script.Stored() == "CmdConstruct"; });
  return commands;
}

// A kind has nothing on the map to select, so the old selection is dropped and the one
// construction command is offered directly. If its row is missing from the configuration, the list
// of commands is empty.
std::vector<const CommandType*> SelectKind() {
  constexpr int32_t CONSTRUCT = 55;
  Selector::Instance()->ClearSelection();
  const CommandType* row = ResourceLoader::ConfigSets()._configCommands.Get(CONSTRUCT);
  return row ? std::vector{row} : std::vector<const CommandType*>();
}

}  // namespace

void PanelInternalAffarisBuild::OnBuildingListRes(const RightData& data) {
  const CurrBuildInfo* centre = build_lists::FindCentre(data);
  // A reply without a centre passes this test and is shown; one whose centre differs from _centre
  // is dropped.
  if (!IsRunning() || (centre && centre->mapObjId != _centre)) return;  // the player has gone on to another
  _rightPanel->SetActive(true);
  // Both records are stored before the refreshes below, which read them from the members and not
  // from data.
  _rightData = data;
  _curSelectCenterBuildingId = centre ? std::optional(*centre) : std::nullopt;
  FreshMoneys();
  FreshQueues();
  FreshWaitQueue();
  OrderItems();
  // The flag is used up here, so the list jumps to its top once after a change of centre and keeps
  // its place when the same centre is refreshed.
  if (std::exchange(_needFreshBuildBuildPos, false)) _objItem->Above<ScrollArea>(true)->ResetPosition();
}

void PanelInternalAffarisBuild::FreshMoneys() {
  const auto* money = _rightData->ress.Find(Good::MONEY);
  _moneyLabel->SetText(money ? UIManager::ChangeNumToFormatText(money->num) : "--");
  // A stock that the reply lacks shows as "--", which sets it apart from a stock of 0.
  for (const auto& [label, goods] :
       {std::pair(_steelLabel, Good::STEEL), {_rubberLabel, Good::RUBBER}, {_oilLabel, Good::OIL}}) {
    const auto* stock = _rightData->ress.Find(goods);
    label->SetText(Format("{0}[76837F]/{1}", stock ? UIManager::ChangeNumToFormatText(stock->num) : "--",
                          stock ? UIManager::ChangeNumToFormatText(stock->max) : "--"));
  }
}

// The list.

void PanelInternalAffarisBuild::OrderItems() {
  // The sort menu can lead here before a first reply has come.
  if (!_rightData) return;
  const auto area = FindArea(_centre);
  _buildIds = build_lists::ListBuildings(*_rightData, ChosenOrder(),
                                         area ? _data->citys[*area].type : build_lists::CityListArea::City);
  // Standing buildings over all entries listed: 4 standing and 3 kinds on offer read 4/7.
  _buildTitle->SetText(Format(Localization::Get("IA_BuildNum"),
                              Format("{0}/{1}", _rightData->currBuildInfoMap.Size(), _buildIds.size())));
  // The old choice is matched before the rows are filled, because filling gives an empty choice
  // the first row that can be selected. The other way round, a choice that has vanished would
  // block that default.
  FreshRightSelectId();
  FillRows<AffarisBuildBuildItem>(_objItem->Parent(), _objItem, _buildIds,
                                  [this](AffarisBuildBuildItem& row, const BuildId& entry) {
                                    row.SetData(entry, *_rightData);
                                    // Runs row by row from the top, so the first selectable entry
                                    // wins and later rows find the choice already made.
                                    if (!_curSelectId && row.GetCanSelect()) _curSelectId = entry;
                                  });
  FreshOperation();
}

/// The choice takes its new record, or ends when it is no longer listed.
void PanelInternalAffarisBuild::FreshRightSelectId() {
  if (!_curSelectId) return;
  // Searches the list just rebuilt and copies the entry found, so level, state and prices in the
  // choice are those of the latest reply.
  const auto fresh = std::ranges::find_if(_buildIds, [&](const BuildId& entry) { return entry.IsSame(*_curSelectId); });
  _curSelectId = fresh == _buildIds.end() ? std::nullopt : std::optional(*fresh);
}

void PanelInternalAffarisBuild::OnRightBuildingClick(Ref<Object> row) {
  // Relies on the rows standing in the order of _buildIds; whoever changes that list must refill
  // the rows along with it.
  _curSelectId = _buildIds.at(*RowOf(row));
  FreshOperation();
}

// Leaves the page without a choice or commands but doesn't touch the battlefield's selection. The
// next OrderItems picks a default again.
void PanelInternalAffarisBuild::ClearBuildSelect() {
  _curSelectId.reset();
  FreshOperation();
}

void PanelInternalAffarisBuild::PopUpList(Ref<Object> button) {
  // Entry 0 is Type and entry 1 Common, matching the order of the names and the mark below. The
  // value is stored first because ShowOrder and OrderItems both read it back through ChosenOrder.
  const auto choose = [this](int entry) {
    StoredOrder() = static_cast<int32_t>(entry == 0 ? OrderType::Type : OrderType::Common);
    ShowOrder();
    OrderItems();
  };
  UIManager::ShowCommonPopUpMenu(button->WorldPosition(), {KeyOfOrder(OrderType::Type), KeyOfOrder(OrderType::Common)},
                                 {this, choose}, Pivot::Top)
      ->Mark(ChosenOrder() == OrderType::Type ? 0 : 1);
}

void PanelInternalAffarisBuild::ShowOrder() { _curOrderTypeLb->SetText(Localization::Get(KeyOfOrder(ChosenOrder()))); }

// The choice.

void PanelInternalAffarisBuild::FreshOperation() {
  // Toggles are set from _curSelectId for all rows, so a click needs no bookkeeping of the row
  // chosen before.
  for (const auto& row : _objItem->Parent()->AllBelow<AffarisBuildBuildItem>()) {
    row->SetToggle(_curSelectId && _buildIds.at(*RowOf(&row->GetObject())).IsSame(*_curSelectId));
  }
  std::vector<const CommandType*> commands;
  std::string name;
  if (_curSelectId && _curSelectId->_isMapObj) {
    // A copy, so the record stays valid should _curSelectId change while the selection is being
    // set.
    const CurrBuildInfo building = *_curSelectId->_mapInfo;
    name = Format("{0} Lv.{1}", NameToShow(building.name), building.level);
    commands = SelectBuilding(building);
  } else if (_curSelectId) {
    name = ActorKinds::GetArmyTypeString(_curSelectId->_buidInfo->type);
    commands = SelectKind();
  }
  _curSelectBuildingName->SetText(name);
  StandFor(*_commandItem->Parent(), IdentityOf(_curSelectId));
  FillRows(_commandItem->Parent(), _commandItem, commands, PanelCommands::FillButton);
  _commandItem->Above<ScrollArea>(true)->Restrict(true);
}

void PanelInternalAffarisBuild::OnCmd(Ref<Object> button) {
  // The button's name holds the command's id. It is read before the refresh, which may hand the
  // same button to another command; the click then counts only if the button is still active and
  // still carries that id. Otherwise it is dropped, so the player doesn't trigger a command he
  // didn't press.
  const int32_t command = std::stoi(button->name);
  FreshOperation();  // the battlefield may have selected something else meanwhile
  if (button->IsActive() && std::stoi(button->name) == command) {
    CommandManager::Instance()->InvokeCmd(command);
  }
}

}  // namespace kx
