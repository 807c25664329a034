#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;
class UIGangFlag;
class UIPageScroll;

/// The page of the war news that tells what wins the battle. Beside that stand the prizes of the stages and the logs of
/// victory points, or in a battle of alliances their race.
class PanelWarNewsSituation : public Component {
  COMPONENT_CLASS(PanelWarNewsSituation);

 public:
  /// A way to earn victory points, and how many.
  struct Rule {
    std::string name, points;
  };
  /// "name#points*name#points". What is no such pair is logged and left out.
  static std::vector<Rule> ParseRules(const std::string& vPointRule);

  /// `OnSetTabs` hides the host's tabs while an alliance's log is shown, and brings them back.
  void Init(Callback<> OnSetTabs) { _OnSetTabs = std::move(OnSetTabs); }

 private:
  using Gang = ls::protocol::battlearrange::LogicGangRankInfo;
  using Logs = List<ls::protocol::login::Log>;
  enum InnerTab { StagePrizes, MyLog, EnemyLog };

  void Start() override;
  void UpdatePanel();
  void UpdatePanel_LeftSide();
  void OnTabClick(int tab);
  void ShowLog(const Logs& logs);

  void UpdatePanel_StagePrize();
  void OnFillData_StagePrize(const Ref<Object>& card, int index);
  void OnBtnGet(Ref<Object> button);

  void OnLogicGangRankRep(const ls::protocol::battlearrange::LogicGangRankRep::Data& ranks);
  void FillGang(const Ref<Object>& row, const Gang& gang) const;
  void OnBtnLog(Ref<Object> button);
  void OnBtnBack();
  void ShowGangLog(bool isShown);

  Ref<Label> _lbl_needWinPoint, _lbl_battlefieldTime;
  Ref<Grid> _rules;
  Ref<Object> _item;
  Ref<TabStrip> _personal;
  Ref<UIPageScroll> _scrollview_stagePrize;
  Ref<PanelScrollView> _scrollview_log, _scrollview_rank;
  Ref<Object> _myRank, _noLog, _noStage, _noGang;
  Ref<UIGangFlag> _myBadge;

  Callback<> _OnSetTabs;
  ShownList<std::string> _curList_log;
  ShownList<Gang> _gangs;
  int64_t _openedGang = 0;                          ///< whose log is on show; 0 for the ranking
  std::optional<Logs> _list_myLog, _list_enemyLog;  ///< each is fetched once
  bool _isFirst = true;                             ///< no stages were shown yet
};

}  // namespace kx
