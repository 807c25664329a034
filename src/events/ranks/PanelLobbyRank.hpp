#pragma once

#include "events/ranks/rank_lines.hpp"
#include "protocol/lobby/login.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// The rank lists of roles and of alliances, with the player's own line below. Each choice of a tab asks anew.
class PanelLobbyRank : public Component {
  COMPONENT_CLASS(PanelLobbyRank);
  using RoleRanks = lobby::protocol::ranklist::LobbyRoleRanklistRep::Data;
  using GangRanks = lobby::protocol::ranklist::LobbyGangRanklistRep::Data;

 public:
  enum SelectType { RoleRank, GangRank };

 private:
  template <class Bean>
  struct Placed {
    int32_t place = 0;
    Bean bean;
    bool isMine = false;
  };
  using RoleLine = Placed<lobby::protocol::ranklist::RoleRankListBean>;
  using GangLine = Placed<lobby::protocol::ranklist::GangRankListBean>;

  void Wake() override;
  void OnToggleCatalog(int tab);
  void AskForRanks(int tab, bool isMasked);
  void OnSynced(const lobby::protocol::login::LobbySynRoleInfoRep::Data& role, int64_t formerGang);
  void OnLobbyRoleRanklistRep(const RoleRanks& reply);
  void OnLobbyGangRanklistRep(const GangRanks& reply);
  template <class Bean>
  static void ShowRanks(ShownList<Placed<Bean>>& list, const Map<int32_t, Bean>& ranks, int32_t ownPlace);
  /// Shows the player's own line, or why he has none.
  void UpdateMyRank(SelectType list, const Ref<Component>& line, int32_t position);
  void HideMyRank();

  void OnRoleNameClick(Ref<Object> row);
  void OnGangClick(Ref<Object> row);
  void OnJoinGangClick();
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<PanelScrollView> _roleScrollView, _gangScrollView;
  Ref<RoleRankLine> _myRankItem;
  Ref<GangRankLine> _gangRankItem;
  Ref<Label> _lbDetail;
  Ref<Object> _joinGangBtn, _noGangs;
  ShownList<RoleLine> _roles;
  ShownList<GangLine> _gangs;
};

}  // namespace kx
