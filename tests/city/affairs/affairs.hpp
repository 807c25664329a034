#pragma once

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/affairs/PanelInternalAffaris.hpp"
#include "resources/Localization.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/world.hpp"
#include "tests/battlefield/orders.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// A battle in which the player has his first city, and the window of home affairs.
struct AffairsTest : OrdersTest {
  void SetUp() override {}
  void Enter() {
    ASSERT_TRUE(EnterBattle());
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  }
  /// By the button on the battle's screen, on the tab that it opens by itself or on another.
  void Open(const std::string& tab = {}) {
    Tap(World::Current()
            .FindShown("UI Root (2D)/UI Camera/AnchorCenter/panelCharacterHead(Clone)")
            ->FindDeep("btCity"));
    Wait([] { return bool(PanelInternalAffaris::Instance()); });
    if (!tab.empty()) Tap(In("tabs")->Find(tab));
    WaitForAnswers();
  }

  /// What is shown under this name in the topmost popup.
  static Ref<Object> In(const std::string& name) {
    for (const auto& widget : UIManager::TopPopup()->AllBelow<Widget>()) {
      if (widget->GetObject().name == name) return &widget->GetObject();
    }
    return {};
  }
  void TapIn(const std::string& name, Caller caller = Caller::current()) {
    if (Wait([&] { return UIManager::Popuping() && In(name); }, caller)) Tap(In(name), caller);
  }
  /// The battle's screen behind it has many of the same texts.
  static Ref<Object> Said(const std::string& text) {
    for (const auto& label : UIManager::TopPopup()->AllBelow<Label>()) {
      if (label->Text() == text || label->Text().ends_with("]" + text)) return &label->GetObject();
    }
    return {};
  }
  bool Says(const std::string& text, Caller caller = Caller::current()) {
    return Wait([&] { return UIManager::Popuping() && Said(text); }, caller);
  }
  void TapSaid(const std::string& text, Caller caller = Caller::current()) {
    if (Says(text, caller)) Tap(Said(text), caller);
  }

  static PlayerInfo& Player() { return PlayerManager::Instance()->MainPlayer(); }
  static int32_t Steel() { return PlayerManager::Instance()->GetCapitalCityInfo()->resMap.At(3).num; }
  /// Gives the player another centre beside his capital.
  MapObjId Win(int32_t kind) {
    MapObjId id;
    OnServer([&](server::Commander& player) {
      server::Unit* centre =
          server::Stage(player, {.kind = kind, .offset = {kind == Kind::CITY ? 260.0f : -260.0f, 0}}).front();
      id = centre->Id();
    });
    return id;
  }
};

}  // namespace kx
