/*
 * Chooses the effects that get an icon and runs such an icon. Listed pairs each effect with its
 * table row, SetBuff keeps the pair, and OnPress takes the text of the tooltip from it. A press
 * does nothing until both _tip and a row are set.
 */
#include "battlefield/detail/PanelActorDetailBuff.hpp"

#include "base/format.hpp"
#include "battlefield/detail/PanelActorDetail_Tooltips.hpp"
#include "config/combat.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

std::vector<BuffInfo> BuffInfo::Listed(const List<PNBuff>& buffs) {
  std::vector<BuffInfo> listed;
  for (const PNBuff& buff : buffs) {
    const path::Buff* row = ResourceLoader::ConfigSets().GetConfig<path::TBuff>().Get(buff.buffId);
    if (row && !buff.ProtectsCity()) listed.push_back({buff, row});
  }
  return listed;
}

COMPONENT(PanelActorDetailBuff) { Bind<&Self::_tex, &Self::_leftTimeLabel>(type); }

void PanelActorDetailBuff::SetBuff(const BuffInfo& buffInfo, bool needShowTime) {
  _buffInfo = buffInfo;
  // The row is read unchecked, which holds for entries from Listed, as it drops effects without
  // one.
  _tex->SetTexture(ResourceLoader::LoadTexture("icon_policy", buffInfo._protoBuff->icon.Get()));
  if (!needShowTime) return;
  // Ends a countdown from an earlier call, because the endless case below starts none that could
  // replace it.
  Countdown::Stop(_leftTimeLabel);
  if (buffInfo._pnBuff.lifetime <= 0) return _leftTimeLabel->SetText("∞");
  // Rounds up to whole seconds: 1 ms gives (1 + 999) / 1000 = 1, and the text goes empty only at
  // 0.
  Countdown::Start(_leftTimeLabel, static_cast<double>(buffInfo._pnBuff.lifetime), {}, [](int64_t milliseconds) {
    return milliseconds > 0 ? UtilityTools::SetTimeText((milliseconds + 999) / 1000) : "";
  });
}

void PanelActorDetailBuff::OnPress(bool isDown) {
  const path::Buff* buff = _buffInfo._protoBuff;
  if (!_tip || !buff) return;
  if (!isDown) return _tip->Hide();
  _tip->Show(&GetObject(), Format("[fdf8d2]{0}[-]\n[ffffff]{1}[-]", buff->name, buff->explain));
}

}  // namespace kx
