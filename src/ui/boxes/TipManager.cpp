/*
 * Shows one shared bubble with an explanation beside a given point. ShowTips makes the bubble on
 * first use, then refills and moves it; Late hides it at the next touch, and it stays in the scene
 * for reuse. UITip connects a button's click to ShowTips.
 */
#include "ui/boxes/TipManager.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/numbers.hpp"
#include "base/text.hpp"
#include "engine/input/input.hpp"
#include "resources/Localization.hpp"
#include "store/vip/VipBonus.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/StandBeside.hpp"

namespace kx {
namespace {

constexpr const char* CRYSTALS = "Tip_CryStal";

/// The text names the usual limit as "@100@".
std::string RaiseLimit(const std::string& text, int bonus) {
  // If there is one mark or none, both searches give the same result, and first < last fails.
  const size_t first = text.find('@'), last = text.rfind('@');
  const auto limit = first < last ? TryParse<int>(text.substr(first + 1, last - first - 1)) : std::nullopt;
  if (bonus < 1 || !limit) return Replace(text, "@", "");
  return text.substr(0, first) + "[66CC00]" + std::to_string(*limit + bonus) + "[-]" + text.substr(last + 1);
}

}  // namespace

COMPONENT(TipManager) { Bind<&Self::_value>(type); }

void TipManager::ShowTips(std::string_view key, const Vec3& worldPosition) {
  if (!Instance()) {
    const auto bubble = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelTip");
    bubble->Get<Panel>()->depth = UIManager::TIP_DEPTH;
  }
  TipManager& self = *Instance();
  self.GetObject().SetActive(true);
  self._pressFrame = World::Current().FrameCount();
  const std::string text = Localization::Get(key);
  self._value->SetText(key == CRYSTALS ? RaiseLimit(text, VipPrivileges().crystalPlusNum) : text);
  StandBeside(self.GetObject().Get<Widget>(), worldPosition);
}

void TipManager::Late() {
  World& world = World::Current();
  // The touch that opened the bubble may still count as new in this frame and would hide it at
  // once.
  if (world.FrameCount() == _pressFrame) return;
  for (const Touch& touch : world.Service<Input>().Touches()) {
    if (touch.wentDown) return GetObject().SetActive(false);
  }
}

COMPONENT(UITip) { Bind<&Self::key>(type); }

void UITip::Start() {
  // The flag is read once, at the start; a button that finds it set gets no handler for its tip.
  if (!GameLobbyManager::RoleData.isCheckServer) GetObject().Get<Button>()->onClick.Add(this, &UITip::Show);
}

}  // namespace kx
