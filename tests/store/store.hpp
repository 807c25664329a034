#pragma once

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "config/kinds.hpp"
#include "server/lobby/goods.hpp"
#include "store/PanelGameStore.hpp"
#include "store/StoreCard.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "tests/app/client.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// A new player, who has 500 diamonds and 10,000 gold, goes shopping.
struct StoreTest : ClientTest {
  /// By the diamonds of the home screen.
  void OpenStore(const std::string& tab = {}) {
    Tap(Named("Diamonds"));
    WaitForOffers();
    if (tab.empty()) return;
    Tap(tab);
    if (tab != "My depot") WaitForOffers();
  }
  void WaitForOffers() {
    Wait([] { return static_cast<bool>(UIManager::TopPopup()->Below<StoreCard>()); });
    Settle();
  }
  void Settle() {
    Frame(3);
    Wait([] { return !UIManager::IsWaiting(); });
    Frame(2);
  }
  static Ref<Object> Named(const std::string& name) { return UIManager::Instance()->GetObject().FindDeep(name); }
  /// Something of the topmost window.
  static Ref<Object> OnTop(const std::string& name) { return UIManager::TopPopup()->FindDeep(name); }
  /// The card that shows this text.
  Ref<Object> Card(const std::string& text) {
    WaitFor(text);
    return &LabelOf(text)->GetObject().Above<StoreCard>()->GetObject();
  }
  void TapPrice(const std::string& name) { Tap(Card(name)->FindDeep("btn_buy")); }
  void NextPage() {
    for (const auto& button : UIManager::TopPopup()->AllBelow<Button>()) {
      if (button->GetObject().name == "btn_nextPage") Tap(&button->GetObject());
    }
    Pass(1);
  }

  bool isLevelRead = false;  ///< the box about a new VIP level has been confirmed with the goods

  /// Waits for the window of received goods, and confirms it.
  std::vector<ShowInfo> Receive(const std::string& picture = {}) {
    if (!Wait([] { return static_cast<bool>(World::Current().First<PanelGoodsResultShow>()); })) return {};
    const auto window = World::Current().First<PanelGoodsResultShow>();
    const auto entries = window->Entries();
    if (!picture.empty()) Picture(picture);
    isLevelRead = false;
    for (int tries = 0; window && tries < 10; ++tries) {
      Pass(0.3f);  // what comes up now is seen before it is tapped
      const bool isCovered = UIManager::TopPopup()->name.starts_with("panelVipLevelUp");  // it may come at any moment
      isLevelRead |= isCovered;
      isCovered ? Tap("Continue") : Tap(PixelsOf(*window->GetObject().FindDeep("btn_ok")));
      Settle();
    }
    EXPECT_FALSE(window);
    return entries;
  }

  /// On the server and on the screen alike.
  void ExpectWealth(int32_t diamonds, int32_t gold, Caller caller = Caller::current()) {
    const testing::ScopedTrace trace(caller.file_name(), static_cast<int>(caller.line()), "");
    EXPECT_EQ(std::pair(Owned(Good::DIAMONDS), Owned(Good::GOLD)), std::pair(diamonds, gold));
    Wait([&] { return GameUtils::GemNum() == diamonds && GameUtils::MonyNum() == gold; }, caller);
  }
};

using Entries = std::vector<ShowInfo>;

}  // namespace kx
