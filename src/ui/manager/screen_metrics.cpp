// The part of the panel manager that knows the screen and how numbers are written.

#include <cmath>

#include "app/device/SystemInfoConfig.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "engine/device/device.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

Screen& TheScreen() { return World::Current().Service<Screen>(); }
float Aspect() { return TheScreen().Width() / Screen::HEIGHT; }

}  // namespace

float UIManager::VexoScale() { return TheScreen().UnitsPerPixel(); }
float UIManager::WidthScale() { return TheScreen().Width() / NORMAL_WIDTH; }
// A ratio of exactly 1.5 isn't wide yet. 16:10 is wide but doesn't pass is1366 below, while 16:9
// passes both.
bool UIManager::isWideScreen() { return Aspect() > 1.5f; }
bool UIManager::is1366() { return Aspect() > 1.7f; }

// Compares the screen's height in inches: 1080 pixels at 400 dpi are 2.7, which is small. A dpi of
// 1 or less counts as unknown and never as small.
bool UIManager::IsMinScreen() {
  const int dpi = World::Current().Service<Device>().info.dpi;
  const float pixels = Screen::HEIGHT / VexoScale();
  return dpi > 1 && pixels / static_cast<float>(dpi) < 3.5f;
}

// The notch is taken off twice, once for each side. Without one, a scale of 1.2 turns 100 into
// 120.
float UIManager::GetWideScaleWidth(float width) {
  const float notch = SystemInfoConfig::GetiPhoneXBangsSize().x;
  return (WidthScale() - 2 * notch / NORMAL_WIDTH) * width;
}

// Scales whatever values it finds, so a second call scales them again. Positions go by the notch's
// size, widths by a fixed deduction.
void UIManager::CheckTransWidth(Ref<Object> object) {
  if (!object) return;
  const Vec3 place = object->Position();
  object->SetPosition({GetWideScaleWidth(place.x), place.y, place.z});

  const float scale = WidthScale() - (SystemInfoConfig::IsiPhoneX() ? 0.12f : 0);
  const auto widen = [&](Widget& widget) { widget.SetWidth(std::trunc(scale * widget.Width())); };
  if (const auto sprite = object->Get<SpriteWidget>()) {
    const std::string& name = sprite->SpriteName();
    // Portraits and square sprites keep their width, as widening would distort them.
    const bool isHead = name.find("role") != std::string::npos || name.find("officer") != std::string::npos;
    if (!isHead && sprite->Width() != sprite->Height()) widen(*sprite);
  }
  if (const auto label = object->Get<Label>()) widen(*label);
  if (const auto area = object->Get<TouchArea>()) area->size.x *= scale;
  if (const auto panel = object->Get<Panel>(); panel && panel->clipping != Clipping::None) ResetClipPanelWidth(panel);
}

void UIManager::ResetClipPanelWidth(Ref<Panel> panel) {
  if (panel && isWideScreen()) panel->clipSize.x = GetWideScaleWidth(panel->clipSize.x);
}

// Reaches the object and its direct children, but nothing deeper.
void UIManager::ResetObjectWidthAndPos(Ref<Object> object, bool isChangeChild) {
  if (!object || !isWideScreen()) return;
  CheckTransWidth(object);
  if (!isChangeChild) return;
  for (auto& child : object->Children()) CheckTransWidth(child);
}

// Numbers.

std::string UIManager::ChangeNumToFormatText(int32_t num) {
  const std::string digits = std::to_string(num);
  // Counts characters, so a minus sign takes one of the six.
  if (digits.size() <= 6) return digits;
  // Whole groups of three digits below the leading ones: 1234567 has 2, is divided by a million,
  // cut to five characters and becomes 1.234M.
  const size_t powers = (digits.size() - 1) / 3;
  std::string text = Format("{0}", static_cast<float>(num) / std::pow(10.0f, static_cast<float>(powers * 3)));
  text.resize(std::min<size_t>(text.size(), 5));
  // Zeros go only after a decimal point; otherwise 100M would shrink to 1M.
  if (text.find('.') != std::string::npos) {
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
  }
  return text + (powers == 2 ? "M" : "G");
}

int32_t UIManager::LogicPosToUIPos(float length) { return ToInt(length / 100); }
int32_t UIManager::UIPosToLogicPos(int32_t length) { return length * 100; }

}  // namespace kx
