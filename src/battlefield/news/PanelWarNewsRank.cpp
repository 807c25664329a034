/*
 * Asks the server for one rank list and shows it, with the player's own line set apart. Init has
 * to come before Start, because Start picks the request by the stored tab. Fetch registers a
 * listener and sends the request, and the reply comes to OnList, which passes it on as commanders
 * or as alliances. The list is then searched for the player or his alliance, and GameManager keeps
 * the rank found on the commander and alliance tabs.
 */
#include "battlefield/news/PanelWarNewsRank.hpp"

#include "alliance/GangEntryManager.hpp"
#include "alliance/PanelJoinGangMessageBox.hpp"
#include "battlefield/news/WarNewsRankLine.hpp"
#include "battlefield/session/GameManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ChatManager.hpp"
#include "friends/FriendsManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace ls::protocol::battlearrange;
using ls::protocol::gang::BattlefieldGanginviteReq;
using ls::protocol::gang::BattlefieldGanginviteRes;

/// By tab: how the keys of its columns begin, and the key of its help.
constexpr std::pair<const char*, const char*> RANK_TEXTS[] = {
    {"WarNews_PersonalRank_Label_", "HELP_BATTLE_ROLE_RANK"},
    {"WarNews_CityRank_Label_", "HELP_BATTLE_CITY_RANK"},
    {"WarNews_FightRank_Label_", "HELP_BATTLE_FIGHT_RANK"},
    {"WarNews_GangRank_Label_", "HELP_BATTLE_GANG_RANK"},
};

const PlayerInfo& Me() { return PlayerManager::Instance()->MainPlayer(); }

}  // namespace

COMPONENT(PanelWarNewsRank) {
  Bind<&Self::_scrollview, &Self::_labels, &Self::_ownLabels, &Self::_lables_me, &Self::_bottom, &Self::_btnInfo,
       &Self::_empty, &Self::_myRankItem, &Self::_tabName, &Self::OnItemClick, &Self::OnBtnInfo,
       &Self::OnBtnJoinGangClick>(type);
}

void PanelWarNewsRank::Init(PanelWarNews::TabName tabName, bool gameover) {
  _tabName = tabName;
  _gameover = gameover;
}

void PanelWarNewsRank::Start() {
  if (!PlayerManager::Instance()) return;  // outside of battles there is nobody to ask
  // Both lists are bound to the same scroll view. That works because a panel asks for one kind of
  // list, so the other stays unused.
  _members.Bind(_scrollview, [this](const Ref<Object>& row, const Member& member) {
    row->Get<WarNewsRankLine>()->Show(member, Tab(), _gameover);
  });
  _gangs.Bind(_scrollview,
              [this](const Ref<Object>& row, const Gang& gang) { row->Get<WarNewsRankLine>()->Show(gang, _gameover); });
  _btnInfo->SetActive(!_gameover);
  switch (Tab()) {
    case PanelWarNews::PanelWarNews_Rank_Commander:
      return Fetch<LogicAllMemberRankReq, LogicAllMemberRankRep>();
    case PanelWarNews::PanelWarNews_Rank_City:
      return Fetch<LogicAllMemberCityRankReq, LogicAllMemberCityRankRep>();
    case PanelWarNews::PanelWarNews_Rank_Fight:
      return Fetch<LogicAllMemberBattleRankReq, LogicAllMemberBattleRankRep>();
    case PanelWarNews::PanelWarNews_Rank_Gang:
      SocketWorker::AddProtListener<SynGangRelationship>(this, &Self::OnSynGangRelationship);
      return Fetch<LogicGangRankReq, LogicGangRankRep>();
    default:
      return;
  }
}

/// From now on it shows every list of this kind, whoever has asked for it.
template <class Req, class Rep>
void PanelWarNewsRank::Fetch() {
  // The listener comes before the request, since nothing is chained to the request itself: its
  // reply is shown through OnList.
  SocketWorker::AddProtListener<Rep>(this, &Self::OnList<typename Rep::Data>);
  Request<Req, Rep>(this, {}, {.isRepeated = true});
  ChangeLabels();
}

