/*
 * Feeds a queue panel with states as the server would send them, and changes the list between the
 * player's tap and his confirmation to see which entry the request then names. Callbacks on the
 * fixture gather what the panel reports, and ears on the socket gather what comes back. The later
 * tests need no queue: they type, slide and tap on a count picker, and let a plain function choose
 * what a given stock pays for.
 */
#include "server/codes.hpp"
#include "tests/battlefield/battle.hpp"
#include "tests/ui/fixture.hpp"
#include "troops/CountPicker.hpp"
#include "troops/queue/PanelQueue.hpp"
#include "troops/training/PanelTroopsQueue.hpp"

namespace kx {
namespace {

using namespace ls::protocol::quick;

/// The server names the place and the entry that it was asked for, also when it refuses.
struct QuickFinishEar : Component {
  void Hear(const QuickQueueSingleRes::Data& result) { heard = fmt::format("{} at {}", result.id, result.index); }
  void HearAll(const QuickQueueAllRes::Data&) { heard = "all"; }
  std::string heard;
};

/// The queue of a building that the server doesn't know.
struct QueueTest : BattleTest {
  void SetUp() override {
    ASSERT_TRUE(EnterBattle());
    queue = OpenPopup("panelMakeSupply")->Below<PanelQueue>(true);
    Frame();
    queue->onProgressFinished = {nullptr, [this] { ++finished; }};
    queue->onItemCancelBtnClick = {nullptr, [this](const QueueItemData& entry) { cancelled.push_back(entry.id); }};
  }

  void Show(std::vector<int32_t> ids, float passTime = 0, bool connected = true) {
    QueueState state{.passTime = passTime, .totalTime = 100, .connected = connected};
    for (const int32_t id : ids) state.dataList.push_back({id, "order " + std::to_string(id), "food", 1, 10});
    queue->SetData(state);
    Frame();
  }
  /// What is asked of the server when the player pays for the entry at `index`, and the queue changes meanwhile.
  std::string PayWhileItBecomes(int32_t index, std::vector<int32_t> ids) {
    // The ids start at 1 and the rows at 0, so the entry at `index` has the id `index + 1`. The
    // box is opened for this list, and the next Show changes the list beneath it.
    Show({1, 2, 3});
    Push<QuickQueueSingleDiamondRes>(
        {.index = index, .id = index + 1, .qucickFunction = {QuickFunction::Supplies}, .diamond = 1});
    Show(std::move(ids));
    const auto ear = Object::Create("ear")->Add<QuickFinishEar>();
    SocketWorker::AddProtListener<QuickQueueSingleRes>(ear.Get(), &QuickFinishEar::Hear);
    Tap(UIManager::TopPopup()->Find("bt1"));
    Wait([] { return !UIManager::IsWaiting(); });
    return ear->heard;
  }
  void Cancel(size_t row) { Tap(queue->GetObject().AllBelow<PanelQueueItem>().at(row)->GetObject().Find("Cancel")); }

