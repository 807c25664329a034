#include "analytics/Monitor.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/command/Selector.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "protocol/ls/supply.hpp"
#include "resources/Localization.hpp"
#include "troops/supply/PanelSupply.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// Opens a centre's supply window. When the player asks for an air drop there, it runs again until he has confirmed a
/// centre to drop on, or cancels.
class CmdSupply : public Command {
  struct Centre {
    MapObjId id;
    std::string name;
    int32_t level;
  };
  struct AirDrop {
    MapObjId source;
    bool hasAllies;
  };

  bool CanRun() override;
  bool NeedsView() const override { return true; }
  void Run() override;
  void Stop() override;
  static std::optional<Centre> CentreOf(const PickInfo* pick);
  void StartAirDrop(bool hasAllies);
  void OnSelecting(const Picks& pis, Selector::EventBroadcast&);
  void Drop(const MapObjId& target);

  std::optional<AirDrop> _airDrop;  ///< while it waits for its target
};
COMMAND(CmdSupply);

bool CmdSupply::CanRun() {
  return IsFreeOf({MapObjState::RUIN, MapObjState::Buiding, MapObjState::RebuildingToCity,
                   MapObjState::RebuildingToDistrict, MapObjState::Destroying});
}

/// One that is out of view was picked on the buildings' page, which knows it.
std::optional<CmdSupply::Centre> CmdSupply::CentreOf(const PickInfo* pick) {
  if (!pick || !Actor::IsCenterBuildingTp(pick->_armyType)) return {};
  if (const auto actor = pick->FindActor()) return Centre{actor->Id(), actor->InstName(), actor->InstLevel()};
  const auto page = PanelInternalAffarisBuild::Instance();
  const auto* entry = page ? page->GetCurRightSelectId() : nullptr;
  if (!entry || !entry->_isMapObj || !entry->_mapInfo) return {};
  return Centre{entry->_mapInfo->mapObjId, entry->_mapInfo->name, entry->_mapInfo->level};
}

void CmdSupply::Run() {
  const auto centre = CentreOf(ActivePick());
  const auto panel = centre ? OpenPopup<PanelSupply>() : nullptr;
  if (panel) panel->Init(centre->id, centre->level, {}, {this, &CmdSupply::StartAirDrop});
  Finish();
}

void CmdSupply::StartAirDrop(bool hasAllies) {
  if (!ActivePick() || !ActivePick()->_id) return;  // the centre was lost while its window was open
  CommandManager& commands = *CommandManager::Instance();
  commands.Resume(*this);
  _airDrop = AirDrop{*ActivePick()->_id, hasAllies};
  Selector::Instance()->OnSelecting.Add(this, &CmdSupply::OnSelecting);
  Selector::Instance()->SetSelectSortor([](Picks& picks) {  // the finger finds centres, whatever stands before them
    std::erase_if(picks, [](const PickInfo& pick) { return !Actor::IsCenterBuildingTp(pick._armyType); });
  });
  commands.EnableCancel(Localization::Get("GAMEUNITFUNC_SUPPLY_TIP"), Localization::Get("GAMEUNITFUNC_SUPPLY_DETAIL"));
}

/// The pick goes on to the selection, so that the player sees what he is asked about.
void CmdSupply::OnSelecting(const Picks& pis, Selector::EventBroadcast&) {
  const auto target = CentreOf(&pis.front());
  if (!target) return;
  UIManager::Confirm(Format(Localization::Get("AIRDROP_SUPPLY_TARGET_TER"), Verbatim(target->name)),
                     {this, [this, id = target->id] { Drop(id); }}, Localization::Get("WARNING"));
}

void CmdSupply::Drop(const MapObjId& target) {
  if (!_airDrop) return;
  Monitor::AirDropSupply();
  SocketWorker::Send<ls::protocol::supply::StartSpecialSupplyReq>(
      {.aliesToggle = _airDrop->hasAllies, .srcId = _airDrop->source, .dstId = target});
  Finish();
}

void CmdSupply::Stop() {
  _airDrop.reset();
  if (const auto selector = Selector::Instance()) selector->OnSelecting.Remove(this, &CmdSupply::OnSelecting);
}

}  // namespace kx
