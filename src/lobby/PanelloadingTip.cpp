/*
 * Waits for the localization, then either shows one advice text and ends, or, once the config
 * tables are there, puts a randomly picked hint in the label every _showTime seconds.
 */
#include "lobby/PanelloadingTip.hpp"

#include "base/random.hpp"
#include "config/client.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(PanelloadingTip) {
  Bind<&Self::_Context>(type);
  BindOptional<&Self::_lbl_info>(type);
  Bind<&Self::_showTime>(type);
}

Task PanelloadingTip::ShowTips() {
  co_await Until(&Localization::IsReady);
  if (!ResourceLoader::HasConfigSets()) {
    (_lbl_info ? _lbl_info : _Context)->SetText(Localization::Get("LOGIN_Advice_view"));
    co_return;
  }
  const auto& tips = ResourceLoader::ConfigSets().GetConfig<path::TInputLoadingtip>();
  const auto count = static_cast<int32_t>(std::distance(tips.begin(), tips.end()));
  // The count is taken once, so an empty table ends the task here, and a filled one keeps it
  // looping.
  while (count > 0) {
    _Context->SetText(std::next(tips.begin(), Random::Main().Whole(0, count - 1))->content.Get());
    co_await Seconds(static_cast<float>(_showTime));
  }
}

}  // namespace kx
