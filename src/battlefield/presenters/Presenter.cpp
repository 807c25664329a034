/*
 * Decides which parts of a city or building are seen: its own model or a pooled state model in its
 * place, the shield, the white flag and the icons. The setters store what is wanted in flags, and
 * the Refresh methods combine these with `_show` and `_stateModel`, so that a mark hidden by a
 * ruin comes back with the model. What sub-buildings do is not reported here, so tasks started by
 * SetModel and ShowRuinIcon look again each second.
 */
#include "battlefield/presenters/Presenter.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "city/CityProtectTime.hpp"
#include "engine/space/collider.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "protocol/diplomacy_type.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

constexpr std::string_view CAPTURE_FLAG = "zhanling";

// `canBeCaptured` decides whether SetModel starts the task that raises the capture flag over this
// model.
struct StateModel {
  const char* pool;
  const char* asset;
  bool canBeCaptured;
};
/// In the order of `StateModelType`, without Normal.
constexpr StateModel STATE_MODELS[] = {{"1", "Ruins", true},           {"6", "Ruins_s", false},
                                       {"2", "Ruins_NPC_qiji", false}, {"3", "Building", false},
                                       {"4", "Building02", false},     {"5", "Pacify", true}};

/// For the parts that not every model has.
void ShowPart(const Ref<Object>& part, bool show) {
  if (part) part->SetActive(show);
}

}  // namespace

COMPONENT(Presenter) { type.Extends<AnimatedPresenter>(); }

void Presenter::Wake() {
  Object& self = GetObject();
  _icon = self.FindDeep("icon");
  _icon2 = self.FindDeep("icon2");
  _iconGod = self.FindDeep("iconGod");
  if (_icon) _ren_icon = _icon->Get<MeshRenderer>();
  ShowPart(_icon2, false);
  ShowPart(_iconGod, false);
  AnimatedPresenter::Wake();
}

/// Few cities ever need a shield or a white flag, so that these are made when first shown.
Ref<Object> Presenter::AddMark(const Ref<Object>& parent, std::string_view name) {
  return PresenterTools::AddChild(parent, ResourceLoader::LoadFromKernelBundle("zhengce", name));
}

void Presenter::Reset() {
  // Going back to Normal returns the state model to its pool and ends the flag's task; the next
  // call ends the badge's. Neither would stop by itself, as both loop forever.
  SetModel(StateModelType::Normal);
  ShowRuinIcon(false);
  AnimatedPresenter::Reset();
}

void Presenter::RefreshRenderers() {
  ShowPart(_stateModel, _show);
  // The model of its own and a state model exclude each other, so one flag hides all own renderers
  // while the other is there.
  const bool showsOwn = _show && !_stateModel;
  _colorHelper.ShowAll(showsOwn);
  RefreshIcon();
  RefreshMarks();
}

/// A scaffold or a ruin bears none.
void Presenter::RefreshMarks() {
  const bool showsOwn = _show && !_stateModel;
  ShowPart(_godEffect, showsOwn && _hasShield);
  ShowPart(_surrenderEffect, showsOwn && _hasWhiteFlag);
  ShowPart(_iconSurrender, showsOwn && _hasSurrenderIcon);
}

void Presenter::RefreshIcon() {
  if (_ren_icon) _ren_icon->SetEnabled(_show && !_stateModel && _showsNormalIcon);
  ShowPart(_iconRuin,
           _show && _isRuined && _actor && (IsFriendly(_actor->Relation()) || !Actor::HasStandingSubBuilding(_actor)));
}

void Presenter::ShowRuinIcon(bool isRuined) {
  // The old value comes back from the exchange, so a call that changes nothing leaves the running
  // task alone.
  if (std::exchange(_isRuined, isRuined) == isRuined) return;
  if (isRuined && _icon && !_iconRuin) _iconRuin = AddMark(_icon, "iconRuin");
  if (_checkBadge) std::exchange(_checkBadge, {}).Stop();
  // The task begins with a refresh of its own, so only the other branch needs to call it.
  isRuined ? void(_checkBadge = Run(CheckBadge())) : RefreshIcon();
}

/// The buildings around it fall and rise without its being told.
Task Presenter::CheckBadge() {
  while (true) {
    RefreshIcon();
    co_await Seconds(1);
  }
}

// State models.

void Presenter::SetModel(StateModelType type) {
  if (std::exchange(_stateModelType, type) == type) return;
  const auto manager = ActorManager::Instance();
  if (const auto old = std::exchange(_stateModel, nullptr)) manager->RecycleStateModel(old->name, old);
  // The task holds the flag of the old model. Left running, it would go on switching that flag
  // after the model went back to the pool.
  if (_checkCanCapture) std::exchange(_checkCanCapture, {}).Stop();
  if (type != StateModelType::Normal) {
    // Normal has no entry, hence the minus one: Ruin is 1 and takes entry 0, Pacify is 6 and takes
    // entry 5.
    const StateModel& model = STATE_MODELS[static_cast<size_t>(type) - 1];
    _stateModel = manager->AllocateStateModel(model.pool, "Troops_Share", model.asset);
    if (_stateModel) PresenterTools::CoincideTransform(*_stateModel, GetObject(), true);
    // When no model could be had, `_stateModel` stays null, no task starts, and the refresh below
    // shows the own model instead.
    if (_stateModel && model.canBeCaptured) _checkCanCapture = Run(CheckCanCapture());
  }
  RefreshRenderers();
}

