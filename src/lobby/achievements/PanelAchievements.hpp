#pragma once

#include <map>

#include "protocol/lobby/role.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// The role's achievements, its own and those with its alliance, and the rewards for their steps.
class PanelAchievements : public Component {
  COMPONENT_CLASS(PanelAchievements);

 public:
  enum class Tab { None, Personal, Gang };  ///< the categories of the table

  Tab CurTab() const;

 private:
  using State = lobby::protocol::common::AchievementState;
  using Summary = lobby::protocol::common::CategorizedAchievementsSummary;

  void Wake() override;
  void OnTabChanged(int);
  void RequestTabData(Tab tab);
  void OnTabDataRep(const lobby::protocol::role::LobbyAchievementCategorizedRep::Data& data);
  void OnCommitBtnClick(Ref<Object> button);
  void OnReceiveRep(const lobby::protocol::role::LobbyAchievementReceiveRep::Data& data);
  void TakeTotals(int32_t points, const Summary& role, const Summary& gang);
  void RefreshTab();
  void RefreshList();
  void OnLookBtnClick();
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<Object> _personalTip, _gangTip, _nothing;
  Ref<Label> _totalPointsLabel, _finishCountLabel;
  Ref<PanelScrollView> _scrollView;

  std::map<Tab, Map<int32_t, State>> _tabData;  ///< of those that the lobby has told
  int32_t _achievementPoints = 0;
  Summary _roleSummary, _gangSummary;
  ShownList<State> _curShowList;
};

}  // namespace kx
