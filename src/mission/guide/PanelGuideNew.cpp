/*
 * Lays out one guide entry in screen units and keeps it on its targets. InitGuide stores the entry
 * and switches its parts on or off, and UpdatePosition places them, then and again from Late, so
 * that frame, covers and arrow follow controls that move. With a hand the tip takes no touches, so
 * the tip of such an entry isn't tapped away; without one, HideTip closes it and calls the stored
 * callback.
 */
#include "mission/guide/PanelGuideNew.hpp"

#include "analytics/HelpManager.hpp"
#include "mission/guide/controls.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

Vec3 OnScreen(Vec2 place) { return {place.x, place.y, 0}; }

/// The height that the entry asks for, unless the tip would hide what the hand points at there.
float TipHeight(const UIGuideData& data) {
  constexpr float SHIFT = 200, CLEARANCE = 150;
  const float wanted = data.pos == GuidePostion::Center ? 0 : data.pos == GuidePostion::Up ? SHIFT : -SHIFT;
  if (!data.hand) return wanted;
  // Heights count from the middle of the screen. With Up (200) and a target at 120 the gap is 80,
  // less than 150, so the tip goes to -200; with a target at -100 the gap is 300 and 200 stays.
  const float target = BoxOnScreen(*data.hand).Center().y;
  return std::abs(target - wanted) >= CLEARANCE ? wanted : target < 0 ? SHIFT : -SHIFT;
}

}  // namespace

COMPONENT(PanelGuideNew) {
  Bind<&Self::_screen, &Self::m_BackTransform, &Self::_focus, &Self::m_panel_HandMotion, &Self::m_CoverLayer,
       &Self::_covers, &Self::_tip, &Self::_tipHint, &Self::_tipLabel, &Self::_faqLabel, &Self::_area, &Self::_arrow,
       &Self::HideTip, &Self::FAQClick>(type);
}

Ref<PanelGuideNew> PanelGuideNew::Create(const Ref<Object>& host) {
  return UIManager::AddFlatPanel(host, "Panels", "panelGuideNew")->Get<PanelGuideNew>();
}

void PanelGuideNew::InitGuide(const UIGuideData& data, bool isForce, Callback<> onTipRead) {
  _data = data;
  _onTipRead = std::move(onTipRead);
  m_BackTransform->SetActive(static_cast<bool>(data.hand));
  m_CoverLayer->SetActive(data.hand && isForce);
  for (const auto& cover : _covers) cover->SetAlpha(data.shade);
  if (data.hand) m_panel_HandMotion->play(data.handType);

  _area->GetObject().SetActive(static_cast<bool>(data.area));
  _area->SetSize({static_cast<float>(data.areaWidth), static_cast<float>(data.areaHeight)});
  _tip->SetActive(!data.description.empty());
  if (!data.description.empty()) ShowTip();
  UpdatePosition();
}

/// With a hand, the tip lets touches through, since it may lie over the hand's target.
void PanelGuideNew::ShowTip() {
  _tipLabel->SetText(Localization::Get(_data.description));
  _faqLabel->GetObject().SetActive(!_data.faqLabel.empty());
  if (!_data.faqLabel.empty()) _faqLabel->SetText(Localization::Get(_data.faqLabel));
  _tipHint->SetActive(!_data.hand);
  for (const auto& area : _tip->AllBelow<TouchArea>(true)) area->SetEnabled(!_data.hand);
}

void PanelGuideNew::UpdatePosition() {
  constexpr float ROOM_AROUND = 6;
  const Vec3 scale = GetObject().WorldScale();
  // A host scaled to zero would make the division below infinite.
  if (scale.x == 0 || scale.y == 0) return;
  // Undoes the host's scale: under one of 0.5 the factor is 2, so a unit in here stays a unit on
  // the screen.
  _screen->SetScale({1 / scale.x, 1 / scale.y, 1});
  _screen->SetWorldPosition({});
  _tip->SetPosition({0, TipHeight(_data), 0});

  if (_data.hand) {
    const Rect box = BoxOnScreen(*_data.hand);
    const Rect hole = WithMargin(box, ROOM_AROUND);
    m_BackTransform->SetPosition(OnScreen(box.Center()) + _data.areaOffset);
    if (_focus->Size() != hole.Size()) _focus->SetSize(hole.Size());
    CoverAllBut(hole, _covers);
  }
  if (_data.area) {
    const bool isBelow = _data.arrowPos == ArrowPostion::Down;
    _area->GetObject().SetPosition(OnScreen(BoxOnScreen(*_data.area).Center()) + _data.areaOffset);
    // On the edge of the area: for a height of 100, 50 above its centre, or 50 below and turned
    // round for Down.
    _arrow->SetPosition(_area->GetObject().Position() + Vec3{0, _area->Height() / (isBelow ? -2 : 2), 0});
    _arrow->SetEulerAngles({0, 0, isBelow ? 180.0f : 0.0f});
  }
  _arrow->SetActive(static_cast<bool>(_data.area));
}

bool PanelGuideNew::DismissTip() {
  if (_data.hand || !_tip->IsActive()) return false;
  HideTip();
  return true;
}

void PanelGuideNew::HideTip() {
  // Hidden before the callback, which may begin the next entry: hiding afterwards would close that
  // one's tip.
  _tip->SetActive(false);
  _onTipRead();
}

void PanelGuideNew::FAQClick() {
  if (_data.faqID > 0) HelpManager::ShowSingleFAQ(_data.faqID);
}

}  // namespace kx
