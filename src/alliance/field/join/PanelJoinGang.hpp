#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "alliance/widgets/GangFounding.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gang.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// A battle's window for a player without an alliance: those to join, and the page to found one.
class PanelJoinGang : public Component {
  COMPONENT_CLASS(PanelJoinGang);

 public:
  /// "Join" or "Build".
  void InitTab(std::string_view name);

 private:
  using Gang = ls::protocol::gang::LogicGangRecommendBean;
  using Terms = ls::protocol::gang::BattleFieldCreateGangInfoRes::Data;
  enum View { Recommended, Applied, All, ViewCount };

  void Wake() override;
  void Frame() override;
  void OnToggleCatalog(int tab);
  void OnClose();

  void OnSearchToggle(int view);
  void RequestRecommended(int32_t page);
  void OnRecommendClick() { RequestRecommended(_pageNum); }
  void OnSearchBtnClick();
  void OnGangRecommendRes(const ls::protocol::gang::GangRecommendRes::Data& reply);
  void Keep(View view, const List<Gang>& gangs);
  void ShowList(View view);

  void OnGangItemClick(Ref<Object> row);
  void OnJoinClick(Ref<Object> button);
  void OnConfireJoinGang(int64_t gangId);
  void OnBattlefieldJoinGangApplyRes(const ls::protocol::gang::BattlefieldJoinGangApplyRes::Data& reply);
  void OnAdmitted(const ls::protocol::gang::BattlefiedlApproveGangRes::Data& reply);
  void OnRefused(const ls::protocol::common::RequestRes::Data& result);

  void OnBattleFieldCreateGangInfoRes(const Terms& terms);
  void OnCreatGangClick(const GangFounding::Wish& wish);
  void OnFounded(int64_t gangId, const std::string& name, const std::string& badge);

  Ref<TabStrip> _tabs, _views;
  Ref<PanelScrollView> _scrollView;
  Ref<Object> _none, _more;
  Ref<TextInput> _inputSearch;
  Ref<GangFounding> _founding;

  std::array<std::optional<List<Gang>>, ViewCount> _lists;
  std::optional<Terms> _createGangData;
  bool _isFounded = false;  ///< he is being congratulated
  ShownList<Gang> _curData;
  int32_t _pageNum = 0;
  int64_t _tappedGangId = 0;  ///< the receipt of an application doesn't name the alliance
};

}  // namespace kx
