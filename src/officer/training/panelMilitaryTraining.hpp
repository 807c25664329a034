#pragma once

#include "app/kx.hpp"
#include "protocol/lobby/drill.hpp"

namespace kx {

class panelMilitaryTrainingItem;

/// The drills that the role can send its commanders to.
class panelMilitaryTraining : public Component {
  COMPONENT_CLASS(panelMilitaryTraining);

 public:
  /// Opens the window, or tells the player which level he needs.
  static void Open();
  /// The level that the role needs for it.
  static int32_t GetValueLimit();

 private:
  using LobbyOfficerDetail = lobby::protocol::officer::LobbyOfficerDetail;
  using Item = panelMilitaryTrainingItem;

  void Start() override;
  void InitRequest();
  void InitData(const lobby::protocol::drill::LobbyDrillInfoRes::Data& reply);

  void OnClickBtn(Ref<Object> button);
  void OnClickOfficer(Ref<Object> slot);
  void SelectOfficer(const Item& item);
  void StartRequest(int32_t nBattleId);
  void RewardRequest(int32_t nBattleId);
  void OnFailure(int32_t code);
  void SetItemOfficerData(int32_t nBattleId, const std::vector<LobbyOfficerDetail>& officersSelected);
  /// None for a drill that isn't listed.
  Ref<Item> ItemOf(int32_t nBattleId) const;
  void OnClose();

  Ref<Object> m_UITable, m_ItemObj, _empty;
};

}  // namespace kx
