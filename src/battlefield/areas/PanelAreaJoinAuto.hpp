#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/area.hpp"

namespace kx {

/// The first that a player sees of a battle: what it is about, and the place that the server gives him.
class PanelAreaJoinAuto : public Component {
  COMPONENT_CLASS(PanelAreaJoinAuto);

 public:
  /// Whether the server has told the place.
  bool IsPlaced() const { return _transBornPoint->IsActiveSelf(); }
  void OnConfirm();

 private:
  void Wake() override;
  void Start() override;
  void OnAreaCheckAndJoinRep(const ls::protocol::area::AreaCheckAndJoinRep::Data& place);

  Ref<TextureWidget> _bgMap;
  Ref<Object> _transBornPoint, _points, _camp;
  Ref<Label> _lbl_battleName, _lbl_battleDesc, _lbl_value3, _lbBattleTime, _lbVPoint, _lbCampVal;
  Ref<SpriteWidget> _spCampIcon;
};

/// Tells that no territory is left. The player goes back to the lobby, or stays to look on.
class PanelAreaJoinAutoNoTer : public Component {
  COMPONENT_CLASS(PanelAreaJoinAutoNoTer);

 public:
  void SetParentPanel(Ref<Object> go) { _objParent = std::move(go); }

 private:
  void OnBackToLobby();
  void OnEnterGame();

  Ref<Object> _objParent;
};

}  // namespace kx
