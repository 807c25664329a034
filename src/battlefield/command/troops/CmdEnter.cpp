#include <map>

#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/command/TargetCommand.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/command/orders/Aim.hpp"
#include "battlefield/command/troops/bases.hpp"
#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "protocol/ls/army.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "troops/production.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

/// Sends troops into a base. While it waits, a button floats over each base that admits them, and from afar over each
/// area that has bases.
class CmdEnter : public TargetCommand {
  void Run() override;
  void Stop() override;
  void Late() override;
  void Take(const Picks& pis) override;
  void OnBtnEnterClick(Ref<Object> go);
  bool IsMarked(const PickInfo& pick) const;

  static std::string ServiceSuffix();
  std::string FillUpNote() const;
  std::string RoomNote() const;
  Actors FindBases() const;
  void ShowIcons();
  void UpdatePanelTroopEnterIcons() const;
  void EnterBaseArea(const Actor& area);
  void EnterBase(const MapObjId& dstId, int32_t dstArmyType);
  static void Send(const PickInfo& troop, const MapObjId& base, bool isQueued);

  Ref<Object> _panelEnter;
  Actors _baseList;
  std::vector<Ref<Object>> _icons;  ///< one for each of them
};
COMMAND(CmdEnter);

void CmdEnter::Run() {
  const std::string suffix = ServiceSuffix(), stem = "GAMEUNITFUNC_ENTER_";
  _baseList = FindBases();
  Arm(Localization::Get(stem + "TIP" + suffix),
      Localization::Get(stem + "DETAIL" + suffix) + FillUpNote() + RoomNote());
  ShowIcons();
}

/// While the player looks around, others come into view.
void CmdEnter::Late() {
  if (!_panelEnter) return;
  if (Actors bases = FindBases(); bases != _baseList) {
    _baseList = std::move(bases);
    UIManager::RemoveFlatPanel(_panelEnter);
    ShowIcons();
  }
  UpdatePanelTroopEnterIcons();
}

Actors CmdEnter::FindBases() const {
  Actors bases = GetClassifyTroopBaseList(Executors());
  for (const Ref<Actor>& area : GetMySideTroopBaseAreaList()) {
    if (!GetAffiliatedTroopBaseList(*area).empty()) bases.push_back(area);
  }
  return bases;
}

/// A single troop is told what its own service can enter.
std::string CmdEnter::ServiceSuffix() {
  constexpr const char* SERVICES[] = {"", "_eArmy", "_eNavy", "_eAir", "_eSubmarine"};
  if (Selections().size() != 1) return {};
  const auto* kind = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(ActivePick()->_armyType);
  return kind && static_cast<size_t>(kind->serviceType) < std::size(SERVICES) ? SERVICES[kind->serviceType] : "";
}

/// Battered troops would march home for nothing where a base is still too small to bring their wounded back.
std::string CmdEnter::FillUpNote() const {
  const auto isBattered = [](const PickInfo& troop) {
    const auto actor = troop.FindActor();
    return actor && actor->Attr().objAttr.woundedNum > 0;
  };
  if (std::ranges::none_of(Executors(), isBattered)) return {};
  for (const Ref<Actor>& base : _baseList) {
    const int32_t level = FindOpenLevel(base->WeaponType(), &path::ArmyBuildingProduct::fillupQueue);
    if (base->InstLevel() < level) return "\n" + Format(Localization::Get("TROOP_FILL_UP_NOT_OPEN_TIPS"), level);
  }
  return {};
}

/// How many of each selected kind a ship takes. Who loads one has to know before it is full.
std::string CmdEnter::RoomNote() const {
  const auto ship = std::ranges::find(_baseList, path::eArmyType::TransportShip, &Actor::ArmyType);
  if (ship == _baseList.end()) return {};
  const int32_t ships = (*ship)->Attr().curNum;
  const float room = (*ship)->WeaponInfo().loadFactor * static_cast<float>(ships);
  std::map<int32_t, std::string> loads;  // by kind
  for (const PickInfo& troop : Executors()) {
    const auto* kind = Actor::FindWeapon(troop._weaponType);
    if (!kind || kind->bodyType <= 0 || !Actor::IsArmyTp(troop._armyType)) continue;
    loads[troop._weaponType] = fmt::format("{} {}", static_cast<int32_t>(room) / kind->bodyType, kind->name.Get());
  }
  std::string list;
  for (const auto& [kind, load] : loads) list += (list.empty() ? "" : " / ") + load;
  if (list.empty()) return {};
  return "\n" + Format(Localization::Get("ENTER_SHIP_ROOM"), (*ship)->WeaponInfo().name.Get(), ships, list);
}

void CmdEnter::Stop() {
  TargetCommand::Stop();
  UIManager::RemoveFlatPanel(_panelEnter);
  _icons.clear();
}

