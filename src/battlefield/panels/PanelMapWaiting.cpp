/*
 * Decides when the waiting circle shows, by comparing the game time with two deadlines in `Frame`.
 * `BeginTransporting` sets the first, and `EndSpawning` or an empty `BeginSpawning` sets the
 * second.
 */
#include "battlefield/panels/PanelMapWaiting.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelMapWaiting) { Bind<&Self::_disc, &Self::_circle>(type); }

Ref<PanelMapWaiting> PanelMapWaiting::Instance() {
  if (!Current()) UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelMapWaiting");
  return Current();
}

void PanelMapWaiting::Frame() {
  const double now = World::Current().GameTime();
  // Until one of the deadlines has passed, the disc is left as it is.
  if (now > _timeToShow || now > _timeToHide) _disc->SetActive(now <= _timeToHide);
}

void PanelMapWaiting::BeginTransporting() {
  if (GameLobbyManager::IsTeachBattle) return;
  _circle->SetColor({0.8f, 0.8f, 0.8f, 1});
  _disc->SetActive(false);
  _spawning = false;
  _timeToShow = World::Current().GameTime() + DELAY;
  _timeToHide = NEVER;
}

void PanelMapWaiting::BeginSpawning(int32_t count) {
  if (GameLobbyManager::IsTeachBattle) return;
  if (count < 1) {
    _timeToHide = 0;
    return;
  }
  _circle->SetColor({});
  _spawning = true;
}

void PanelMapWaiting::EndSpawning() {
  if (!std::exchange(_spawning, false)) return;
  // Begun at 10, it would show at 12. Ending at 12.5 keeps it until 13, while ending at 11 clears
  // `_timeToShow` before the disc ever appears.
  _timeToHide = _timeToShow == NEVER ? 0 : std::max(World::Current().GameTime(), _timeToShow + DURATION);
  _timeToShow = NEVER;
}

}  // namespace kx
