/*
 * Shows what a finished drill has paid. The basic amounts and the picture come from the drill's
 * row, the additions from the server's reply, and the number and strength of the officers from the
 * item, which must still hold them.
 */
#include "officer/training/panelMilitaryTrainingGetReward.hpp"

#include "config/goods.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {
namespace {

/// Of a prize, by its quality.
std::string_view GetColor(int32_t quality) {
  constexpr std::string_view MARKS[] = {"[FFFFFF]", "[05df00]", "[33ccff]", "[cc66ff]", "[e3a500]"};
  // Qualities count from 1, so 3 takes the mark at index 2. Anything outside 1 to 5 falls back to
  // the first mark, which keeps the index in range.
  return MARKS[quality >= 1 && quality <= std::ssize(MARKS) ? quality - 1 : 0];
}

}  // namespace

COMPONENT(panelMilitaryTrainingGetReward) {
  Bind<&Self::m_Battle_Name, &Self::m_Officer_Num, &Self::m_Officer_Strength, &Self::m_Exp_Value, &Self::m_Gold_Num,
       &Self::m_Special_Name, &Self::m_Battle_Icon, &Self::m_Special_Icon, &Self::m_Special_Obj, &Self::OnCancel>(type);
}

void panelMilitaryTrainingGetReward::InitData(const panelMilitaryTrainingItem& drill,
                                              const lobby::protocol::drill::LobbyDrillRewardRes::Data& reward) {
  const path::MilitaryTraining& row = drill.Row();
  m_Battle_Name->SetText(row.name);
  m_Battle_Icon->SetTexture(panelMilitaryTrainingItem::PictureOf(row));
  m_Officer_Num->SetText(ToText(drill.Drill().drillOfficers.Size()));
  m_Officer_Strength->SetText(ToText(drill.Strength()));
  m_Exp_Value->SetText(Format("{0}[99FF00] +{1}", row.exp, reward.additiveExp));
  m_Gold_Num->SetText(Format("{0}[99FF00] +{1}", row.gold, reward.additiveGold));

  // The reply only tells whether there was a prize; which one it is stands in the row. Without a
  // prize, or without a row for it, the special part is hidden and its widgets stay untouched.
  const auto* goods = reward.goods ? ResourceLoader::ConfigSets().GetConfig<path::TGoods>().Get(row.goodsid) : nullptr;
  m_Special_Obj->SetActive(goods);
  if (!goods) return;
  m_Special_Icon->SetTexture(IconBundleManager::Get(*goods));
  m_Special_Name->SetText(std::string(GetColor(goods->quality)) + goods->name.Get());
}

void panelMilitaryTrainingGetReward::OnCancel() { ClosePopup(this); }

}  // namespace kx