  Ref<PanelQueue> queue;
  int finished = 0;
  // Adds up over a whole test, since Show doesn't clear it. The later checks therefore look at its
  // end or its size.
  std::vector<int32_t> cancelled;
};

TEST_F(QueueTest, ItKeepsTrackOfEntriesWhileTheyMove) {
  Show({1, 2}, 0, false);
  Pass(11);
  EXPECT_EQ(0, finished) << "it stands still";
  EXPECT_TRUE(Shows("[FF0000]1m40s[-]"));
  EXPECT_TRUE(Shows("2/10"));

  // The first state runs from 9 s to 11 s, the second lists the same head from 10 s to 12 s.
  // Counting the end once per state would give 2.
  Show({1, 2}, 9);
  Pass(2);
  Show({1, 2}, 10);
  Pass(2);
  EXPECT_EQ(1, finished) << "an entry that the server still lists ends once";

  // Entry 1 is asked about in row 0, then entry 2 moves up into that row before OK is tapped. The
  // answer must not fall on whatever stands there now.
  Show({1, 2});
  Cancel(1);
  Cancel(0);
  Show({2});
  Tap("OK");
  EXPECT_EQ(cancelled, std::vector{2}) << "the head that was asked about has gone";
  Show({4, 5});
  Cancel(0);
  Show({4, 5, 6});
  Tap("OK");
  EXPECT_EQ(cancelled.back(), 4) << "a fellow officer has only added one";
  // Equal ids can't show that the entries have moved. After 11 s the first has run out here,
  // though no new state has come, so row 1 may already be row 0 for the server.
  Show({1, 1, 1});
  Pass(11);
  Cancel(1);
  EXPECT_EQ(cancelled.size(), 2u) << "the server counts without the first by now";
  EXPECT_TRUE(Shows(Localization::GetErrMsg(server::QueueHasMoved)));

  // Entry 3 is found again by its id, one row further up, and entry 2 stays where it was. Entry 1
  // has gone in the last two cases, so nothing is asked; in the very last the list is as long as
  // before, and its length alone wouldn't tell.
  EXPECT_EQ(PayWhileItBecomes(2, {2, 3}), "3 at 1");
  EXPECT_EQ(PayWhileItBecomes(1, {1, 2, 3, 4}), "2 at 1");
  EXPECT_EQ(PayWhileItBecomes(0, {2, 3}), "");
  EXPECT_EQ(PayWhileItBecomes(0, {2, 3, 4}), "");
}

TEST_F(QueueTest, FinishingAllPaysForNothingThatWasOrderedMeanwhile) {
  const auto ear = Object::Create("ear")->Add<QuickFinishEar>();
  SocketWorker::AddProtListener<QuickQueueAllRes>(ear.Get(), &QuickFinishEar::HearAll);
  const auto payWhileItBecomes = [&](std::vector<int32_t> ids) {
    Show({1, 2});
    Push<QuickQueueAllDiamondRes>({.qucickFunction = {QuickFunction::Supplies}, .diamond = 1});
    Show(std::move(ids));
    Tap(UIManager::TopPopup()->Find("bt1"));
    Pass(2);
    return std::exchange(ear->heard, "");
  };
  // The price was agreed for entries 1 and 2. Any entry besides these stops the payment, even if
  // the number of entries is the same; a mere remainder of them doesn't.
  EXPECT_EQ(payWhileItBecomes({1, 2, 3}), "");
  EXPECT_EQ(payWhileItBecomes({2, 3}), "") << "one has ended, and another was ordered";
  EXPECT_EQ(payWhileItBecomes({2}), "all");
}

struct CountPickerTest : PanelTest {};

TEST_F(CountPickerTest, EveryWayOfChoosingStaysWithinTheRange) {
  const auto root = OpenText(R"(<Column width="600"><CountPicker/></Column>)", false);
  const auto picker = root->Below<CountPicker>();
  const auto input = root->Below<TextInput>();
  picker->Offer({.count = 3, .most = 7, .scale = 10});
  Frame();
  for (const auto& [typed, count] : {std::pair{"", 3}, {"50", 7}, {"0", 1}, {"4", 4}}) {
    Tap(&input->GetObject());
    Type(typed);
    input->SetFocus(false);
    EXPECT_EQ(input->Text(), std::to_string(count));
  }
  // The far end would be 10 of 10. The count stops at 7, and the slider has to go back to 7 / 10.
  root->Below<Slider>()->SetValue(1);
  EXPECT_FLOAT_EQ(0.7f, root->Below<Slider>()->Value());
  Tap(root->FindDeep("btnSub"));
  EXPECT_EQ(6, picker->Count());
  Hold(PixelsOf(*root->FindDeep("btnSub")), 2);
  EXPECT_EQ(1, picker->Count());

  picker->Offer({.count = 1, .most = 0, .scale = 0});
  Tap(PixelsOf(*root->FindDeep("btnAdd")));
  EXPECT_EQ(1, picker->Count());
}

TEST_F(CountPickerTest, BetweenTwoCountsTheSliderTakesWhatItsWindowWants) {
  const auto root = OpenText(R"(<Column width="600"><CountPicker/></Column>)", false);
  const auto picker = root->Below<CountPicker>();
  for (const bool takesHalfUp : {false, true}) {
    picker->Offer({.count = 1, .most = 10, .scale = 10, .takesHalfUp = takesHalfUp});
    // 0.25 of 10 is 2.5, exactly halfway, and 0.25 has no rounding error as a float.
    root->Below<Slider>()->SetValue(0.25f);
    EXPECT_EQ(picker->Count(), takesHalfUp ? 3 : 2);
  }
}

TEST(TrainingQueue, AddingAllSkipsWhatTheRestDoesNotPayFor) {
  const auto troop = [](int32_t id, int32_t money, int32_t weapons) {
    return SupplyBean{.army = {1, id}, .costMoney = money, .costMaterials = weapons, .materials = 5};
  };
  // Of 100 money and 5 weapons, troop 1 leaves 40 and 2. Troop 2 lacks money and troop 3 weapons,
  // but troop 4 still fits; with it the limit of 2 is reached, so the cheap troop 5 stays out.
  const List<SupplyBean> stock = {troop(1, 60, 3), troop(2, 60, 0), troop(3, 10, 3), troop(4, 10, 2), troop(5, 1, 0)};
  EXPECT_THAT(PanelTroopsQueue::ChooseAffordable(stock, {.money = 100}, 2),
              testing::ElementsAre(MapObjId{1, 1}, MapObjId{1, 4}));
}

}  // namespace
}  // namespace kx
