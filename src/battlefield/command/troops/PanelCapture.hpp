#pragma once

#include <optional>

#include "app/kx.hpp"
#include "protocol/ls/globallist.hpp"
#include "ui/boxes/KXMessageBox.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class Actor;

/// Asks which of the player's armies is to capture a ruin, the nearest first, and tells him why when none can.
class PanelCapture : public Component {
  COMPONENT_CLASS(PanelCapture);

 public:
  /// Right after it was opened.
  void Init(const Ref<Actor>& a) { _actor = a; }

  void OnBtnClick_Select(Ref<Object> go);
  void OnBtnClick_Capture();
  void OnBtnClose();

 private:
  using GroupArmy = ls::protocol::globallist::GroupArmy;

  void Start() override;
  Task CloseWhenGone();
  void OnArmyListGroupArmyListRes(const ls::protocol::globallist::ArmyListGroupArmyListRes::Data& reply);
  void OnFillData(const Ref<Object>& line, const GroupArmy& army) const;
  Vec2 WayTo(const GroupArmy& army) const;

  void Explain(const MessageBoxText& box, std::function<void(int)> onAnswer = {});
  void TellWhatStands();
  void OfferToLookAt(const GroupArmy& loaded);
  void OfferGuides();

  Ref<Object> _window, _root;
  Ref<PanelScrollView> _scrollView;
  ShownList<GroupArmy> _armies;
  Ref<Actor> _actor;
  std::optional<MapObjId> _selected;
};

}  // namespace kx
