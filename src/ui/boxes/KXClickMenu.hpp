#pragma once

#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "base/any.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The chosen entry of a click menu, with the caller's own data.
using KXClickMenuDelegate = Callback<const Any& /*userData*/, int /*btIndex*/>;

/// Things to do with a row of a list. An entry whose text goes on after a "_" leaves the menu open, so that it can lead
/// to a second column. `KXClickMenuContainer::DoModal` opens one.
class KXClickMenu : public Component {
  COMPONENT_CLASS(KXClickMenu);

 public:
  /// `pos` is relative to the container.
  void Init(KXClickMenuDelegate deleFunction, Any userData, const std::vector<std::string>& btStrs, Vec3 pos);
  /// Whom it is about, above the entries. It is empty at first.
  void SetTitle(const std::string& title);
  /// Only the first second column counts.
  void InitSecond(KXClickMenuDelegate deleFunction, Any userData, const std::vector<std::string>& btStrs);
  void Close() { Shrink(); }

 private:
  void InitBtn(const std::vector<std::string>& btStrs, const Ref<Grid>& grid);
  void OnEntry(Ref<Object> entry);
  void OnEntrySecond(Ref<Object> entry);
  void Choose(const Ref<Object>& entry, const KXClickMenuDelegate& delegate, const Any& userData);
  void Shrink();
  void OnFinished() { GetObject().Destroy(); }
  void Arrange();
  void KeepOnScreen();

  Ref<Widget> _itemTrans;
  Ref<Tween> _tweener;
  Ref<Label> _title;
  Ref<Grid> _grid, _gridSecond;
  Ref<Object> _second;
  Ref<Object> _button, _buttonSecond;

  Any _userData, _userDataSecond;
  KXClickMenuDelegate _delegate, _delegateSecond;
};

/// Stands on a panel whose rows have click menus.
class KXClickMenuContainer : public LatestInstance<KXClickMenuContainer> {
  COMPONENT_CLASS(KXClickMenuContainer);

 public:
  /// In the container of the panel `trans`, otherwise in the latest of the scene; none where there is neither.
  static Ref<KXClickMenu> DoModal(KXClickMenuDelegate deleFunction, Any userData,
                                  const std::vector<std::string>& btStrs, Vec3 pos, const Ref<Object>& trans);
  static void SecondMenu(KXClickMenuDelegate deleFunction, Any userData, const std::vector<std::string>& btStrs);

 private:
  static inline Ref<KXClickMenu> _menu;
};

}  // namespace kx
