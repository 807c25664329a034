#pragma once

#include <string_view>

#include "alliance/widgets/GangFounding.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/login.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// The lobby's window for a role without an alliance: those to join, and the page to found one.
class PanelLobbyJoinGang : public Component {
  COMPONENT_CLASS(PanelLobbyJoinGang);

 public:
  using Gang = lobby::protocol::gang::LobbyGangRank;
  enum View { Recommended, Ranked, Applied, All, Newest };
  static constexpr size_t SEARCH_MAX_NUM = 30;

  /// What a view shows of a list, in its order.
  static List<Gang> Select(const List<Gang>& gangs, View view);

  /// "Join" or "Build".
  void InitTab(std::string_view name);

 private:
  using Gangs = lobby::protocol::gang::LobbyGangRankRep::Data;

  void Wake() override;
  void Start() override;
  void OnLobbyGangRankRep(const Gangs& reply);
  void OnLobbyApplyJoinGangRep(const lobby::protocol::gang::LobbyApplyJoinGangRep::Data& reply);
  void OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& reply);

  void OnToggleCatalog(int tab);
  void OnSearchToggle(int view);
  void OnSearchBtnClick();
  void OnRecommendClick();
  void OnGangItemClick(Ref<Object> row);

  void OnCreatGangClick(const GangFounding::Wish& wish);
  void OnFounded(int64_t gangId, const std::string& name, const std::string& badge);
  void OnClose();

  Ref<TabStrip> _tabs, _views;
  Ref<PanelScrollView> _scrollView;
  Ref<Object> _none, _more;
  Ref<TextInput> _inputSearch;
  Ref<GangFounding> _founding;

  std::optional<Gangs> _allData;
  ShownList<Gang> _shown;
  bool _canjoinGang = false;  ///< an alliance was looked at that would take the role in at once
};

}  // namespace kx
