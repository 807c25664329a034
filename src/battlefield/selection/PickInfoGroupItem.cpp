#include "battlefield/selection/PickInfoGroupItem.hpp"

#include "battlefield/command/troops/CmdCombine.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/selection/PanelActorSelectInfo.hpp"
#include "engine/motion/tween.hpp"

namespace kx {

namespace {

Color PickGroupColor(DiplomacyType relation) {
  switch (relation) {
    case DiplomacyType::Owner:
      return {0.2f, 0.4f, 0.8f};
    case DiplomacyType::Friend:
      return {0.4f, 0.6039216f, 0.2f};
    case DiplomacyType::Neutral:
      return {1, 0.8f, 0.4f};
    default:
      return {0.6f, 0.2f, 0.2f};
  }
}

}  // namespace

COMPONENT(PickInfoGroupItem) { Bind<&Self::_headIcon, &Self::_numLabel>(type); }

void PickInfoGroupItem::InitData(const PickInfoGroup& info, Callback<> removefunc) {
  _Info = info;
  _RemovePickInfoGroup = std::move(removefunc);
  GetObject().Get<Widget>()->SetColor(PickGroupColor(info.diplomacy));
  _headIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(info.weaponType)));
  ShowCount();
  CmdCombineStatuChange(CmdCombine::GetIsActive());
}

void PickInfoGroupItem::ShowCount() { _numLabel->SetText(std::to_string(_Info.GetPickGroupSum())); }

void PickInfoGroupItem::CmdCombineStatuChange(bool statu) {
  GetObject().Get<TweenScale>()->SetEnabled(statu);
  if (!statu) GetObject().SetScale({1, 1, 1});
}

bool PickInfoGroupItem::IsPulledOut() const {
  constexpr float FAR_ENOUGH = 80;
  return std::abs(_movePos.y) >= FAR_ENOUGH;
}

void PickInfoGroupItem::OnPress(bool isDown) {
  const bool isRemoved = !isDown && IsPulledOut();
  _movePos = {};
  _headIcon->SetAlpha(1);
  // A copy, because the call fills this item anew.
  if (const Callback<> remove = _RemovePickInfoGroup; isRemoved) remove();
}

void PickInfoGroupItem::OnDrag(Vec2 delta) {
  _movePos += delta;
  _headIcon->SetAlpha(IsPulledOut() ? 0.25f : 1);
}

void PickInfoGroupItem::OnClick() { PanelActorSelectInfo::SelectOneByOne(_Info.pis); }

}  // namespace kx
