// The part of the panel manager that asks whether a city should be protected again.

#include "base/format.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "protocol/client.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

// Asks one question at a time, and only about the main player's own city; without a PlayerManager
// the owner isn't compared. The flag is set before the task runs, so calls made while it still
// waits are turned away.
void UIManager::ShowLoseProtectMsgBox(std::shared_ptr<CityAttr> city) {
  UIManager& self = *Instance();
  if (!city || self._isAskingForProtection) return;
  if (const auto players = PlayerManager::Instance(); players && players->MainPlayer()._id != city->id.owner) return;
  self._isAskingForProtection = true;
  self.Run(self.ProcessLoseProtect(city));
}

Task UIManager::ProcessLoseProtect(std::shared_ptr<CityAttr> city) {
  const auto isFree = [] { return !Popuping() && !World::Current().First<PanelStartGame>(); };
  // Waits until no popup and no start panel is open.
  if (!isFree()) co_await Until(isFree);
  // Any answer allows the next question, but only the first button leads to the guide.
  const auto answer = [city](int button) {
    Instance()->_isAskingForProtection = false;
    if (button != 0) return;
    if (const auto guide = PanelMissionGuide::Open()) guide->ShowProtectCityGuide(city);
  };
  const auto box =
      ShowMessageBox({.title = Localization::Get("AddProtect_Title"),
                      .text = Format(Localization::Get("AddProtect_Content"), city->name),
                      .buttons = {Localization::Get("AddProtect_Sure"), Localization::Get("AddProtect_Cancer")}},
                     {nullptr, answer});
  // Without a box, as during a connection error, answer never runs, and the flag would block all
  // later questions.
  if (!box) _isAskingForProtection = false;
}

}  // namespace kx
