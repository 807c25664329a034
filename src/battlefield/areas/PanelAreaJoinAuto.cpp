/*
 * Introduces a battle and shows the place that the server gives the player. Wake subscribes to the
 * reply before Start asks for it. The reply is then used twice: OnAreaCheckAndJoinRep marks a
 * place on the map, and the request's own callback opens PanelAreaJoinAutoNoTer when there is
 * none. That second window holds a reference to the first, so that staying closes both.
 */
#include "battlefield/areas/PanelAreaJoinAuto.hpp"

#include "app/Utility.hpp"
#include "app/scenes/Game.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/situation/battle_map.hpp"
#include "config/battlefield.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/situation.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace ls::protocol::area;

COMPONENT(PanelAreaJoinAuto) {
  Bind<&Self::_bgMap, &Self::_transBornPoint, &Self::_points, &Self::_camp, &Self::_lbl_battleName,
       &Self::_lbl_battleDesc, &Self::_lbl_value3, &Self::_lbBattleTime, &Self::_lbVPoint, &Self::_lbCampVal,
       &Self::_spCampIcon, &Self::OnConfirm>(type);
}

void PanelAreaJoinAuto::Wake() {
  SocketWorker::AddProtListener<AreaCheckAndJoinRep>(this, &Self::OnAreaCheckAndJoinRep);
}

void PanelAreaJoinAuto::Start() {
  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  const auto* battlefield = battlefields.Find(GameLobbyManager::CurrentBattlefield());
  if (!battlefield) return;
  _bgMap->SetTexture(LoadBattleMap());
  _lbl_battleName->SetText(battlefield->name);
  _lbl_battleDesc->SetText(battlefield->description);
  _lbl_value3->SetText(battlefield->winDescription);
  // The limit is in minutes and the text wants seconds: 30 becomes 1800.
  _lbBattleTime->SetText(Utility::SecondsToTimeLeftString(battlefield->timeLimit * 60.0));
  _lbVPoint->SetText(std::to_string(battlefield->vPoint));
  _points->SetActive(battlefield->vPoint > 0);
  // Without a place there is no game, also for who closes this window first. Who has one already is told it again.
  Request<AreaCheckAndJoinReq, AreaCheckAndJoinRep>(PlayerManager::Instance().Get(), {},
                                                    {.isMasked = false, .isRepeated = true})
      .Then([window = Ref<Object>(&GetObject())](const AreaCheckAndJoinRep::Data& place) {
        // A negative terId means no place. OnAreaCheckAndJoinRep skips just that case, so only one
        // of the two acts on a reply.
        if (place.terId >= 0) return;
        // Uses the captured reference and not `this`, because the request belongs to PlayerManager
        // and its reply may come after this window has closed.
        OpenPopup<PanelAreaJoinAutoNoTer>({.panel = "panelAreaJoinAutoNoTer"})->SetParentPanel(window);
      });
  Tell<ls::protocol::situation::SituationDiagramReq>({});
}

void PanelAreaJoinAuto::OnAreaCheckAndJoinRep(const AreaCheckAndJoinRep::Data& place) {
  if (place.terId < 0) return;
  _camp->SetActive(place.campId >= 1);
  if (place.campId >= 1) {
    _lbCampVal->SetText(place.campName);
    _spCampIcon->SetSprite(Format("camp{0}", place.campId));
  }
  // IsPlaced reads this very flag, so showing the mark also tells others that the place is known.
  _transBornPoint->SetActive(true);
  // Comes before the width of _bgMap is read, since the position is scaled by it.
  World::Current().Service<Screen>().Settle();
  _transBornPoint->SetPosition(PlaceOnBattleMap(place.pos, _bgMap->Width()));
}

void PanelAreaJoinAuto::OnConfirm() {
  ClosePopup(this);
  UIManager::ShowGang();
}

COMPONENT(PanelAreaJoinAutoNoTer) { Bind<&Self::OnBackToLobby, &Self::OnEnterGame>(type); }

void PanelAreaJoinAutoNoTer::OnBackToLobby() {
  constexpr int32_t NO_TERRITORY = 1;
  // Nothing here waits for a reply, so the way to the lobby doesn't depend on one.
  Tell<ls::protocol::battlefield::QuitBattlefieldReq>({NO_TERRITORY});
  Game::ReturnLobby();
}

void PanelAreaJoinAutoNoTer::OnEnterGame() {
  if (_objParent) UIManager::RemovePopupPanel(_objParent);
  ClosePopup(this);
}

}  // namespace kx
