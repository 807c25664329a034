#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/role.hpp"

namespace kx {

namespace path {
struct LobbyAchievementMetal;
}

/// A medal with its title and what it takes. The player can wear one that he has earned, and show it in the chat.
class PanelMedalDetail : public Component {
  COMPONENT_CLASS(PanelMedalDetail);

 public:
  static constexpr int UNCHANGED = -1, TAKEN_DOWN = 0, WORN = 1;

  /// Closes at once for a medal that the tables don't know. For an earned one of the player's own, `onClose` gets
  /// `UNCHANGED`, `TAKEN_DOWN` or `WORN`.
  void SetData(int32_t medalId, bool isOwn, Callback<int> onClose);

 private:
  using Standing = lobby::protocol::role::LobbyAchievementMetalInfoRep::Data;

  void Gone() override;
  void RequestInfo();
  void OnInfoRep(const Standing& data);
  void Refresh();
  std::string Conditions() const;
  void RefreshWearState();
  void OnWearBtnClick();
  void OnWearRep(const lobby::protocol::role::LobbyAchievementMetalWearRep::Data& data);
  void OnShareBtnClick();
  void OnClose();
  bool IsEarned() const { return _data && _data->achievementState.isFinished; }

  Ref<Label> _nameLabel, _descLabel, _effectLabel, _conditionLabel, _isOwnLabel, _tipsLabel;
  Ref<TextureWidget> _icon;
  Ref<Object> _ifOwnObj, _wearObj;
  Ref<Button> _wearBtn;

  Callback<int> _onClose;
  const path::LobbyAchievementMetal* _medal = nullptr;
  std::optional<Standing> _data;  ///< of the player's own
  int _state = UNCHANGED;
};

}  // namespace kx
