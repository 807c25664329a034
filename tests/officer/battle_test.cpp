/*
 * Plays the officers' windows of a battle by taps and compares the outcome with the server's
 * state. One test hires officers, puts five on duty, swaps one and pays for another; the other
 * gives commanders to troops inside a barracks. Steps that would take long to play are done
 * directly on the server, and the tests then wait until the client shows them. SetUp does nothing,
 * so a test has to call EnterBattle itself.
 */
#include "battlefield/detail/PanelActorDetail.hpp"
#include "resources/Localization.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/troops/carrying.hpp"
#include "tests/battlefield/orders.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/UIPageView.hpp"

namespace kx {
namespace {

using server::Commander;

struct BattleOfficersTest : OrdersTest {
  void SetUp() override {}
  static Ref<Object> OnTop(const std::string& name) { return UIManager::TopPopup()->FindDeep(name); }
  static Ref<Object> AddButtonOf(int32_t officer) { return OnTop(std::to_string(officer))->Find("add"); }
  /// Taps are ignored while a card is on its way.
  void Move(int32_t officer) {
    Tap(AddButtonOf(officer));
    Pass(0.5f);
  }
  // Asks the server again at each try. holds is read right after OnServer, so the test has to have
  // run by the time that call returns.
  bool WaitForServer(const std::function<bool(Commander&)>& test) {
    return Wait([&] {
      bool holds = false;
      OnServer([&](Commander& player) { holds = test(player); });
      return holds;
    });
  }
};

TEST_F(BattleOfficersTest, OneIsBoughtAndPutToUseButNoSixth) {
  ASSERT_TRUE(EnterBattle());
  Tap("Officers");
  Tap("On duty");
  ASSERT_TRUE(WaitFor("You haven't hired any officers yet."));
  Picture("officers_in_use_empty");
  Tap("Recruit officers");
  Tap("Colonel Pemberton");
  Tap(OnTop("btBuy2"));
  Tap("Welcome aboard");
  ASSERT_TRUE(WaitFor("0/100"));
  EXPECT_TRUE(WaitFor("8000"));
  Tap(OnTop("Close"));
  EXPECT_TRUE(Shows("Hired"));
  Picture("officers_battle");

  OnServer([](Commander& player) {
    // Together with the one bought above, seven are hired: 101 to 107.
    for (int32_t id = 102; id <= 107; ++id) server::Hire(player.battle.world, player.role, id);
  });
  Tap("On duty");
  ASSERT_TRUE(Wait([] { return OnTop("107") && !UIManager::IsWaiting(); }));
  Picture("officers_idle");
  for (int32_t id = 101; id <= 105; ++id) Move(id);
  EXPECT_TRUE(Shows("5/5"));
  EXPECT_FALSE(AddButtonOf(106)->IsActive());
  Picture("officers_in_use");
  // The same button also takes an officer off duty: 102 leaves, which makes room for 106.
  Move(102);
  Move(106);

  // The choice outlasts a look at the other page, and is sent when the window closes.
  Tap("For hire");
  Tap("On duty");
  ASSERT_TRUE(Wait([] { return !UIManager::IsWaiting(); }));
  Tap(OnTop("Close"));
  EXPECT_TRUE(WaitForServer([](Commander& player) {
    const auto& staff = player.State<server::Staff>().officers;
    return staff.Size() == 5 && staff.Contains(106) && !staff.Contains(102);
  }));

  // One who is paid for after his window has closed reaches the battle, too.
  Tap("Officers");
  Tap("For hire");
  ASSERT_TRUE(Wait([] { return Shows("CNY 6.99") && !UIManager::IsWaiting(); }));
  // Kept now, because the next tap puts the detail window on top of the list.
  const auto list = UIManager::TopPopup();
  Tap("Marshal Duval");
  const auto detail = UIManager::TopPopup();
  Tap(OnTop("btBuy3"));
  UIManager::RemovePopupPanel(detail);
  // Seven from before and the Marshal.
  EXPECT_TRUE(WaitLong([&] { return std::ranges::count(ShownTexts(list), "Hired") == 8; }));
}

TEST_F(BattleOfficersTest, TroopsInABaseGetTheirCommanders) {
  ASSERT_TRUE(EnterBattle());
  MapObjId base, strongest;
  OnServer([&](Commander& player) {
    server::ClearStage(player.battle);
    auto& barracks =
        **std::ranges::find(player.battle.UnitsOf(player.id), Kind::BARRACKS, [](auto* one) { return one->kind.id; });
    base = barracks.Id();
    // Seven troops of rising size go in, so strongest ends up as the id of the last one, of size
    // 11.
    for (int32_t size = 5; size <= 11; ++size) {
      server::Unit& troop = *server::Stage(player, {.kind = Kind::SHERMAN, .size = size})[0];
      server::TakeIn(barracks, troop);
      strongest = troop.Id();
    }
  });
  LookAt(Capital(), 0);
  // Looked up at each call, since the actor may not exist yet when the view has just moved.
  const auto barracks = [&] { return ActorManager::Instance()->TryGetActor(base); };
  ASSERT_TRUE(Wait([&] { return barracks() && barracks()->Exposed(); }));
  Select(std::vector{barracks()});
  TapCommand(Localization::Get("COMMAND_TROOPS_IN_HOUSE"));
  ASSERT_TRUE(Wait([] { return UIManager::Popuping() && !UIManager::IsWaiting(); }));
  Tap(OnTop("btnOfficers"));
  ASSERT_TRUE(WaitFor("0/3"));
  Tap("Navy");
  EXPECT_TRUE(Shows(Localization::Get("OFFICER_DISTRIBUTE_EMPTY")));
  Picture("assign_empty");
  Tap(OnTop("tab_all"));
  Tap(UIManager::TopPopup()->Find("window/RightBottom/btnSelectAuto"));
  EXPECT_TRUE(Shows("3/3"));
  Picture("assign");
  Tap(OnTop("btn_nextPage"));
  Tap("Army");
  // Choosing a tab leads back to the first page, although the next one was open.
  EXPECT_EQ(UIManager::TopPopup()->Below<UIPageView>()->CurPageIndex(), 0);
  // The remove button is looked for below the third parent of the name's label, so this depends on
  // how deep the label lies.
  Tap(LabelOf("Axel Strom")->GetObject().Parent(3)->Find("remove"));
  EXPECT_TRUE(Shows("2/3"));
  Tap("Confirm");

  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 1 && Shows("Rosa Adler") && Shows("Hugh Tennant"); }));
  EXPECT_FALSE(Shows("Axel Strom"));
  Picture("assign_base");
  // The strongest troop still has an officer, so the one removed above was not his.
  OpenPopup<PanelActorDetail>()->Initialize(strongest);
  ASSERT_TRUE(Wait([] { return !UIManager::IsWaiting() && OnTop("officer")->IsActive(); }));
  Picture("assign_detail");
  Tap(OnTop("officer"));
  EXPECT_TRUE(WaitFor("Attack +6%"));
}

}  // namespace
}  // namespace kx
