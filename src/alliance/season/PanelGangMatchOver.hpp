/*
 * Fetches the season's result by itself when it starts, so its opener has nothing to hand over.
 * Collecting the reward closes it and opens the ranking of the finals.
 */
#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/battle.hpp"

namespace kx {

/// How the season has ended for the alliance, and the reward to collect.
class PanelGangMatchOver : public Component {
  COMPONENT_CLASS(PanelGangMatchOver);

 private:
  using Result = lobby::protocol::battle::LobbyAnimationMatchOverRep::Data;

  void Start() override;
  void Show(const Result& result);
  void ShowMedal(int32_t medalId);
  void ShowFlag(int32_t flagLevel);
  void OnGetRewardBtnClicked();
  void OnCollected();
  void OnClose();

  Ref<Object> _content, _none, _stars, _oldFlagObj, _medalObj;
  Ref<Label> _titleLabel, _gangNameLabel, _rankLabel, _diamondLabel, _lbl_gold, _medalLabel;
  Ref<SpriteWidget> _newFlagSprite, _oldFlagSprite;
  Ref<TextureWidget> _badgeIcon, _medalSprite;
  // Set by `Show`; the reward request and the ranking take the season and battlefield from it.
  Result _data;
};

}  // namespace kx
