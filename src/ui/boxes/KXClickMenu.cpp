/*
 * Builds a menu of one or two columns from a list of texts and reports the index of the chosen
 * row. The container creates the menu and keeps it in a static reference, through which SecondMenu
 * can add a column later. Both columns go through Choose, each with its own delegate and data. An
 * ordinary entry plays the menu's tween backwards, and the menu is destroyed when that ends.
 */
#include "ui/boxes/KXClickMenu.hpp"

#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(KXClickMenu) {
  Bind<&Self::_itemTrans, &Self::_title, &Self::_grid, &Self::_gridSecond, &Self::_second, &Self::_button,
       &Self::_buttonSecond, &Self::OnEntry, &Self::OnEntrySecond, &Self::OnFinished, &Self::Close>(type);
}

void KXClickMenu::Init(KXClickMenuDelegate deleFunction, Any userData, const std::vector<std::string>& btStrs,
                       Vec3 pos) {
  _delegate = std::move(deleFunction);
  _userData = std::move(userData);
  UIManager::SetDepth(&GetObject(), UIManager::BOX_DEPTH);
  _tweener = _itemTrans->GetObject().Get<Tween>();
  // InitSecond takes an active second column as already filled, so it has to start hidden.
  _second->SetActive(false);
  // The place must be set before InitBtn, which ends by fitting the menu to the screen from there.
  GetObject().SetPosition(pos);
  InitBtn(btStrs, _grid);
}

void KXClickMenu::SetTitle(const std::string& title) {
  _title->SetText(title);
  _title->GetObject().SetActive(true);
  Arrange();
}

void KXClickMenu::InitSecond(KXClickMenuDelegate deleFunction, Any userData, const std::vector<std::string>& btStrs) {
  if (_second->IsActiveSelf()) return;
  _delegateSecond = std::move(deleFunction);
  _userDataSecond = std::move(userData);
  _second->SetActive(true);
  InitBtn(btStrs, _gridSecond);
}

void KXClickMenu::InitBtn(const std::vector<std::string>& btStrs, const Ref<Grid>& grid) {
  FillRows(grid, grid == _grid ? _button : _buttonSecond, btStrs,
           [](const Ref<Object>& entry, const std::string& text) {
             // "More_x" shows "More" with the primary skin. Without a mark, find gives npos and
             // substr keeps the whole text.
             const size_t mark = text.find('_');
             entry->Below<Label>()->SetText(text.substr(0, mark));
             entry->Get<Button>()->SetSkin(mark == std::string::npos ? "button" : "button.primary");
           });
  Arrange();
}

void KXClickMenu::Arrange() {
  _itemTrans->MakeNatural();
  _itemTrans->Arrange();
  KeepOnScreen();
}

/// Opens to the right and down from its place, as far as the screen has room there.
void KXClickMenu::KeepOnScreen() {
  Object& body = _itemTrans->GetObject();
  const Vec2 size = _itemTrans->Size();
  // Starts again from the menu's own place, so that repeated calls do not add up. A body of 200 by
  // 100 gets its centre at (100, -50).
  body.SetPosition({size.x / 2, -size.y / 2, 0});
  const Vec3 at = body.WorldPosition();
  // How far the centre may lie from the middle of the screen: a width of 1000 and a body of 200
  // allow 400 to either side.
  const Vec2 most = {(World::Current().Service<Screen>().Width() - size.x) / 2, (Screen::HEIGHT - size.y) / 2};
  // For a body larger than the screen the limit is negative, and std::max keeps the upper bound
  // from falling below the lower one, as std::clamp requires. A body of 1100 on a width of 1000 is
  // then held at x = 50, with its left edge on the screen's.
  body.SetWorldPosition({std::clamp(at.x, -most.x, std::max(most.x, -most.x)),
                         std::clamp(at.y, -most.y, std::max(most.y, -most.y)), at.z});
}

void KXClickMenu::OnEntry(Ref<Object> entry) { Choose(entry, _delegate, _userData); }
void KXClickMenu::OnEntrySecond(Ref<Object> entry) { Choose(entry, _delegateSecond, _userDataSecond); }

void KXClickMenu::Choose(const Ref<Object>& entry, const KXClickMenuDelegate& delegate, const Any& userData) {
  const auto index = RowOf(entry);
  if (!index || _tweener->IsEnabled()) return;  // it is closing already
  // The skin given in InitBtn is the only record that an entry leads further, so both places must
  // use the same name.
  const bool staysOpen = entry->Get<Button>()->SkinName() == "button.primary";
  if (!staysOpen) Shrink();
  // The delegate is called through a copy, because the callback may open another menu, which
  // destroys the one holding the original.
  Guard("menu", [&, chosen = delegate] { chosen(userData, static_cast<int>(*index)); });
}

void KXClickMenu::Shrink() {
  _tweener->finishTarget = &GetObject();
  // The method is found by name, so this text has to match the method bound above.
  _tweener->finishMethod = "OnFinished";
  _tweener->PlayReverse();
}

COMPONENT(KXClickMenuContainer) {}

Ref<KXClickMenu> KXClickMenuContainer::DoModal(KXClickMenuDelegate deleFunction, Any userData,
                                               const std::vector<std::string>& btStrs, Vec3 pos,
                                               const Ref<Object>& trans) {
  Ref<KXClickMenuContainer> container;
  // The search goes down from trans first, then to the latest instance; a container above trans is
  // tried only when there is no instance.
  if (trans) container = trans->Below<KXClickMenuContainer>();
  if (!container) container = Instance();
  if (!container && trans) container = trans->Above<KXClickMenuContainer>(true);
  if (!container) return {};
  // One menu is open at a time, across all containers, since the reference is static.
  if (_menu) _menu->GetObject().Destroy();
  _menu = Open("panelClickMenu", &container->GetObject())->Get<KXClickMenu>();
  _menu->Init(std::move(deleFunction), std::move(userData), btStrs, pos);
  return _menu;
}

void KXClickMenuContainer::SecondMenu(KXClickMenuDelegate deleFunction, Any userData,
                                      const std::vector<std::string>& btStrs) {
  if (_menu) _menu->InitSecond(std::move(deleFunction), std::move(userData), btStrs);
}

}  // namespace kx
