/*
 * Shows the strongest officer and how a role's officers spread over the qualities.
 * `UpdateOfficerNumMap` builds one list of counts with running sums, from which it fills the
 * legend and then, in reverse, the ring.
 */
#include "lobby/role/pages/PanelCharacterInfoSub2.hpp"

#include "config/officer.hpp"
#include "protocol/lobby/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(PanelCharacterInfoSub2) {
  Bind<&Self::_name, &Self::_enhance, &Self::_topPower, &Self::_totalPower, &Self::_type, &Self::_quality, &Self::_icon,
       &Self::_circle, &Self::_slice, &Self::_guid, &Self::_blank>(type);
}

void PanelCharacterInfoSub2::UpdateInfo(const Any& data) {
  using lobby::protocol::role::OfficerInfoBean;
  if (!data.Is<OfficerInfoBean>()) return;
  const auto& bean = data.As<OfficerInfoBean>();
  // An officer that the table lacks leaves the former name, icon and signs in place, while the
  // powers and the ring below are still brought up to date.
  if (const auto* top = ResourceLoader::ConfigSets().GetConfig<path::TOfficer>().officerMap.Find(bean.topOfficerId)) {
    _name->SetText(top->name);
    _enhance->SetText(Format("+{0}", bean.topOfficereEnhanceLevel));
    for (const auto& label : {_name, _enhance}) label->SetColor(UIManager::GetQualityColorRGB(top->quality));
    // Any service type other than 1 and 2 counts as air.
    _type->SetSprite(top->serviceType == 1 ? "army_type" : top->serviceType == 2 ? "navy_type" : "air_type");
    _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, top->icon.Stored() + "_b"));
    _quality->SetSprite(Format("quality_{0}", top->quality));
  }
  _topPower->SetText(std::to_string(bean.topOfficerPower));
  _totalPower->SetText(std::to_string(bean.officerTotalPower));
  UpdateOfficerNumMap(bean.officerNumInfo);
}

/// Each slice reaches from the ring's start to its own end, so the earlier ones have to lie on top.
void PanelCharacterInfoSub2::UpdateOfficerNumMap(const Map<int32_t, int32_t>& counts) {
  // `end` is the sum of all counts up to and including this one, which is where the slice stops.
  struct Share {
    Color color;
    int32_t count, end;
  };
  std::vector<Share> shares;
  int32_t total = 0;
  // Counts of 2, 3 and 5 get the ends 2, 5 and 10, and `total` is 10 after the loop.
  for (const auto& [quality, count] : counts)
    shares.push_back({UIManager::GetQualityColorRGB(quality), count, total += count});

  FillRows(_guid, _blank, shares, [](const Ref<Object>& row, const Share& share) {
    row->Find("mark")->Get<SpriteWidget>()->SetColor(share.color);
    row->Find("num")->Get<Label>()->SetText(std::to_string(share.count));
  });
  // Comes after the legend, which keeps the map's order. With the counts above the ring is filled
  // to 1, then 0.5, then 0.2, so the visible parts are 0.5, 0.3 and 0.2. Unreversed, the full
  // slice would cover the others.
  std::ranges::reverse(shares);
  FillRows<SpriteWidget>(_circle, _slice, shares, [total](SpriteWidget& slice, const Share& share) {
    slice.SetColor(share.color);
    slice.fillShape = FillShape::Radial;
    slice.isFillInverted = true;
    slice.fillAmount = ShareOf(share.end, total);
  });
}

}  // namespace kx
