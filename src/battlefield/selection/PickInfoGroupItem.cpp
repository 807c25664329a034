/*
 * Draws one group and turns touches on it into a new selection. A press copies the group shown,
 * drags add up the finger's way, and on release that copy goes to the remove callback if it was
 * pulled far enough. A click narrows the selection to those of the copy that are still selected.
 */
#include "battlefield/selection/PickInfoGroupItem.hpp"

#include "battlefield/command/Selector.hpp"
#include "battlefield/command/troops/CmdCombine.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/selection/PanelActorSelectInfo.hpp"
#include "engine/motion/tween.hpp"
#include "ui/relation_colors.hpp"

namespace kx {

COMPONENT(PickInfoGroupItem) { Bind<&Self::_headIcon, &Self::_numLabel>(type); }

void PickInfoGroupItem::InitData(const PickInfoGroup& info, Callback<const PickInfoGroup&> removefunc) {
  _Info = info;
  _RemovePickInfoGroup = std::move(removefunc);
  GetObject().Get<Widget>()->SetColor(relation_colors::GROUP[info.diplomacy]);
  _headIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(info.weaponType)));
  ShowCount();
  CmdCombineStatuChange(CmdCombine::GetIsActive());
}

void PickInfoGroupItem::ShowCount() { _numLabel->SetText(std::to_string(_Info.GetPickGroupSum())); }

void PickInfoGroupItem::CmdCombineStatuChange(bool statu) {
  GetObject().Get<TweenScale>()->SetEnabled(statu);
  // The pulse may stop halfway, so the size is put back by hand.
  if (!statu) GetObject().SetScale({1, 1, 1});
}

bool PickInfoGroupItem::IsPulledOut() const {
  constexpr float FAR_ENOUGH = 80;
  // Only the distance at the end counts: 90 up and 20 back leaves 70, which keeps the group.
  return std::abs(_movePos.y) >= FAR_ENOUGH;
}

void PickInfoGroupItem::OnPress(bool isDown) {
  // Has to be worked out before _movePos is cleared below.
  const bool isRemoved = !isDown && IsPulledOut();
  _movePos = {};
  _headIcon->SetAlpha(1);
  if (isDown) _pressed = _Info;
  // A copy, because the call fills this item anew.
  if (const auto remove = _RemovePickInfoGroup; isRemoved) remove(_pressed);
}

void PickInfoGroupItem::OnDrag(Vec2 delta) {
  _movePos += delta;
  _headIcon->SetAlpha(IsPulledOut() ? 0.25f : 1);
}

/// As far as those that he has pressed haven't fallen since.
void PickInfoGroupItem::OnClick() {
  const Picks& selected = Selector::Instance()->Selections();
  Picks picks = _pressed.pis;
  std::erase_if(picks, [&](auto& pick) { return std::ranges::count(selected, pick._id, &PickInfo::_id) == 0; });
  PanelActorSelectInfo::SelectOneByOne(std::move(picks));
}

}  // namespace kx