void CmdEnter::ShowIcons() {
  _panelEnter = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelTroopEnterIcons");
  UIManager::SetDepth(_panelEnter, Common::DP_ENTER_ICON);
  _icons = MakeRows(_panelEnter, _panelEnter->Find("spr_enter"), _baseList.size());
  for (const Ref<Object>& icon : _icons) icon->Get<Button>()->onClick.Add(this, &CmdEnter::OnBtnEnterClick);
  UpdatePanelTroopEnterIcons();
}

void CmdEnter::UpdatePanelTroopEnterIcons() const {
  constexpr float LIFT = 40;
  for (size_t i = 0; i < _icons.size(); ++i) {
    const Ref<Actor>& base = _baseList[i];
    const bool fitsLayer = base && base->IsRegistered() && base->IsCenterBuilding() == IsFarLayer();
    const Vec3 pixels = fitsLayer ? TerrainCamera::Instance()->LogicPosToScreen(base->TransformPosLogic()) : Vec3();
    const Vec2 place = World::Current().Service<Screen>().ToUnits({pixels.x, pixels.y});
    _icons[i]->SetActive(pixels.z > 0);
    _icons[i]->SetPosition({place.x, place.y + LIFT, 0});
  }
}

void CmdEnter::OnBtnEnterClick(Ref<Object> go) {
  const Actor& base = *_baseList.at(RowOf(go).value());
  base.IsCenterBuilding() ? EnterBaseArea(base) : EnterBase(base.Id(), base.ArmyType());
}

/// From afar the areas stand for their bases, but a ship is only itself.
bool CmdEnter::IsMarked(const PickInfo& pick) const {
  const auto base = pick.FindActor();
  const bool isShown = base && (base->IsCenterBuilding() == IsFarLayer() || IsCarrierShip(base->ArmyType()));
  return isShown && std::ranges::count(_baseList, base) > 0;
}

/// Ships lie close together, or in a port, and troops wait beside a base. Where there is no base that takes them, the
/// server tells why this one doesn't. From afar all that is no ship stands for the bases around it.
void CmdEnter::Take(const Picks& pis) {
  const Picks targets = Selector::Instance()->TargetsOf(pis);
  auto base = std::ranges::find_if(targets, std::bind_front(&CmdEnter::IsMarked, this));
  if (base == targets.end()) {
    base = std::ranges::find_if(targets, IsFarLayer() ? &IsCarrierShip : &IsTroopBase, &PickInfo::_armyType);
  }
  if (base != targets.end()) {
    Actor::IsCenterBuildingTp(base->_armyType) ? EnterBaseArea(*base->FindActor())
                                               : EnterBase(*base->_id, base->_armyType);
  } else if (const auto tapped = IsFarLayer() ? pis.front().FindActor() : nullptr) {
    EnterBaseArea(*tapped);
  }
}

void CmdEnter::EnterBaseArea(const Actor& area) {
  Actors bases = GetAffiliatedTroopBaseList(area);
  std::erase_if(bases, [](const Ref<Actor>& base) { return IsCarrierShip(base->ArmyType()); });
  if (bases.empty()) return;
  const bool isQueued = PanelExecuteQueue::CanAddToQueue();
  bool isAnySent = false;
  for (const PickInfo& troop : Executors()) {
    const auto base = BaseFor(troop._armyType, bases);
    if (base) Send(troop, base->Id(), isQueued);
    isAnySent |= bool(base);
  }
  if (!isAnySent) UIManager::ShowErrorMessage(Localization::Get("ENTER_NO_BASE"));
  Finish();
}

void CmdEnter::EnterBase(const MapObjId& dstId, int32_t dstArmyType) {
  const bool isQueued = PanelExecuteQueue::CanAddToQueue();
  if (IsCarrierShip(dstArmyType) && !isQueued) {
    SocketWorker::Send<ls::protocol::army::MultiEnterReq>({.srcid = ExecutorIds(), .dstid = dstId});
  } else {
    const auto isShip = [](const PickInfo& troop) { return Actor::IsNavyTp(troop._armyType); };
    // Ships that are selected with the others stay outside of ships.
    const bool doShipsStay = IsCarrierShip(dstArmyType) && !std::ranges::all_of(Executors(), isShip);
    for (const PickInfo& troop : Executors()) {
      if (!doShipsStay || !isShip(troop)) Send(troop, dstId, isQueued);
    }
  }
  Finish();
}

void CmdEnter::Send(const PickInfo& troop, const MapObjId& base, bool isQueued) {
  if (!isQueued) return Tell<ls::protocol::army::EnterReq>({.srcid = *troop._id, .dstid = base});
  auto entry = QueueEntry(troop, ExecuteListBean::Enter);
  entry.targetId = base;
  SocketWorker::Send<client::protocol::AddExecuteListReq>(entry);
}

}  // namespace kx
