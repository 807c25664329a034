/*
 * Fills the rows of the situation window's lists from data that the caller hands over. Rank and
 * newbie rows take their background from their index in the list. Reward slots are filtered in
 * Fill before InitData looks their goods up. The waiting sign is animated by a coroutine that
 * takes one step a frame.
 */
#include "battlefield/targets/situation_rows.hpp"

#include <fmt/ranges.h>

#include "battlefield/targets/BattleRankRewardInfo.hpp"
#include "mission/ExtMission.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(panelSituationDescItem) { Bind<&Self::_label>(type); }
COMPONENT(panelSituationRankItem) { Bind<&Self::_title, &Self::_wideItem, &Self::_grid, &Self::_item>(type); }
COMPONENT(panelSituationNewbieItem) {
  Bind<&Self::_missionLabel, &Self::_aboutLabel, &Self::_percentLabel, &Self::_mark>(type);
}
COMPONENT(panelSituationRewardItem) { Bind<&Self::_icon, &Self::_num>(type); }
COMPONENT(panelSitiuation_WaitingTime) { Bind<&Self::fSpeed, &Self::Play>(type); }

// Indexes start at 0, so the first, third and fifth row get "row.odd".
static const char* StripeOf(size_t index) { return index % 2 == 0 ? "row.odd" : "row"; }

void panelSituationRankItem::InitData(const BattleRankRewardInfo& info, size_t index, bool isMine) {
  GetObject().Get<SpriteWidget>()->SetSkin(isMine ? "row.on" : StripeOf(index));
  _title->SetText(info.GetTitle());
  constexpr size_t MOST_IN_A_LINE = 3;
  const std::vector<std::string> rewards = info.GetRewards();
  // Up to three rewards share a line, with two spaces between them; from four on each has its own
  // line.
  _wideItem->SetText(fmt::to_string(fmt::join(rewards, rewards.size() > MOST_IN_A_LINE ? "\n" : "  ")));
  // No wider than the rewards need: two give two columns, five give three and a second line.
  _grid->perLine = static_cast<int>(std::min(rewards.size(), MOST_IN_A_LINE));
  PanelPart_Good::Fill(_grid, _item, info._rewards);
  // Has to come after the text and the grid are filled, since both decide the height.
  _grid->GetObject().Get<Widget>()->Changed();  // the row is as high as all lines
}

void panelSituationNewbieItem::InitData(const ExtMission& mission, size_t index) {
  const bool complete = mission.IsFinished();
  const Color color = Style::GetColor(complete ? "good" : "text");
  GetObject().Get<SpriteWidget>()->SetSkin(StripeOf(index));
  _missionLabel->SetText(mission.GetDes());
  _aboutLabel->SetText(mission.Proto().misDesc);
  _missionLabel->SetColor(color);
  _percentLabel->SetText("(" + mission.GetPercent() + ")");
  _percentLabel->SetColor(color);
  _mark->SetSprite(complete ? "checkbox.on" : "checkbox");
}

void panelSituationRewardItem::Fill(const Ref<Object>& row, const Ref<Object>& item, const std::vector<int32_t>& goods,
                                    const Map<int32_t, int32_t>& rewards) {
  std::vector<int32_t> known = goods;
  // InitData dereferences the goods and At reads the count, so ids that lack either must be gone
  // before the slots are made.
  std::erase_if(known, [&](int32_t id) { return !GoodsManager::GetGoods(id) || !rewards.Contains(id); });
  FillRows<panelSituationRewardItem>(row, item, known,
                                     [&](auto& slot, int32_t id) { slot.InitData(id, rewards.At(id)); });
}

void panelSituationRewardItem::InitData(int32_t id, int32_t count) {
  // The id must be one that GoodsManager knows, as Fill makes sure of; the result is dereferenced
  // unchecked.
  _icon->SetData(*GoodsManager::GetGoods(id), count, true);
  // A count of 0 is shown as "--" and not as a number.
  _num->SetText(count == 0 ? "--" : std::to_string(count));
}

Task panelSitiuation_WaitingTime::Turn() {
  // With the default speed the angles run 1, 13, 25 and so on up to 349, which takes 30 frames.
  // fSpeed has to be above 0, or the loop doesn't end.
  for (float angle = 1; angle < 360; angle += fSpeed) {
    GetObject().SetEulerAngles({0, 0, -angle});
    co_await NextFrame();
  }
  // The last step stops short of the full circle, so the rotation is reset here.
  GetObject().SetRotation({});
}

}  // namespace kx
