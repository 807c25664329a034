/*
 * Draws one drill and follows it from unstarted through drilling to done. `InitData` stores the
 * drill, its row and the time left, then hands over to `SetAllOfficerData` for the slots and
 * rewards and to `SetTrainBtnStatus` for the button and the countdown. Those two are also called
 * alone later, when officers change or the state moves on, and both rely on the row that
 * `InitData` has set.
 */
#include "officer/training/panelMilitaryTrainingItem.hpp"

#include <ranges>

#include "app/session/GameLobbyManager.hpp"
#include "config/officer_rules.hpp"
#include "officer/PanelPart_Officer.hpp"
#include "officer/staff/OfficerPurse.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(panelMilitaryTrainingItem) {
  Bind<&Self::m_TrainName, &Self::m_level, &Self::m_Time, &Self::m_Reward_1, &Self::m_Reward_2, &Self::m_Reward_3,
       &Self::m_Strength, &Self::m_Officer_Num, &Self::m_BtnLabel, &Self::m_train_icon, &Self::m_Reward_icon_3,
       &Self::m_Background, &Self::m_Btn_Obj, &Self::m_Slots, &Self::m_OfficerItem, &Self::m_Bottom_Obj,
       &Self::m_DoneMark, &Self::m_Underway>(type);
}

const path::MilitaryTraining* panelMilitaryTrainingItem::RowOfDrill(int32_t drillId) {
  return ResourceLoader::ConfigSets()._configMilitaryTraining.Get(drillId);
}

TexturePtr panelMilitaryTrainingItem::PictureOf(const path::MilitaryTraining& row) {
  return IconBundleManager::Get(IconBundleType::icon_campaign, row.icon.Stored() + "_b");
}

std::string panelMilitaryTrainingItem::TimeText(int64_t seconds) {
  const auto part = [](int64_t count, const char* unit) { return std::to_string(count) + Localization::Get(unit); };
  if (seconds <= 0) return "0";
  if (seconds < 60) return part(seconds, "CN_TIME_S");
  if (seconds < 3600) return part(seconds / 60, "CN_TIME_M") + part(seconds % 60, "CN_TIME_S");
  // From an hour up the seconds are dropped: 3725 gives 1 hour and 62 % 60 = 2 minutes, and the
  // last 5 seconds don't show.
  return part(seconds / 3600, "CN_TIME_H") + part(seconds / 60 % 60, "CN_TIME_M");
}

void panelMilitaryTrainingItem::InitData(const DrillInfo& drill) {
  _drill = drill;
  m_stData = RowOfDrill(drill.modelId);
  // An unstarted drill with no time left shows its whole duration, which the row has in minutes.
  // Otherwise the milliseconds are rounded up to seconds, so 1500 becomes 2, and 1 still counts as
  // 1.
  const bool isWhole = drill.restTime == 0 && drill.state == DrillInfo::UnStarted;
  m_time = isWhole ? int64_t{Row().time} * 60 : (drill.restTime + 999) / 1000;

  m_TrainName->SetText(Row().name);
  m_train_icon->SetTexture(PictureOf(Row()));
  m_level->SetText(Format(Localization::Get("MILITARYTRAINING_LEVELS"), Row().minlevel, Row().maxlevel));
  m_level->SetColor(Style::GetColor(GameLobbyManager::RoleData.level < Row().minlevel ? "danger" : "text-dim"));
  OfficerPurse::ShowGoodsIcon(*m_Reward_icon_3, Row().goodsid);
  // A countdown that still runs from an earlier call would write over the new text.
  Countdown::Stop(m_Time);
  m_Time->SetText(TimeText(m_time));
  SetAllOfficerData(drill.drillOfficers);
  SetTrainBtnStatus(drill.state);
}

// The officers must be stored first, because `Strength` and the bonus texts below are worked out
// from `_drill`.
void panelMilitaryTrainingItem::SetAllOfficerData(const List<lobby::protocol::drill::DrillOfficer>& officers) {
  constexpr int32_t SLOTS = 5;
  _drill.drillOfficers = officers;
  // Draws five slots at most, and none for a negative number. With a `maxofficernum` of 7 there
  // are five slots, while the count below still says 7.
  const auto slots = std::views::iota(0, std::clamp(Row().maxofficernum, 0, SLOTS));
  FillRows(m_Slots, m_OfficerItem, slots, [&](const Ref<Object>& slot, int32_t index) {
    // Slots beyond the officers get the model 0.
    slot->Below<PanelPart_Officer>(true)->SetData(index < std::ssize(officers) ? officers[index].modelId : 0);
  });
  m_Officer_Num->SetText(Format("{0}/{1}", officers.Size(), Row().maxofficernum));
  m_Strength->SetText(ToText(Strength()));
  m_Reward_1->SetText(ToText(Row().exp) + GetFormulaResult(static_cast<float>(Row().exp)));
  m_Reward_2->SetText(ToText(Row().gold) + GetFormulaResult(static_cast<float>(Row().gold)));
  m_Reward_3->SetText(Format("{0}%{1}%", Row().goodsrate, GetFormulaResult(Row().goodsrate)));
}

int32_t panelMilitaryTrainingItem::Strength() const {
  int32_t sum = 0;
  for (const auto& officer : _drill.drillOfficers) sum += officer.power;
  return sum;
}

// The bonus is a range that depends on the row, the reward and the summed power of the officers. A
// range of 10 to 20 is written as "+10~20" behind a colour mark.
std::string panelMilitaryTrainingItem::GetFormulaResult(float reward) const {
  const auto [least, most] = TrainingBonus(Row(), reward, Strength());
  return Format("[99FF00] +{0}~{1}", least, most);
}

// A state out of range is logged and leaves the item as it was. While drilling, the button and the
// bottom part are hidden, so the drill can't be started twice from here.
void panelMilitaryTrainingItem::SetTrainBtnStatus(int32_t state) {
  if (state < DrillInfo::UnStarted || state > DrillInfo::Done)
    return Log::Error("panelMilitaryTrainingItem SetTrainBtnStatus is wrong");
  _drill.state = state;
  const bool isDrilling = state == DrillInfo::Drilling, isDone = state == DrillInfo::Done;
  m_Background->SetSkin(state == DrillInfo::UnStarted ? "card" : "card.on");
  m_Btn_Obj->GetObject().SetActive(!isDrilling);
  StandFor(m_Btn_Obj->GetObject(), state);
  m_Btn_Obj->SetSkin(isDone ? "button.primary" : "button");
  m_BtnLabel->SetKey(isDone ? "MILITARYTRAINING_ITEM_BTN_3" : "MILITARYTRAINING_ITEM_BTN_1");
  m_Underway->SetActive(isDrilling);
  m_DoneMark->SetActive(isDone);
  m_Bottom_Obj->SetActive(!isDrilling);
  if (!isDrilling) return;
  // Counts from `m_time`, so `InitData` has to set it before it calls this method. The countdown
  // passes milliseconds to the text function, but takes its start in seconds.
  Countdown::Start(m_Time, static_cast<double>(m_time), {this, &Self::EndTraining},
                   [](int64_t milliseconds) { return TimeText(milliseconds / 1000); });
}

void panelMilitaryTrainingItem::StartTraining() { SetTrainBtnStatus(DrillInfo::Drilling); }

// Runs when the countdown ends, and marks the drill as done without waiting for the server.
void panelMilitaryTrainingItem::EndTraining() {
  SetTrainBtnStatus(DrillInfo::Done);
  GameLobbyManager::RequestDoingBattleCopy();
}

}  // namespace kx
