/*
 * Places a framed text beside an object. Show writes the text first and measures the frame
 * afterwards, because the position depends on its size.
 */
#include "battlefield/detail/PanelActorDetail_Tooltips.hpp"

#include "app/device/SystemInfoConfig.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelActorDetail_Tooltips) {
  Bind<&Self::_background, &Self::_text>(type);
  BindOptional<&Self::offset>(type);
}

void PanelActorDetail_Tooltips::Show(const Ref<Object>& triggerObj, const std::string& text) {
  Screen& screen = World::Current().Service<Screen>();
  _background->GetObject().SetActive(true);
  _text->SetText(text);
  // Must come between the new text and Size, which would otherwise be that of the old layout.
  screen.Settle();
  const Vec2 size = _background->Size();
  const Rect trigger = BoundsOf(*triggerObj, UIManager::Instance()->GetObject(), false).value_or(Rect{});
  const float right = trigger.x + trigger.width;
  const float edge = screen.Width() / 2 - 2 * SystemInfoConfig::GetiPhoneXBangsSize().x;
  const float left = right + size.x <= edge ? right : trigger.x - size.x;
  // Aligns the tops of frame and trigger, but keeps the frame above the screen's lower edge.
  const float bottom = std::max(trigger.y + trigger.height - size.y, -Screen::HEIGHT / 2);
  _background->GetObject().SetWorldPosition(Vec3{left + size.x / 2, bottom + size.y / 2, 0} + offset);
}

}  // namespace kx
