/*
 * Builds the frame that panels hang on, a camera with anchors at the middle, edges and corners of
 * the screen, and keeps popups, flat panels, scene panels and unit heads on it. Opening, closing,
 * hiding or restoring a popup changes the stack `_popupPanels` or a panel in it and then calls
 * `Arrange`, which works out depths, toggle groups and the shade anew from the stack. Flat and
 * scene panels stay out of that stack. The static methods work on the scene's one instance, so
 * `Wake` has to have made the anchors and the shade before a panel is opened.
 */
#include "ui/UIManager.hpp"

#include <algorithm>
#include <climits>
#include <ranges>

#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "battlefield/overhead/ActorHeadSheet.hpp"
#include "engine/device/device.hpp"
#include "engine/motion/motions.hpp"
#include "engine/space/camera.hpp"
#include "engine/ui/meaning.hpp"
#include "mission/BattleMissionManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/UIAnchor.hpp"

namespace kx {
namespace {

/// Every popup has so many groups of toggles for itself.
constexpr int GROUPS = 1000;
constexpr float RISE = 18;  // units that a window comes up while it appears

/// For a page that no browser shows.
void OfferAddress(const std::string& url) {
  World::Current().Service<Device>().Copy(url);
  UIManager::ShowMessageBox(
      {.title = Localization::Get("NOTE"), .text = Format(Localization::Get("NO_BROWSER"), Verbatim(url))});
}

// The sort is stable, so panels of equal depth keep the order in which they were found. `SetDepth`
// relies on this to leave them over each other as before.
std::vector<Ref<Panel>> PanelsByDepth(const Object& root) {
  auto panels = root.AllBelow<Panel>(true);
  std::stable_sort(panels.begin(), panels.end(), [](auto& a, auto& b) { return a->depth < b->depth; });
  return panels;
}

// `part` counts from the middle of the screen in halves of its size: {1, -1} is half a width to
// the right and half a height down, the bottom right corner. A child that already has this name is
// used again and only moved.
Ref<Object> MakeChild(const Ref<Object>& parent, const std::string& name, Vec2 part) {
  const auto found = parent->Find(name);
  const auto child = found ? found : Object::Create(name, parent);
  const Screen& screen = World::Current().Service<Screen>();
  child->SetPosition({part.x * screen.Width() / 2, part.y * Screen::HEIGHT / 2, 0});
  return child;
}

/// Keeps an object at its side when the screen gets another width.
void Hold(const Ref<Object>& object, UIAnchor::Side side) {
  const auto anchor = object->GetOrAdd<UIAnchor>();
  anchor->side = side;
  anchor->isAutoModifyOffset = false;
}

/// News slide over the upper edge of the screen. A tall window stands as low as it can, until they leave its title
/// free.
void MakeRoomForNews(const Ref<Object>& root) {
  constexpr float NEWS = 33;  // units, down to a title's letters
  const auto title = root->FindDeep("Title");
  const auto bar = title ? BoundsOf(*title, *UIManager::Instance()->_anchorCenter, false) : std::nullopt;
  if (!bar) return;
  const auto window = title->Parent();
  // Heights count from the middle of the screen here, so its upper edge is at HEIGHT / 2 and its
  // lower one at minus that. A title whose top is 10 units below the upper edge lacks 33 - 10 = 23
  // units; if the window has only 15 units free beneath it, it goes down by 15. With nothing
  // lacking or no room it stays.
  const float lacking = bar->y + bar->height + NEWS - Screen::HEIGHT / 2;
  const float room = window->ToWorld({0, window->Get<Widget>()->Box().y, 0}).y + Screen::HEIGHT / 2;
  const float way = std::min(lacking, room);
  if (way > 0) root->SetPosition(root->Position() - Vec3{0, way, 0});
}

/// Lets a panel appear from `rise` units below its place. It can be used at once. When other code moves it or makes it
/// transparent meanwhile, that holds.
void FadeIn(const Ref<Object>& root, float rise) {
  constexpr float FAINTEST = 0.15f;
  const auto panel = root->Get<Panel>();
  if (!panel) return;
  struct Way {
    Vec3 end, at;
    bool isMoving;
    float alpha;
    bool isFading = true;
  };
  // `at` and `alpha` hold what the last step wrote. If the panel shows another value at the next
  // step, other code has set it, and that half of the effect ends for good while the other half
  // goes on. The record is shared so that each copy of `step` sees the same state.
  const auto way = std::make_shared<Way>(Way{root->Position(), root->Position(), rise > 0, panel->alpha});
  const auto step = [=](float part) {
    if (!root) return;
    way->isFading = way->isFading && panel->alpha == way->alpha;
    if (way->isFading) panel->alpha = way->alpha = Lerp(FAINTEST, 1.0f, part);
    way->isMoving = way->isMoving && root->Position() == way->at;
    if (!way->isMoving) return;
    // With a rise of 18, half way through the panel is 9 units below its place. The last step sets
    // `end` itself, so no rounding is left over.
    way->at = part < 1 ? way->end - Vec3{0, rise * (1 - part), 0} : way->end;
    root->SetPosition(way->at);
  };
  // The first step is taken at once, so that the panel isn't seen at its final place before the
  // glide begins.
  step(0);
  // The glide belongs to the manager's object and not to the panel, which may be closed meanwhile;
  // `step` checks for that itself.
  Glide(&UIManager::Instance()->GetObject(), 0, 1, step, {.seconds = 0.16f, .curve = Curve::QuadOut});
}

}  // namespace

COMPONENT(UIManager) { Bind<&Self::OnClose>(type); }

Ref<UIManager> UIManager::Create() { return Object::Create("UI Root (2D)")->Add<UIManager>(); }

// The order matters: the anchors hang below the camera, `_panelScene` below one of the anchors,
// and the shade is opened on `_anchorCenter`. The shade stays hidden until `Arrange` finds a popup
// that wants it.
void UIManager::Wake() {
  const auto camera = MakeChild(&GetObject(), "UI Camera", {});
  camera->tag = "UI Camera";
  const auto lens = camera->GetOrAdd<Camera>();  // counts in units, and sees nothing of the world
  lens->orthographic = true;
  lens->halfHeight = Screen::HEIGHT / 2;
  lens->layers = 0;
  World::Current().AddPathAlias("UI Root (2D)/Camera", "UI Root (2D)/UI Camera");
  MakeChild(camera, "Center", {});
  _anchorCenter = MakeChild(camera, "AnchorCenter", {});
  _anchorRight = MakeChild(camera, "AnchorRight", {1, 0});
  _anchorLeftTop = MakeChild(camera, "AnchorLeftTop", {-1, 1});
  _anchorLeft = MakeChild(camera, "AnchorLeft", {-1, 0});
  _anchorBottom = MakeChild(camera, "AnchorBottom", {0, -1});
  _anchorLeftBottom = MakeChild(camera, "AnchorLeftBottom", {-1, -1});
  _anchorRightTop = MakeChild(camera, "AnchorRightTop", {1, 1});
  _anchorRightBottom = MakeChild(camera, "AnchorRightBottom", {1, -1});
  _anchorTop = MakeChild(camera, "AnchorTop", {0, 1});
  Hold(_anchorLeftTop, UIAnchor::Side::TopLeft);
  Hold(_anchorLeft, UIAnchor::Side::Left);
  Hold(_anchorLeftBottom, UIAnchor::Side::BottomLeft);
  Hold(_anchorRightTop, UIAnchor::Side::TopRight);
  Hold(_anchorRight, UIAnchor::Side::Right);
  Hold(_anchorRightBottom, UIAnchor::Side::BottomRight);

  _panelScene = MakeChild(_anchorLeftBottom, "PanelScene", {});
  _panelScene->GetOrAdd<Panel>()->depth = -5;  // below all of the HUD
  _background = Open("popBackground", _anchorCenter);
  _background->SetActive(false);
  auto& onNoBrowser = World::Current().Service<Device>().onNoBrowser;
  onNoBrowser.Clear();  // an earlier scene's
  onNoBrowser.Add(&OfferAddress);
}

// Popups.

Ref<Object> UIManager::GetPanelTemplate(std::string_view, std::string_view assetName) {
  // Without a name there is no template, and the caller gets an empty reference. The name of the
  // bundle plays no part in the search.
  return assetName.empty() ? Ref<Object>() : World::Current().Service<Templates>().Find(assetName);
}

Ref<Object> UIManager::AddPopupPanel(Ref<Object> anchor, std::string_view, std::string_view assetName, bool isShowBkg,
                                     bool popup) {
  return AddPopPanelInner(anchor, World::Current().Service<Templates>().Get(assetName), isShowBkg, popup);
}

Ref<Object> UIManager::AddPopPanelInner(Ref<Object> anchor, Ref<Object> panelTemplate, bool isShowBkg, bool popup) {
  UIManager& self = *Instance();
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  if (touch && touch->pressed) ActOnce(*touch->pressed);
  // What a panel opens while it wakes lies over it.
  const Ref<Object> below = self._popupPanels.empty() ? nullptr : self._popupPanels.back().root;
  const auto root = Object::Copy(panelTemplate, anchor);
  if (!root) return {};  // it had nothing to show, and closed itself

  // The place is looked up only now, because popups opened during the copying change the stack and
  // would make an earlier iterator invalid. If B opens C while it wakes over A, the stack is
  // already A, C; B is put right after A, which gives A, B, C. With `popup` false, or when the
  // stack was empty before, the panel goes to the very bottom.
  auto place = self._popupPanels.begin();
  if (popup && below) {
    place = std::find_if(place, self._popupPanels.end(), [&](auto& other) { return other.root == below; });
    if (place != self._popupPanels.end()) ++place;
  }
  // The counter only goes up, so a popup never gets the toggle groups of an earlier one: the first
  // gets 1000, the second 2000.
  self._popupPanels.insert(place, {root, isShowBkg, ++self._openedPopups * GROUPS});
  OptimizeLabelDepth(root, PanelDepths::DP_POP_LB);
  const bool wasShaded = self._background->IsActiveSelf();
  self.Arrange();
  const bool isWindow = isShowBkg || root->Find("Title");  // menus and tips are there at once
  if (isWindow) {
    // This has to come before `FadeIn`, which takes the position it finds as the one to end at.
    MakeRoomForNews(root);
    FadeIn(root, RISE);
  }
  // The shade fades in only when it was hidden before. If it merely moves up below another popup,
  // it stays as dark as it was.
  if (!wasShaded && self._background->IsActiveSelf()) FadeIn(self._background, 0);
  if (isShowBkg) ToggleSceneCamera(false);
  return root;
}

// The popup leaves the stack before `Arrange` runs, so that depths and shade are worked out
// without it. The scene's cameras come back only when no other popup keeps the shade up. A panel
// that isn't in the stack is destroyed all the same, and an empty reference does nothing.
void UIManager::RemovePopupPanel(Ref<Object> panel, bool) {
  if (!panel) return;
  UIManager& self = *Instance();
  std::erase_if(self._popupPanels, [&](auto& popup) { return popup.root == panel; });
  self.Arrange();
  if (!self._background->IsActiveSelf()) ToggleSceneCamera(true);
  panel->Destroy();
  self.EnableAfterRemoval();
}

void ClosePopup(const Ref<Component>& inside) {
  if (inside) UIManager::RemovePopupPanel(UIManager::PopupAround(inside->GetObject()));
}

Ref<Object> UIManager::PopupAround(const Object& object) {
  for (auto popup = Instance()->_popupPanels.rbegin(); popup != Instance()->_popupPanels.rend(); ++popup) {
    if (popup->root && object.IsBelow(*popup->root)) return popup->root;
  }
  return {};
}

// On a popup the whole popup is closed, even when the button stands on an inner panel. Elsewhere
// it is the nearest panel above the button.
void UIManager::OnClose(Ref<Object> button) {
  if (const auto popup = PopupAround(*button)) return RemovePopupPanel(popup);
  if (const auto panel = button->Above<Panel>()) RemoveFlatPanel(&panel->GetObject());
}

/// While the player waits, a box stays over what is opened later.
Ref<Object> UIManager::TopPopup() {
  Instance()->ForgetClosed();
  // The depth decides and not the place in the stack, since `Arrange` can leave a box above the
  // waiting mask while later popups get lower depths. Hidden popups count as the lowest, so one of
  // them is returned only when all are hidden. The search runs from the top of the stack, so among
  // equals the later one wins.
  const auto depth = [](const Popup& popup) {
    return popup.root->IsActive() ? popup.root->GetOrAdd<Panel>()->depth : INT_MIN;
  };
  const auto fromTop = Instance()->_popupPanels | std::views::reverse;
  const auto top = std::ranges::max_element(fromTop, {}, depth);
  return top == fromTop.end() ? nullptr : top->root;
}

void UIManager::RemovePopupPanel() { RemovePopupPanel(TopPopup()); }

// The popup keeps its place in the stack and still counts in `PopupNum`; `Arrange` just gives it
// no new depths until it is shown again.
void UIManager::CollapsPopupPanel(Ref<Object> panel, bool) {
  panel->SetActive(false);
  Instance()->Arrange();
}

void UIManager::RestorePopupPanel(Ref<Object> panel, bool) {
  panel->SetActive(true);
  Instance()->Arrange();
}

bool UIManager::Popuping() { return PopupNum() > 0 || BattleMissionManager::IsPopMissionComplete; }

int UIManager::PopupNum() {
  Instance()->ForgetClosed();
  return static_cast<int>(Instance()->_popupPanels.size());
}

// A popup can also be destroyed without `RemovePopupPanel`, and then its entry holds an empty
// reference. Such entries have to go before code reaches through `root`.
void UIManager::ForgetClosed() {
  std::erase_if(_popupPanels, [](auto& popup) { return !popup.root; });
}

// The pointer leads into `_popupPanels` and holds only until the stack changes. It is null when no
// popup wants the shade.
const UIManager::Popup* UIManager::TopDimming() const {
  const auto found =
      std::find_if(_popupPanels.rbegin(), _popupPanels.rend(), [](auto& popup) { return popup.isDimming; });
  return found == _popupPanels.rend() ? nullptr : &*found;
}

/// Gives every popup its depths, puts the shade right below the topmost one that wants it, and tells the top one.
void UIManager::Arrange() {
  ForgetClosed();
  int base = PanelDepths::DP_POP, firstDepth = PanelDepths::DP_POP;
  for (const Popup& popup : _popupPanels) {
    if (!popup.root->IsActive()) continue;
    const auto panels = PanelsByDepth(*popup.root);
    for (auto& toggle : popup.root->AllBelow<Toggle>(true)) {
      // The remainder makes this repeatable: group 3 in the popup with 2000 becomes 2003, and at
      // the next call 2003 % 1000 is 3 again. Group 0 is left alone.
      if (toggle->group != 0) toggle->group = popup.groups + toggle->group % GROUPS;
    }
    // A box that has to end the waiting must stay above its mask.
    if (IsWaiting() && !panels.empty() && panels.front()->depth > WAITING_DEPTH) continue;
    SetDepth(popup.root, base + 1);
    firstDepth = base + 1;
    // One depth stays free between popups for the shade. If the first has two panels at DP_POP + 1
    // and + 2, the next begins at DP_POP + 4, and the shade fits in at + 3.
    base += static_cast<int>(panels.size()) + 1;
  }

  const Popup* dimming = TopDimming();
  _background->SetActive(dimming != nullptr);
  if (dimming) {
    _background->Get<Panel>()->depth = dimming->root->GetOrAdd<Panel>()->depth - 1;
    DisableSkipped(firstDepth);
  }
  std::vector<Ref<Object>> covered;
  for (const Popup* popup = _popupPanels.data(); dimming && popup != dimming; ++popup) covered.push_back(popup->root);
  OnTopAgain.Update(covered, TopPopup());
}

/// What has this name doesn't show through the shade.
void UIManager::DisableSkipped(int firstDepth) {
  for (auto& root : FindAllPanelRoot()) {
    if (root->depth >= firstDepth || root->GetObject().name != "5btSkip") continue;
    for (auto& panel : root->GetObject().AllBelow<Panel>()) {
      // The state is noted only the first time. `Arrange` may come here again while the panel is
      // already disabled, and noting that would keep it disabled after the last shade has gone.
      const bool isKnown =
          std::any_of(_popPanelState.begin(), _popPanelState.end(), [&](auto& state) { return state.first == panel; });
      if (!isKnown) _popPanelState.emplace_back(panel, panel->IsEnabled());
      panel->SetEnabled(false);
    }
  }
}

// While a shade remains, only the popup it belongs to and those over it are enabled, and the noted
// states are kept. Once there is none, each noted panel that still exists gets back the state it
// had before, and the list is emptied.
void UIManager::EnableAfterRemoval() {
  if (const Popup* dimming = TopDimming()) {
    for (const Popup* popup = dimming; popup != _popupPanels.data() + _popupPanels.size(); ++popup) {
      if (!popup->root) continue;
      for (auto& panel : popup->root->AllBelow<Panel>(true)) panel->SetEnabled(true);
    }
    return;
  }
  for (auto& [panel, wasEnabled] : std::exchange(_popPanelState, {})) {
    if (panel) panel->SetEnabled(wasEnabled);
  }
}

// Gaps and equal depths disappear: panels at 3, 7 and 7 that are put at 100 get 100, 101 and 102.
void UIManager::SetDepth(Ref<Object> panel, int depth) {
  for (auto& inner : PanelsByDepth(*panel)) inner->depth = depth++;
}

void UIManager::ResetBkgDepth(bool isExistBkg, int depth) {
  const auto panel = Instance()->_background->Get<Panel>();
  // The shade can only be lowered here; the next `Arrange` that finds a dimming popup sets its
  // depth anew.
  if (isExistBkg && depth < panel->depth) panel->depth = depth;
}

std::vector<Ref<Panel>> UIManager::FindAllPanelRoot() {
  std::vector<Ref<Panel>> panels;
  // The anchors are the children of the camera, and what stands on them is one level further down.
  // `PanelScene` is such a child itself, so it gives one panel for all that belongs to the scene.
  const auto camera = Instance()->_anchorCenter->Parent();
  for (auto& anchor : camera->Children()) {
    for (auto& root : anchor->Children()) {
      if (const auto panel = root->Below<Panel>()) panels.push_back(panel);
    }
  }
  return panels;
}

void UIManager::OptimizeLabelDepth(Ref<Object> root, int depth) {
  for (auto& label : root->AllBelow<Label>()) {
    // This gives four levels from `depth` up: 0 for plain text, 1 for the bold style, 2 for a font
    // with "Bold" in its name, and 3 for both.
    label->depth = depth + (label->FontName().find("Bold") != std::string::npos ? 2 : 0) + (label->IsBold() ? 1 : 0);
  }
}

void UIManager::ToggleSceneCamera(bool show) {
  if (const auto cameras = Instance()->_sceneCameraObj) SetCamerasEnabled(cameras, show);
}

// Flat panels, and panels of the scene.

Ref<Object> UIManager::AddFlatPanel(Ref<Object> anchor, std::string_view, std::string_view assetName) {
  const auto root = Open(assetName, anchor);
  if (root) OptimizeLabelDepth(root, PanelDepths::DP_BAR_LB);
  return root;
}

Ref<Object> UIManager::AddSceneUI(std::string_view bundleName, std::string_view assetName) {
  return AddFlatPanel(Instance()->_panelScene, bundleName, assetName);
}

void UIManager::RemoveFlatPanel(Ref<Object> panel) {
  if (panel) panel->Destroy();
}

void UIManager::RemoveSceneUI(Ref<Object> panel) { RemoveFlatPanel(panel); }
void UIManager::CollapsFlatPanel(Ref<Object> panel) { panel->SetActive(false); }
void UIManager::RestoreFlatPanel(Ref<Object> panel) { panel->SetActive(true); }

// The heads over units.

Ref<Object> UIManager::AllocateNamePanel() {
  UIManager& self = *Instance();
  // Heads in the pool may have been destroyed since they were handed back; those are dropped until
  // a living one turns up. Only when none is left does the sheet, made at the first need, add a
  // new head.
  while (!self._namePanelPool.empty()) {
    const auto head = self._namePanelPool.back();
    self._namePanelPool.pop_back();
    if (head) return head;
  }
  if (!self._panelActorHead) self._panelActorHead = Object::Create("panelActorHead", self._panelScene);
  return self._panelActorHead->GetOrAdd<ActorHeadSheet>()->AddHead();
}

// The head goes into the pool as it is. It may be handed back only once for each time it was given
// out, or two units would get the same one.
void UIManager::RecycleNamePane(Ref<Object> head) {
  if (head) Instance()->_namePanelPool.push_back(head);
}

void UIManager::ResetNamePanelDepth() {
  // Before the first head was needed there is no sheet, and nothing to choose.
  if (const auto& sheet = Instance()->_panelActorHead) sheet->Get<ActorHeadSheet>()->ChooseSoon();
}

}  // namespace kx
