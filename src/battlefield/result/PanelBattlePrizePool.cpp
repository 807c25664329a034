/*
 * Shows the prize pool of a battle and redraws it with each answer of the server. Start binds the
 * rows and listens before it sends the request, and OnPrizePoolInfoRes then writes the figures,
 * sorts the phases and fills the bar and the list. Both ShowBar and OnFillData measure the phases
 * against _total, so it has to be set before they run. PrizePoolButton is separate and just hides
 * its object in a personal battle.
 */
#include "battlefield/result/PanelBattlePrizePool.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/field/field_gang.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(PanelBattlePrizePool) {
  Bind<&Self::_scrollView, &Self::_totalPrize, &Self::_gangRank, &Self::_gangPrize, &Self::_myRank, &Self::_myPrize,
       &Self::_bar, &Self::_steps, &Self::_step, &Self::_none, &Self::OnInfo, &Self::OnLookRank, &Self::OnClose>(type);
}

static std::string PrizeText(int64_t amount) { return Format("{0:0,0}", amount); }

/// From 0 to 1. A way without a length is gone at once.
static float PartOfWay(int64_t reached, int64_t from, int64_t to) {
  // This test comes first so that the division can't meet a zero length: if to isn't above from,
  // one of the two returns applies. For a way from 100 to 300, reaching 150 gives 0.25.
  if (reached >= to) return 1;
  return reached <= from ? 0 : static_cast<float>(static_cast<double>(reached - from) / static_cast<double>(to - from));
}

void PanelBattlePrizePool::Start() {
  Monitor::ViewRewards();
  _phases.Bind(_scrollView, [this](const Ref<Object>& row, const PhaseInfo& phase) { OnFillData(row, phase); });
  SocketWorker::AddProtListener<PrizePoolInfoRes>(this, &Self::OnPrizePoolInfoRes);
  Request<ls::protocol::prizepool::PrizePoolInfoReq, PrizePoolInfoRes>(this, {}, {.isRepeated = true});
}

void PanelBattlePrizePool::OnPrizePoolInfoRes(const PrizePoolInfoRes::Data& data) {
  if (const auto players = PlayerManager::Instance()) {
    // The player's record takes the total as it was told, while the panel's own copy below doesn't
    // go under 0.
    players->MainPlayer()._totalPrize = data.totalPrize;
    players->SynMainPlayer();
  }
  _total = std::max<int64_t>(0, data.totalPrize);
  _totalPrize->SetText(PrizeText(_total));
  _gangRank->SetText(std::to_string(data.gangRank));
  _gangPrize->SetText(PrizeText(data.gangTotalPrize));
  _myRank->SetText(std::to_string(data.personalRank));
  _myPrize->SetText(PrizeText(data.personalPrize));

  List<PhaseInfo> phases;
  for (const auto& [index, phase] : data.phases) phases.Add(phase);
  // ShowBar takes the end of one phase as the beginning of the next, so the phases have to be in
  // order.
  std::ranges::stable_sort(phases, {}, &PhaseInfo::index);
  ShowBar(phases);
  _phases.Update(phases);
  _none->SetActive(phases.IsEmpty());
}

/// Each phase has an equal stretch of the bar, with its mark at the end.
void PanelBattlePrizePool::ShowBar(const List<PhaseInfo>& phases) {
  // At least 1, so that a pool without phases gives an empty bar and no division by zero.
  const auto count = static_cast<float>(std::max<size_t>(1, phases.Size()));
  float filled = 0;
  int64_t begin = 0;
  // The exchange hands over the end of the previous phase and leaves this one's for the next
  // round. With ends at 100 and 300 and a total of 200, the parts are 1 and 0.5, and the bar
  // stands at 1.5 / 2 = 0.75.
  for (const PhaseInfo& phase : phases) filled += PartOfWay(_total, std::exchange(begin, phase.max), phase.max);
  _bar->SetValue(filled / count);

  // The marks share the width of the bar equally: 600 units and three phases give cells of 200.
  _steps->cellWidth = _bar->GetObject().Get<Widget>()->Size().x / count;
  FillRows(_steps, _step, phases, [](const Ref<Object>& mark, const PhaseInfo& phase) {
    mark->FindDeep("Label")->Get<Label>()->SetText(std::to_string(phase.index));
    // The mark goes by the state that the server tells, whereas the rows of the list compare the
    // total with the phase's end.
    mark->Find("spr_bg")->Get<SpriteWidget>()->SetSprite(phase.state == PhaseInfo::Done ? "step_bg_finished"
                                                                                        : "step_bg_notstarted");
  });
}

void PanelBattlePrizePool::OnFillData(const Ref<Object>& row, const PhaseInfo& phase) const {
  const auto write = [&](std::string_view path, const std::string& text) {
    row->Find(path)->Get<Label>()->SetText(text);
  };
  const bool isDone = _total >= phase.max;
  const char* colour = isDone ? "FDF8D2" : "B2AD97";
  // Measured from 0 and not from the end of the previous phase, as the bar does it. With a total
  // of 200, a phase that ends at 300 shows two thirds here.
  const float part = PartOfWay(_total, 0, phase.max);
  row->Get<SpriteWidget>()->SetSkin(isDone ? "row.on" : "row");
  row->Find("step")->Get<SpriteWidget>()->SetSprite(isDone ? "step_bg_finished" : "step_bg_notstarted");
  row->Find("step/spr_complete")->SetActive(isDone);
  row->Find("pgb_prize")->Get<Slider>()->SetValue(part);
  write("step/Label", std::to_string(phase.index));
  write("pgb_prize/Label", Format("{0:0%}", part));
  // The total is capped at the phase's end, so a finished phase reads 300/300 and not 500/300.
  write("lbl_progress", Format("[{0}]{1}/{2}[-]", colour, std::min(_total, phase.max), phase.max));
  write("lbl_prizeCondition", Format("[{0}]{1}[-]", colour, PrizeText(phase.max)));
  write("lbl_stepPrize", PrizeText(phase.addTotalPrize));
  write("lbl_stepGangPrize", PrizeText(phase.addGangBase));
}

void PanelBattlePrizePool::OnInfo() { UIManager::ShowInfo("HELP_BATTLE_REWARD"); }

void PanelBattlePrizePool::OnLookRank() {
  OnClose();
  // Without an alliance there are no members to rank, so the player gets the window about joining
  // one.
  if (OwnFieldGangId() <= 0) return PanelJoinGangMessageBox::Open();
  PanelManageGang::Open()->InitTab(PanelManageGang::GangMember);
}

void PanelBattlePrizePool::OnClose() { ClosePopup(this); }

COMPONENT(PrizePoolButton) {}

// Decided once, when the button starts.
void PrizePoolButton::Start() { GetObject().SetActive(!GameLobbyManager::IsInPersonalBattle()); }

}  // namespace kx
