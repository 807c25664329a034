/*
 * Lets the player pick an army to capture the actor given by Init. Start hides the list and either
 * explains which buildings still stand or asks the server for the armies. Each reply is filtered
 * and sorted by distance, and then fills the list, or else a message box takes over when nobody
 * can go. A tap on a line moves _selected, which OnBtnClick_Capture sends on. CloseWhenGone runs
 * beside all this and closes the panel once the target is gone.
 */
#include "battlefield/command/troops/PanelCapture.hpp"

#include "base/format.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/troops/capture.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/lists/PanelCityListTroop.hpp"
#include "config/combat.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "resources/Localization.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "tech/casting/PolicyCaster.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using ls::protocol::globallist::ArmyListGroupArmyListReq;
using ls::protocol::globallist::ArmyListGroupArmyListRes;
using ls::protocol::globallist::ArmyShowInfo;
using ls::protocol::globallist::GroupArmy;

bool CanCapture(const GroupArmy& army) {
  const WeaponInfoBean* weapon = Actor::FindWeapon(army.weapType);
  return weapon && !Actor::MatchState(army.state, MapObjState::Occupying) && IsCaptor(weapon->armyType, army.state);
}

bool IsLoaded(const GroupArmy& army) { return army.armyState.show.type == ArmyShowInfo::BeLoading; }

}  // namespace

COMPONENT(PanelCapture) {
  Bind<&Self::_window, &Self::_root, &Self::_scrollView, &Self::OnBtnClick_Select, &Self::OnBtnClick_Capture,
       &Self::OnBtnClose>(type);
}

void PanelCapture::Start() {
  if (!_actor) return;
  Run(CloseWhenGone());
  _root->SetActive(false);
  if (!Actor::CanActorBeCaptured(_actor)) return TellWhatStands();
  _armies.Bind(_scrollView, [this](const Ref<Object>& line, const GroupArmy& army) { OnFillData(line, army); });
  Request<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = PanelCityListTroop::ALL_INDEX},
                                                              {.isRepeated = true})
      .Then(&Self::OnArmyListGroupArmyListRes);
}

/// Somebody else was quicker: a centre that changes hands is another object. Or the player has turned to a policy,
/// whose target it would hide.
Task PanelCapture::CloseWhenGone() {
  co_await Until([this] { return !_actor || !_actor->IsRegistered() || PolicyCaster::IsAwaitingTarget(); });
  OnBtnClose();
}

void PanelCapture::OnArmyListGroupArmyListRes(const ArmyListGroupArmyListRes::Data& reply) {
  // The actor may have gone while the request was out, and WayTo dereferences it.
  if (!_actor) return;
  List<GroupArmy> armies = reply.armies.Copy();
  armies.RemoveIf([](const GroupArmy& army) { return !CanCapture(army); });
  // Has to precede all_of, which holds for an empty list too and would go on to ask for its first
  // army.
  if (armies.IsEmpty()) return OfferGuides();
  std::ranges::stable_sort(armies, {}, [this](const GroupArmy& army) { return WayTo(army).Length(); });
  // Taken only when every army is loaded, so the removal below leaves at least one and First has
  // something to give. The one passed on is the nearest.
  if (std::ranges::all_of(armies, IsLoaded)) return OfferToLookAt(armies.First());
  armies.RemoveIf(IsLoaded);

  // Each reply that shows the list puts the choice back on the nearest army.
  _selected = armies.First().id;
  _root->SetActive(true);
  _armies.Show(armies);
}

// Points from the target to the army: a target at (100, 100) and an army at (130, 140) give (30,
// 40), a distance of 50.
Vec2 PanelCapture::WayTo(const GroupArmy& army) const {
  return {army.pos.x - _actor->ServerPosLogic().x, army.pos.y - _actor->ServerPosLogic().y};
}

void PanelCapture::OnFillData(const Ref<Object>& line, const GroupArmy& army) const {
  const auto label = [&](std::string_view name) { return line->FindDeep(name)->Get<Label>(); };
  const Vec2 way = WayTo(army);
  line->Get<Button>()->SetSkin(army.id == _selected ? "row.on" : "row");
  label("lbl_name")->SetText(TroopTitle(army.name, army.num, army.weapType));
  label("lbCount")->SetText(std::to_string(army.num));
  label("lbl_distance")->SetText(std::to_string(UIManager::LogicPosToUIPos(way.Length())));
  // Degrees, with 0 along positive y: a way of (5, 0) turns the arrow to -90, one of (-5, 0) to
  // 90.
  line->FindDeep("spr_arrow")->SetEulerAngles({0, 0, std::atan2(-way.x, way.y) * 180 / Pi});
  line->FindDeep("tex_icon")->Get<TextureWidget>()->SetTexture(PortraitOf(Actor::FindWeapon(army.weapType)));
  TechAndPolicyManager::SetTechUI(army.weapType, label("lbl_level"), line->FindDeep("flagbg")->Get<SpriteWidget>());
}

void PanelCapture::OnBtnClick_Select(Ref<Object> go) {
  _selected = _armies.Of(go).id;
  // OnFillData derives the skin from _selected, so the lines need filling again to move the mark.
  _armies.Refresh();
}

void PanelCapture::OnBtnClick_Capture() {
  if (!_selected || !_actor) return;
  OrderCapture(*_selected, *_actor);
  OnBtnClose();
}

void PanelCapture::OnBtnClose() { ClosePopup(this); }

// When nobody can be sent, a box takes the window's place, and any answer closes both.

void PanelCapture::Explain(const MessageBoxText& box, std::function<void(int)> onAnswer) {
  // Hidden and not closed yet, because the answer still runs through this component.
  _window->SetActive(false);
  UIManager::ShowMessageBox(box, {this, [this, onAnswer](int button) {
                                    // The panel is told to close before onAnswer runs, so
                                    // callbacks take what they need by value and don't touch the
                                    // panel.
                                    OnBtnClose();
                                    if (onAnswer) onAnswer(button);
                                  }});
}

void PanelCapture::TellWhatStands() {
  std::vector<std::string> names;
  for (const Ref<Actor>& building : Actor::GetStandingBuildings(_actor)) names.push_back(building->InstName());
  Explain({.title = Localization::Get("Panelcapture_MsgBox2_Title"),
           .text = Format(Localization::Get("Panelcapture_MsgBox2_Msg"), Localization::List(names))});
}

// The place is copied because the army sits in a list local to the reply handler, which may be
// gone when the player answers.
void PanelCapture::OfferToLookAt(const GroupArmy& loaded) {
  Explain({.title = Localization::Get("Panelcapture_MsgBox3_Title"),
           .text = Localization::Get("Panelcapture_MsgBox3_Msg"),
           .showClose = true},
          [place = loaded.pos](int button) {
            if (button != -1) TerrainCamera::Instance()->LookAtLogicPos(place);
          });
}

void PanelCapture::OfferGuides() {
  Explain({.title = Localization::Get("Panelcapture_MsgBox_Title"),
           .text = Localization::Get("Panelcapture_MsgBox_Msg"),
           .buttons = {Localization::Get("Panelcapture_MsgBox_Btn1"), Localization::Get("Panelcapture_MsgBox_Btn2")},
           .showClose = true},
          [](int button) {
            const auto guide = PanelMissionGuide::Open();
            if (guide) button == 1 ? guide->ShowTroopPolicyGuide() : guide->ShowBuildTroopGuide();
          });
}

}  // namespace kx