/// He has joined one, be it from here, or has left it.
void PanelWarNewsRank::OnSynGangRelationship(const SynGangRelationship::Data&) {
  // The reply arrives through the listener that Fetch registered for this tab. After the battle
  // the result stays as it was.
  if (!_gameover) Request<LogicGangRankReq, LogicGangRankRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

template <class Reply>
void PanelWarNewsRank::OnList(const Reply& reply) {
  // The branch is chosen at compile time, because the two kinds of reply hold their lists in
  // differently named fields.
  if constexpr (std::same_as<Reply, LogicGangRankRep::Data>) {
    UpdateGangRankPanel(reply.gangRankInfoList);
  } else {
    UpdatePanel(reply.allMemberList);
  }
}

void PanelWarNewsRank::ChangeLabels() {
  for (size_t i = 0; i < _labels.size(); ++i) {
    // On the city tab, column 2 gets "WarNews_CityRank_Label_2". The tab serves as index, so it
    // must be one of the four rank tabs; Start calls Fetch for no other. _ownLabels needs at least
    // as many entries as _labels.
    const std::string key = RANK_TEXTS[_tabName].first + std::to_string(i);
    _labels[i]->SetKey(key);
    _ownLabels[i]->SetKey(i == 0 ? "WarNews_Label_0_my" : key);
  }
}

void PanelWarNewsRank::UpdatePanel(const List<Member>& members) {
  // Tuples compare from left to right, and false is less than true. Someone of rank 1 without a
  // city has the key (false, true, 1), which is greater than (false, false, 9), and whoever has
  // quit has a greater key than those who haven't.
  _members.Show(members,
                [](const Member& member) { return std::tuple(member.isQuit, member.cityNum == 0, member.rank); });
  _empty->SetActive(members.IsEmpty());
  const Member* own = _members.Find([](const Member& member) { return member.roleId == Me()._id; });
  ShowOwnLine(true);
  if (!own) return _myRankItem->ShowNobody();
  _myRankItem->Show(*own, Tab(), _gameover);
  const auto manager = GameManager::Instance();
  // The city and fight lists rank by other figures, so they leave the stored rank alone. The
  // alliance's rank is passed back in unchanged, as both are set together.
  if (Tab() == PanelWarNews::PanelWarNews_Rank_Commander) manager->SetRankData(own->rank, manager->RankData().gangRank);
}

void PanelWarNewsRank::UpdateGangRankPanel(const List<Gang>& gangs) {
  _gangs.Show(gangs, [](const Gang& gang) { return gang.rank; });
  _empty->SetActive(gangs.IsEmpty());
  const bool hasGang = Me()._ganId > 0;
  _bottom->SetActive(!hasGang && !_gameover);
  // Without an alliance nothing is looked for and the own line is hidden. With one that isn't in
  // the list, the line stays and shows dashes. In both cases the stored rank is kept.
  const Gang* own = _gangs.Find([&](const Gang& gang) { return hasGang && gang.gangId == Me()._ganId; });
  ShowOwnLine(hasGang);
  if (!own) return _myRankItem->ShowNobody();
  _myRankItem->Show(*own, _gameover);
  GameManager::Instance()->SetRankData(GameManager::Instance()->RankData().roleRank, own->rank);
}

void PanelWarNewsRank::ShowOwnLine(bool isShown) {
  _lables_me->SetActive(isShown);
  _myRankItem->GetObject().SetActive(isShown);
}

// What can be done with those in the list.

void PanelWarNewsRank::OnItemClick(Ref<Object> row) {
  if (Tab() == PanelWarNews::PanelWarNews_Rank_Gang) {
    GangEntryManager::LookOverGangInfo(_gangs.Of(row).gangId, false);
  } else if (const Member& member = _members.Of(row); member.roleId != Me()._id) {
    ShowMenu(member, row->ToWorld({50, 0, 0}));
  }
}

void PanelWarNewsRank::ShowMenu(const Member& member, const Vec3& place) {
  // The menu's actions run later, when a new reply may have replaced the list. They therefore hold
  // copies of the name and the ids, not the reference to the member.
  const std::string name = member.name.Stored();
  const auto chat = [this, name] {
    ChatManager::Instance()->ChatPrivate(name, -1);
    if (!_gameover) ClosePopup(this);
  };
  PlayerMenu menu(member.roleId, name);
  menu.Details(name)
      .Add("POPUP_MENU_PRIVATE_CHAT", {this, chat})
      .Add("POPUP_MENU_ADD_FRIEND", {this, [name] { FriendsManager::RequestAddFriend(name); }})
      .Add("POPUP_MENU_BLACK_LIST", {this, [name] { FriendsManager::RequestAddBlack(name); }});
  // Inviting is offered only if the player has an alliance and the other's gangId is negative. The
  // ids are those from the moment the menu was opened.
  if (Me()._ganId > 0 && member.gangId < 0) {
    const BattlefieldGanginviteReq::Data invitation{Me()._id, member.roleId, Me()._ganId};
    const auto invite = [this, invitation] {
      Request<BattlefieldGanginviteReq, BattlefieldGanginviteRes>(this, invitation).Then([](const auto&) {
        UIManager::ShowErrorMessage(Localization::Get("CmdGangInviteOK"), true);
      });
    };
    menu.Add("ROLE_INFO_LB5", {this, invite});
  }
  menu.Show(place, Pivot::Left);
}

void PanelWarNewsRank::OnBtnInfo() { UIManager::ShowInfo(RANK_TEXTS[_tabName].second); }

void PanelWarNewsRank::OnBtnJoinGangClick() { PanelJoinGangMessageBox::Open(); }

}  // namespace kx
