/*
 * Turns an actor's record into what is to be shown over it. Attach subscribes to the actor, and
 * its events reach the head in two ways: plate and icons are merely marked stale and rebuilt when
 * GetContents is next called, while the work in progress is read at once, because IsProcessing is
 * asked of heads that aren't drawn too. Policies are taken from the actor's queue by a task, one
 * after the other. Detach undoes all of this, after which the head may serve another actor, so
 * answers that arrive late have to check whom they were meant for.
 */
#include "battlefield/overhead/PanelActorHead.hpp"

#include "app/Utility.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/overhead/move_time.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/tech.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/style.hpp"
#include "protocol/ls/quick.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/LeftTimeChangeCrystalInfo.hpp"
#include "ui/relation_colors.hpp"

namespace kx {
namespace {

namespace quick = ls::protocol::quick;
using quick::QuickFunction;

// Keys of the titles for one state of work. Without a waiting key, the title asked for a waiting
// state is "--".
struct ProcessTitles {
  int32_t state;
  const char* running;
  const char* waiting = nullptr;
};

constexpr ProcessTitles PROCESS_TITLES[] = {
    {MapObjState::Buiding, "PROGRESS_TYPE_BUILDING", "BuildingStatus_Wait_1"},
    {MapObjState::BuildingArmy, "PROGRESS_TYPE_BUILDINGARMY"},
    {MapObjState::Loading, "PROGRESS_TYPE_LOADING"},
    {MapObjState::UnLoading, "PROGRESS_TYPE_UNLOADING"},
    {MapObjState::Garrisoning, "PROGRESS_TYPE_GARRISONING"},
    {MapObjState::Occupying, "PROGRESS_TYPE_OCCUPYING"},
    {MapObjState::Repairing, "PROGRESS_TYPE_REPAIRING", "BuildingStatus_Wait_7"},
    {MapObjState::Supplying, "PROGRESS_TYPE_SUPPLYING"},
    {MapObjState::Transporting, "PROGRESS_TYPE_TRANSPORTING"},
    {MapObjState::Leveluping, "PROGRESS_TYPE_LEVELUPING", "BuildingStatus_Wait_2"},
    {MapObjState::Destroying, "PROGRESS_TYPE_DESTROYING", "BuildingStatus_Wait_4"},
    {MapObjState::RebuildingToCity, "PROGRESS_TYPE_TOCITY", "BuildingStatus_Wait_6"},
    {MapObjState::RebuildingToDistrict, "PROGRESS_TYPE_TOSPECIAL", "BuildingStatus_Wait_6"},
    {MapObjState::Pacifying, "PROGRESS_TYPE_PACIFY", "BuildingStatus_Wait_5"},
    {MapObjState::MiracleRebuilding, "PROGRESS_TYPE_TOCITADEL"},
    {MapObjState::STATE_SPLIT, "PROGRESS_TYPE_SPLIT"},
    {MapObjState::STATE_MERGE, "PROGRESS_TYPE_MERGE"},
    {MapObjState::STATE_DISSOLVE, "PROGRESS_TYPE_DISSOLVE"},
};

// The member pointer picks the column: for Loading, running finds PROGRESS_TYPE_LOADING, while
// waiting is null and gives "--".
std::string TitleOfProcess(int32_t state, const char* ProcessTitles::*which) {
  const auto titles = std::ranges::find(PROCESS_TITLES, state, &ProcessTitles::state);
  return titles != std::end(PROCESS_TITLES) && titles->*which ? Localization::Get(titles->*which) : "--";
}

bool IsFieldTroop(const Actor& actor) { return actor.IsTroop() && !Actor::IsTroopBuilding(actor.WeaponType()); }

void AddDropIcons(std::vector<std::string>& icons, const Actor& troop) {
  if (!DiplomacyManager::isNpc(troop.PlayerId()) && !DiplomacyManager::isFactionNpc(troop.PlayerId())) return;
  for (const std::string& part : SplitFilled(troop.Attr().dropShow.Stored(), "|")) {
    // A part that is no number is logged and skipped; a number without goods is skipped silently.
    const auto id = TryParse<int32_t>(part);
    if (!id) Log::Error("drop show goods id can't resolve:{}", part);
    if (const path::Goods* goods = id ? GoodsManager::GetGoods(*id) : nullptr)
      icons.push_back(goods->icon.Get() + "_s");
  }
}

void AddConditionIcons(std::vector<std::string>& icons, const Actor& troop) {
  constexpr int32_t NO_AMMUNITION = 1, NO_FUEL = 2, NO_FOOD = 4;
  if (const auto* kind = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(troop.ArmyType())) {
    if (troop.HasState(MapObjState::SpecialBehavior1)) icons.push_back(kind->iconState1);
    if (troop.HasState(MapObjState::SpecialBehavior2)) icons.push_back(kind->iconState2);
  }
  // The entries are compared whole and not as bits, so two shortages need two entries.
  for (const int32_t shortage : troop.Attr().objAttr.buffs) {
    if (shortage == NO_AMMUNITION) icons.emplace_back("gBullet_less");
    if (shortage == NO_FUEL) icons.emplace_back("gFuel_less");
    if (shortage == NO_FOOD) icons.emplace_back("gFood_less");
  }
}

QuickFunction QuickFunctionOf(const Actor& actor) {
  // Construction wins over an upgrade if the actor has both states; with neither, the type is 0.
  if (actor.HasState(MapObjState::Buiding)) return {QuickFunction::Build};
  return {actor.HasState(MapObjState::Leveluping) ? QuickFunction::BuildUpLevel : 0};
}

}  // namespace

COMPONENT(PanelActorHead) {}

// The head must not be attached to another actor at this point, as the listeners there are not
// removed. The actor must not be null.
void PanelActorHead::Attach(const Ref<Actor>& actor) {
  _actor = actor;
  UpdatePanel();
  _actor->OnChanged.Add(this, &Self::OnChanged);
  _actor->OnSelected.Add(this, &Self::OnSelected);
  _actor->OnDiplomacyChange.Add(this, &Self::OnDiplomacyChange);
  UIManager::ResetNamePanelDepth();
}

void PanelActorHead::Detach() {
  // Emptying _actor first makes a second call skip this part, and lets callbacks that are still on
  // their way see that the head is free.
  if (const auto actor = std::exchange(_actor, nullptr)) {
    actor->OnChanged.Remove(this, &Self::OnChanged);
    actor->OnSelected.Remove(this, &Self::OnSelected);
    actor->OnDiplomacyChange.Remove(this, &Self::OnDiplomacyChange);
  }
  StopTasks();
  _process.reset();
  // The task that would have cleared the icon has just been stopped.
  _policyIcon = {};
  if (UIManager::Instance()) UIManager::RecycleNamePane(&GetObject());
}

bool PanelActorHead::IsSelect() const { return _actor && _actor->IsSelected(); }

Vec3 PanelActorHead::Anchor() const {
  constexpr float Y_UP = 10;
  const auto& model = _actor->CurrentPresenter();
  // Needs an actor, which callers check beforehand. Until there is a model, a point 10 above the
  // actor's own position serves instead.
  return model ? model->GetHUDTrans()->WorldPosition() : _actor->TransformPos() + Vec3{0, Y_UP, 0};
}

void PanelActorHead::OnChanged() {
  if (!_actor) return;  // an earlier listener to this change has detached it
  UpdatePanel();
  TryShowAddBuffEff();
}

void PanelActorHead::OnSelected(bool) {
  // The colour of the plate depends on the selection.
  _isStale = true;
  UIManager::ResetNamePanelDepth();
}

void PanelActorHead::UpdatePanel() {
  _isStale = true;
  CheckProcessDisplay();
}

// Plate and icons.

const PanelActorHead::Contents& PanelActorHead::GetContents() const {
  // However many changes came since the last call, they cost one rebuild, and none while the head
  // isn't drawn.
  if (std::exchange(_isStale, false)) {
    CheckBuffDisplay();
    CheckTroopNumInfo();
  }
  return _contents;
}

void PanelActorHead::CheckTroopNumInfo() const {
  _contents.hasPlate = IsFieldTroop(*_actor);
  if (!_contents.hasPlate) return;
  const EnterAttr& attr = _actor->Attr();
  // The count starts at 0, so a troop of 0 would look unchanged and stay without a text; the test
  // for empty lines catches that. The exchange has to stand first, so that the count is stored in
  // any case.
  if (std::exchange(_contents.count, attr.curNum) != attr.curNum || _contents.countText.Lines().empty())
    _contents.countText = TextLayout(std::to_string(attr.curNum), Style::GetText("head.count"));
  _contents.color = GetDiplomacyTypeColor(_actor->Relation(), IsSelect());
  _contents.gangIcon = attr.gangIcon.Stored();
}

void PanelActorHead::CheckBuffDisplay() const {
  std::vector<std::string>& icons = _contents.icons;
  icons.clear();
  const bool isTroop = IsFieldTroop(*_actor);
  if (isTroop) AddDropIcons(icons, *_actor);
  if (_actor->HasState(MapObjState::Repairing)) icons.emplace_back("repair");
  if (isTroop) AddConditionIcons(icons, *_actor);
  for (const PNBuff& buff : _actor->Attr().objAttr.nbuffs) {
    if (const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TBuff>().Get(buff.buffId))
      icons.push_back(row->icon);
  }
  // Rows of the configuration may have no icon. ActorHeadSheet would draw an empty disc for such a
  // name and widen the row by it.
  std::erase(icons, "");
}

Color PanelActorHead::GetDiplomacyTypeColor(DiplomacyType type, bool isSelect) {
  return (isSelect ? relation_colors::SELECTED : relation_colors::PLATE)[type];
}

// Work that goes on.

void PanelActorHead::CheckProcessDisplay() {
  const MapObjAttr& figures = _actor->Attr().objAttr;
  // The record tells how long the work had been going on when it was synced, so its start is that
  // time minus the elapsed part. Synced at 200 with 30 of 120 seconds done, it began at 170 and is
  // half done at 230.
  const double synced = _actor->LastSyncTime();
  if (_actor->IsSpawn()) {
    // These two figures are in milliseconds. The test keeps the total above zero, as GetProgress
    // divides by it.
    if (figures.extTime <= 0) return;
    _process = {Localization::Get("PROGRESS_TYPE_SPAWN"), synced - static_cast<double>(figures.extStartTime) / 1000,
                static_cast<float>(figures.extTime) / 1000};
  } else if (figures.curState.processes.IsEmpty()) {
    _process.reset();
  } else if (const auto& [kind, state] = *figures.curState.processes.begin(); state.totalTime >= 1) {
    const bool isRebuilding = kind == MapObjState::Pacifying && _actor->IsSubBuilding();
    _process = {isRebuilding ? Localization::Get("PROGRESS_TYPE_REBUILD") : GetProcessString(kind),
                synced - state.curTime, static_cast<float>(state.totalTime), GetNeedShowFree(kind, *_actor)};
  }
}

PanelActorHead::Progress PanelActorHead::GetProgress() const {
  constexpr float FREE_SECONDS = 60;
  // Subtracted as doubles and only then narrowed, so that a large game time doesn't cost
  // precision. The clamp keeps a bar full while the record still lists work whose time is over.
  const float passed =
      std::clamp(static_cast<float>(World::Current().GameTime() - _process->start), 0.f, _process->total);
  // Whole seconds keep the text the same for many frames, which lets ActorHeadSheet reuse its
  // layout. With 59.6 seconds left it rounds to 60 and isn't free yet; with 59.4 it is.
  const float left = std::nearbyint(_process->total - passed);
  std::string text = Format("{0}  {1}", _process->title, Utility::SecondsToTimeLeftString(left));
  if (_process->needShowFree && left > 0 && left < FREE_SECONDS) text += Localization::Get("FreeTile");
  return {passed / _process->total, std::move(text)};
}

std::string PanelActorHead::GetProcessString(int32_t state, bool) {
  return TitleOfProcess(state, &ProcessTitles::running);
}

std::string PanelActorHead::GetWaitQueueProcessString(int32_t state) {
  return TitleOfProcess(state, &ProcessTitles::waiting);
}

bool PanelActorHead::GetNeedShowFree(int32_t state, const Actor& actor) {
  using S = MapObjState;
  if (!actor.IsMy()) return false;
  // Tearing down is free at the end too, except for a centre building.
  if (state == S::Destroying) return !actor.IsCenterBuilding();
  return state == S::Buiding || state == S::Repairing || state == S::Leveluping || state == S::RebuildingToCity ||
         state == S::Pacifying;
}

std::string PanelActorHead::MoveTime() {
  const auto selector = Selector::Instance();
  if (!selector || selector->Selections().size() != 1) return "";
  const auto actor = selector->ActiveSelection()->FindActor();
  // The selection may no longer have an actor.
  return actor && IsFieldTroop(*actor) ? Utility::SecondsToTimeLeftMinuteString(SecondsToArrive(*actor)) : "";
}

// Policies.

void PanelActorHead::TryShowAddBuffEff() {
  if (_actor->_policyQueue.empty()) return;
  // A change that finds policies waiting cuts the current one short, and the new task goes on with
  // the rest of the queue. With an empty queue the running task is left alone.
  _corAddBuffEff.Stop();
  _corAddBuffEff = Run(ShowAddBuffEff());
}

Task PanelActorHead::ShowAddBuffEff() {
  // Asked again after each wait, as the actor may be gone by then.
  while (_actor && !_actor->_policyQueue.empty()) {
    const path::Policy& policy = *_actor->_policyQueue.front();
    _actor->_policyQueue.pop();
    PlayAddBuffEff(policy);
    // As long as the painted icon takes to fade, so that the next one starts when this one has
    // vanished. A policy that shows nothing takes up the same time.
    co_await Seconds(POLICY_SECONDS);
  }
  _policyIcon = {};
}

void PanelActorHead::PlayAddBuffEff(const path::Policy& policy) {
  const std::string effect = policy.showEffect;
  if (IsFarLayer() || effect.empty()) return;
  if (effect == "icon") {
    // The start time is what ActorHeadSheet computes rise and fading from.
    _policyIcon = {ResourceLoader::LoadTexture("icon_policy", policy.icon.Get()), World::Current().GameTime()};
  } else {
    PresenterTools::AddChild(_actor->ActorTransform(), ResourceLoader::LoadFromKernelBundle("zhengce", effect));
  }
}

// Finishing at once.

void PanelActorHead::OnFinishQuickly() {
  // The price arrives later, when the head may already stand over another actor. So the actor and
  // the kind of work are remembered as they were when it was asked for.
  const auto offer = [this, asked = _actor,
                      work = QuickFunctionOf(*_actor).type](const quick::QuickProgressDiamondRes::Data& price) {
    if (!_actor || _actor != asked) return;
    std::string text;
    if (_actor->HasState(MapObjState::Buiding)) {
      text = Format(Localization::Get("PROGRESS_FINISH_BUILD_QUICK"), Verbatim(_actor->InstName()));
    } else if (_actor->HasState(MapObjState::Leveluping)) {
      text = Format(Localization::Get("PROGRESS_FINISH_LEVELUP_QUICK"), Verbatim(_actor->InstName()));
    }
    // The box may stay open while the work ends or another kind begins. The player agreed to the
    // price of the remembered work, so a confirmation for anything else is dropped.
    const auto confirm = [this, asked, work] {
      if (_actor && _actor == asked && QuickFunctionOf(*_actor).type == work) OnConfirm();
    };
    UIManager::ShowCrystalCostBoxWithLeftTime(text, price.diamond, {this, confirm}, {}, price.restTime,
                                              CrystalPriceType::BuildingLeftTime);
  };
  Request<quick::QuickProgressDiamondReq, quick::QuickProgressDiamondRes>(this,
                                                                          {_actor->Id(), QuickFunctionOf(*_actor)})
      .Then(offer);
}

void PanelActorHead::OnConfirm() {
  SocketWorker::Send<quick::QuickProgressReq>({_actor->Id(), QuickFunctionOf(*_actor)});
}

}  // namespace kx
