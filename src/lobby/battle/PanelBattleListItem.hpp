#pragma once

#include <vector>

#include "app/session/GameLobbyManager.hpp"
#include "config/battlefield.hpp"
#include "engine/ui.hpp"
#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// A battle to choose, as a card: its map, what it takes to enter, and what keeps the role from it.
class PanelBattleListItem : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelBattleListItem);

 public:
  struct PanelBattleListItemData {
    path::BattlefieldLegacy bf;
    lobby::protocol::battle::LobbyBattles battleList;  ///< the battle as the lobby offers it
    GameLobbyManager::BattleCopy battleBean;           ///< the role's copy of it; none when it has none
  };

  void UpdateInfo(const Any& data) override;

 private:
  void Wake() override;
  void OnOpenRank();

  void Draw();
  void DrawPersonal();
  void DrawSeason();
  void DrawLock();
  void DrawTimes();

  Ref<TextureWidget> _tex;
  Ref<SpriteWidget> _camp, _passStar;
  Ref<Label> _nameLabel, _detailLabel;
  Ref<Object> _detail, _finish;
  std::vector<Ref<SpriteWidget>> _starts;

  Ref<Object> _personal;
  Ref<Label> _levelLabel, _levelLabelTip, _roleDurationLabel, _gangDurationLabel;
  Ref<SpriteWidget> _levelIcon;

  Ref<Object> _season;
  Ref<Label> _seasonLeader, _seasonCondition, _seasonNum;
  Ref<SpriteWidget> _seasonCup, _seasonLevel;

  Ref<Object> _lock, _stateIcon;
  Ref<SpriteWidget> _stateInfo;
  Ref<SpriteWidget> _lockCup;
  Ref<Label> _lockCondition, _lockValue, _stateLabel, _myTimeLabel;

  Color _colorPre;  ///< of the time, when there is no hurry
  PanelBattleListItemData _data;
};

}  // namespace kx
