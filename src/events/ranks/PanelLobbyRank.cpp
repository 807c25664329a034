/*
 * Shows the rank lists of roles and alliances and the player's own place in them. Choosing a tab
 * hides his line and sends a request; the reply refills its list, and UpdateMyRank then decides
 * what stands below. A role sync that changes his alliance requests the selected list again. Taps
 * on a row look up the line behind it in _roles or _gangs.
 */
#include "events/ranks/PanelLobbyRank.hpp"

#include "alliance/GangEntryManager.hpp"
#include "alliance/PanelJoinGangMessageBox.hpp"
#include "friends/FriendsManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "lobby/role/RoleSync.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using namespace lobby::protocol::ranklist;

COMPONENT(PanelLobbyRank) {
  Bind<&Self::_tabs, &Self::_roleScrollView, &Self::_gangScrollView, &Self::_myRankItem, &Self::_gangRankItem,
       &Self::_lbDetail, &Self::_joinGangBtn, &Self::_noGangs, &Self::OnRoleNameClick, &Self::OnGangClick,
       &Self::OnJoinGangClick, &Self::OnClose>(type);
}

void PanelLobbyRank::Wake() {
  SocketWorker::AddProtListener<LobbyRoleRanklistRep>(this, &Self::OnLobbyRoleRanklistRep);
  SocketWorker::AddProtListener<LobbyGangRanklistRep>(this, &Self::OnLobbyGangRanklistRep);
  _roles.Bind(_roleScrollView, [](const Ref<Object>& row, const RoleLine& line) {
    row->Get<RoleRankLine>()->Show(line.bean, line.place, line.isMine);
  });
  _gangs.Bind(_gangScrollView, [](const Ref<Object>& row, const GangLine& line) {
    row->Get<GangRankLine>()->Show(line.bean, line.place, line.isMine);
  });
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
  RoleSync::Instance()->OnSynced.Add(this, &Self::OnSynced);
}

void PanelLobbyRank::OnToggleCatalog(int tab) {
  // Hidden until the reply comes, so that the former tab's line doesn't stand below the new list.
  HideMyRank();
  AskForRanks(tab, true);
}

void PanelLobbyRank::AskForRanks(int tab, bool isMasked) {
  const RequestOptions options{.isMasked = isMasked, .isRepeated = true};
  if (tab == RoleRank) {
    Request<LobbyRoleRanklistReq, LobbyRoleRanklistRep>(this, {}, options);
  } else {
    Request<LobbyGangRanklistReq, LobbyGangRanklistRep>(this, {}, options);
  }
}

/// The player may join an alliance out of the list.
void PanelLobbyRank::OnSynced(const lobby::protocol::login::LobbySynRoleInfoRep::Data& role, int64_t formerGang) {
  // Syncs that fail or leave the alliance as it was cause no request. This one comes without a
  // choice by the player, so it isn't masked.
  if (role.retCode == 0 && role.gangId != formerGang) AskForRanks(_tabs->Selected(), false);
}

template <class Bean>
void PanelLobbyRank::ShowRanks(ShownList<Placed<Bean>>& list, const Map<int32_t, Bean>& ranks, int32_t ownPlace) {
  List<Placed<Bean>> lines;
  // The map's key is the place. With an own place of 3, the line under key 3 is marked as the
  // player's.
  for (const auto& [place, bean] : ranks) lines.Add({place, bean, place == ownPlace});
  list.Show(lines, [](const Placed<Bean>& line) { return line.place; });
}

void PanelLobbyRank::OnLobbyRoleRanklistRep(const RoleRanks& reply) {
  ShowRanks(_roles, reply.roleRankListMap, reply.selfRankPosition);
  // Without a place the line keeps its old content, which is harmless because UpdateMyRank hides
  // it.
  if (reply.selfRankPosition >= 0) _myRankItem->Show(reply.selfRankInfo, reply.selfRankPosition, true);
  UpdateMyRank(RoleRank, _myRankItem, reply.selfRankPosition);
}

void PanelLobbyRank::OnLobbyGangRanklistRep(const GangRanks& reply) {
  ShowRanks(_gangs, reply.gangRankListMap, reply.selfGangRankPosition);
  _noGangs->SetActive(reply.gangRankListMap.IsEmpty());
  _gangRankItem->Show(reply.selfGangRankInfo, reply.selfGangRankPosition, true);
  UpdateMyRank(GangRank, _gangRankItem, reply.selfGangRankPosition);
}

// There are three outcomes: a ranked player sees his line, one without a place sees
// "GANG_NOT_IN_RANK", and on the alliance tab one without an alliance sees "LOBBY_RANK_TIP" and
// the join button. Lacking an alliance outweighs the position: with a gangId of 0 and a position
// of 0, he still gets the tip. Otherwise 0 counts as ranked and negative values don't.
void PanelLobbyRank::UpdateMyRank(SelectType list, const Ref<Component>& line, int32_t position) {
  // The reply may belong to the tab that was left. Its list has been filled by then, but the part
  // below belongs to the selected tab.
  if (list != _tabs->Selected()) return;  // a late reply
  const bool lacksGang = list == GangRank && GameLobbyManager::EnterBattleData.gangId <= 0;
  const bool isRanked = !lacksGang && position >= 0;
  line->GetObject().SetActive(isRanked);
  _lbDetail->GetObject().Parent()->SetActive(!isRanked);
  _lbDetail->SetText(Localization::Get(lacksGang ? "LOBBY_RANK_TIP" : "GANG_NOT_IN_RANK"));
  _joinGangBtn->SetActive(lacksGang);
}

void PanelLobbyRank::HideMyRank() {
  _myRankItem->GetObject().SetActive(false);
  _gangRankItem->GetObject().SetActive(false);
  _lbDetail->GetObject().Parent()->SetActive(false);
}

void PanelLobbyRank::OnRoleNameClick(Ref<Object> row) {
  constexpr std::string_view NO_GANG = "--";
  const RoleRankListBean& role = _roles.Of(row).bean;
  PlayerMenu menu(role.roleId, role.roleName.Stored());
  menu.Details();
  // On his own row the player gets the details alone.
  if (role.roleId != GameLobbyManager::EnterBattleData.roleId) {
    // The menu's actions run later, when a new reply may have replaced the row, so they hold a
    // copy of the name instead of a reference to the role.
    const std::string name = role.roleName.Stored();
    menu.PrivateChat()
        .Add("POPUP_MENU_ADD_FRIEND", {nullptr, [name] { FriendsManager::RequestAddFriend(name); }})
        .Add("POPUP_MENU_BLACK_LIST", {nullptr, [name] { FriendsManager::RequestAddBlack(name); }})
        .Mail();
    // A role without an alliance carries "--" as its name, so a test for empty text would miss it.
    if (role.gangName.Stored() == NO_GANG) menu.InviteJoinGang();
  }
  menu.Show(row->ToWorld({50, 0, 0}), Pivot::Left);
}

void PanelLobbyRank::OnGangClick(Ref<Object> row) {
  GangEntryManager::LookOverGangInfo(_gangs.Of(row).bean.gangId, false);
}

void PanelLobbyRank::OnJoinGangClick() {
  PanelJoinGangMessageBox::Open();
  OnClose();
}

void PanelLobbyRank::OnClose() { ClosePopup(this); }

}  // namespace kx