/// Not over what the player has just taken, nor over an ally's, which the owner may become at any time.
Task Presenter::CheckCanCapture() {
  const Ref<Object> flag = _stateModel->FindDeep(CAPTURE_FLAG);
  while (true) {
    const bool isFriendly = _actor && IsFriendly(_actor->Relation());
    ShowPart(flag, !isFriendly && !Actor::HasStandingSubBuilding(_actor));
    co_await Seconds(1);
  }
}

// Works in the near view only, and gives nothing unless the first hit is an object with the flag's
// name. The presenter is found by climbing from the flag, which works because SetModel hangs the
// state model under the presenter's object.
Ref<Actor> Presenter::Pick(const Ray& pickRay) {
  constexpr float REACH = 4000;
  const auto hit = IsFarLayer() ? std::nullopt : RayCast(pickRay, "UI3D", REACH);
  if (!hit || hit->object->name != CAPTURE_FLAG) return {};
  const auto presenter = hit->object->Above<Presenter>();
  return presenter ? presenter->actor() : nullptr;
}

// Marks.

void Presenter::SetIconScale(float scale) {
  for (const Ref<Object>& icon : {_icon, _icon2, _iconGod}) {
    if (icon) icon->SetScale({scale, scale, scale});
  }
}

bool Presenter::IsBadgeHit(const Ray& ray) const {
  constexpr float RADIUS = 52;
  // A state model hides the normal icon, so with one in place only a ruined city still has a badge
  // to hit.
  if (!_show || !_icon || (_stateModel && !_isRuined) || !IsFarLayer()) return false;
  const Vec3 way = _icon->WorldPosition() - ray.origin;
  // Taking the part along the ray from the way to the icon leaves its distance from the ray,
  // provided that the direction has length 1. The limit grows with the icon: at a scale of 2 it is
  // 104.
  return (way - ray.direction * Dot(way, ray.direction)).Length() < RADIUS * _icon->WorldScale().x;
}

void Presenter::ShowGodEffect(bool show, bool showEffect, int64_t lifetime, float lastUpdateTime) {
  // The shield is made on the first call that shows protection, and its parts are looked up just
  // then; later calls only switch them.
  if (const auto shield = show && !_godEffect ? AddMark(&GetObject(), "Fanghuzhao") : nullptr) {
    _cpt = shield->Get<CityProtectTime>();
    _godEffect = shield->Find("root");
    _godEffect_subTrans = shield->Find("root/xinshoubaohu_04");
  }
  _hasShield = show && showEffect;
  RefreshMarks();
  // A model without a protected icon keeps its normal one, so that it never loses both.
  ShowPart(_icon, !show || !_iconGod);
  ShowPart(_iconGod, show);
  if (_cpt) _cpt->ResetTime(lifetime, lastUpdateTime);

  // It is one task for the presenter's life, which goes on with its next phase when it is run again.
  if (_pulse) _pulse.Stop();
  // The pulse runs only while the shield is wanted, so zooming out stops it even though the
  // protection lasts.
  if (!_hasShield) return;
  if (!_pulse || _pulse.IsDone()) _pulse = PulseShield();
  Run(_pulse);
}

// One round takes 40 seconds: the pulsing part is on for 10 and off for 30.
Task Presenter::PulseShield() {
  constexpr float SECONDS_ON = 10, SECONDS_OFF = 30;
  while (true) {
    ShowPart(_godEffect_subTrans, false);  // starts its particles anew
    ShowPart(_godEffect_subTrans, true);
    co_await Seconds(SECONDS_ON);
    ShowPart(_godEffect_subTrans, false);
    co_await Seconds(SECONDS_OFF);
  }
}

void Presenter::ShowSurrenderEffect(bool showIcon, bool showEffect) {
  // The surrender icon hangs on the badge and so needs one, while the flag below stands on the
  // presenter itself. Both are kept once made, and RefreshMarks switches them.
  if (showIcon && _icon && !_iconSurrender) _iconSurrender = AddMark(_icon, "iconSurrender");
  if (showEffect && !_surrenderEffect) _surrenderEffect = AddMark(&GetObject(), "whiteFlag");
  _hasSurrenderIcon = showIcon;
  _hasWhiteFlag = showEffect;
  RefreshMarks();
}

void Presenter::ShowSpecialNPCCityState(bool showNormal, bool showSpecial) {
  ShowPart(_icon2, showSpecial);
  // The normal icon stands in for the special one on a model that lacks it.
  _showsNormalIcon = showNormal || (showSpecial && !_icon2);
  RefreshIcon();
}

}  // namespace kx
