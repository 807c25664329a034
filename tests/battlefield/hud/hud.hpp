/*
 * Gives tests of the battle screen short ways to find widgets in the head panel or the topmost
 * popup, and to read the player and the selection. Each call asks the singletons anew, so no state
 * is kept here between steps.
 */
#pragma once

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/testers/stage.hpp"
#include "tests/battlefield/battle.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// A battle, with what tests of its screen look for.
struct HudTest : BattleTest {
  static Ref<Object> Hud(std::string_view name) { return PanelCharacterHead::Instance()->GetObject().FindDeep(name); }
  static Ref<Object> InPopup(std::string_view name) { return UIManager::TopPopup()->FindDeep(name); }
  static PlayerInfo& Player() { return PlayerManager::Instance()->MainPlayer(); }
  static const Selector::Picks& Selected() { return Selector::Instance()->Selections(); }
  static bool IsAnythingSelected() { return !Selected().empty() && Selected().front()._id; }

  /// A widget of the line of a list that shows this text.
  static Ref<Object> Beside(const std::string& text, std::string_view name) {
    // Climbs from the label towards the root, so the nearest ancestor that holds such a widget
    // wins: the text's own line before its list. Null if none does.
    for (Ref<Object> line = &LabelOf(text)->GetObject(); line; line = line->Parent()) {
      if (const auto found = line->FindDeep(name)) return found;
    }
    return {};
  }
  bool WaitForCamera(const Vec3& target, Caller caller = Caller::current()) {
    return Wait([&] { return (Eye().TargetLogicPos() - target).Length() < 1; }, caller);
  }
};

}  // namespace kx
