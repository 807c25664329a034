// Accounts of other services that a role can be bound to. A visit to the game's page is reported that way, too, and
// rewarded once.

#include "config/kinds.hpp"
#include "protocol/lobby/accountBind.hpp"
#include "server/lobby/accounts/credentials.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

// A role that has none saved yet starts as not rewarded.
struct PageVisit {
  bool isRewarded = false;
};

struct OutsideAccounts {
  struct Outside {
    kxio::Text wid, nickName;
  };
  // By the kinds 1 to 3 that BindOutsideAccount lets in. Each is bound once at most, since nothing
  // here replaces or removes an entry.
  kxio::Map<int32_t, Outside> byKind;
};

namespace {

using namespace kx::lobby::protocol::accountBind;
using namespace kx::protocol::auth;

// The figures are the role's present ones, read anew for each reply; only the nickname comes from
// the binding.
BindAccount DescribeBinding(const World& world, const Role& role, const kxio::Text& nickName) {
  return {.accountCoin = role.headId,
          .accountName = role.name,
          .accountExp = role.exp,
          .accountMaxExp = world.ExpOfLevel(role.level),
          .accountTitle = role.level,
          .nickName = nickName,
          .accountIsChange = false};
}

kxio::Map<int32_t, BindAccount> BindingsOf(const Session& session) {
  kxio::Map<int32_t, BindAccount> bindings;
  for (const auto& [kind, outside] : session.role.State<OutsideAccounts>().byKind) {
    bindings.Add(kind, DescribeBinding(session.world, session.role, outside.nickName));
  }
  return bindings;
}

AccountBindAuthCheckRep::Data TellHolder(World& world, const AccountBindAuthCheckReq::Data& ask) {
  const Account* holder = FindAccountByWid(world, ask.accountName.Stored());
  return {holder ? holder->userId : 0};
}

/// Changes nothing, since it bears no session. The lobby's request that follows does the binding.
AccountBindAuthConfireRep::Data ConfirmOutsideAccount(World& world, const AccountBindAuthConfireReq::Data& ask) {
  const Account* holder = FindAccountByWid(world, ask.accountName.Stored());
  // Taken means by another user who already has a role. An account without a role doesn't stand in
  // the way, and neither does the asker's own.
  return {holder && holder->roleId != 0 && holder->userId != ask.userId ? AccountTaken : Success};
}

/// Nothing for a user without a role. What he is called elsewhere is his own affair, so his role's name stands for it.
LobbySelectAccountInfoRep::Data DescribeHolder(Session& session, const LobbySelectAccountInfoReq::Data& ask) {
  const auto holder = session.world.accounts.find(ask.userId);
  if (holder == session.world.accounts.end() || holder->second.roleId == 0) return {};
  const Role& role = session.world.GetRole(holder->second.roleId);
  return {DescribeBinding(session.world, role, role.name)};
}

void RewardVisit(Session& session) {
  constexpr int32_t REWARD = 50;
  PageVisit& visit = session.role.State<PageVisit>();
  // Checked before anything is given, and marked only after Grant has returned: a second visit is
  // refused, and a Grant that throws leaves the reward open.
  if (visit.isRewarded) throw Refusal(GiftUsed);
  Grant(session.world, session.role, {{Good::DIAMONDS, REWARD}});
  visit.isRewarded = true;
}

void BindOutsideAccount(Session& session, const LobbyAccountBindReq::Data& ask) {
  constexpr int32_t FIRST_KIND = 1, LAST_KIND = 3;
  if (ask.type < FIRST_KIND || ask.type > LAST_KIND || ask.account.IsEmpty()) throw Refusal(NoAccount);
  auto& bound = session.role.State<OutsideAccounts>().byKind;
  // A kind that is bound stays as it is, even when the same account is sent again.
  if (bound.Contains(ask.type)) throw Refusal(BoundAlready);
  const Account* holder = FindAccountByWid(session.world, ask.account.Stored());
  // Much the same rule as in ConfirmOutsideAccount, but told by the role, so an id that already
  // leads to this role can be bound to it. It is checked again because that request reserved
  // nothing.
  if (holder && holder->roleId != 0 && holder->roleId != session.role.id) throw Refusal(AccountTaken);
  bound.Add(ask.type, {ask.account, ask.nickName});
}

LobbyAccountBindRep::Data BindToRole(Session& session, const LobbyAccountBindReq::Data& ask) {
  constexpr int32_t VISIT = 10;
  // The kind 10 lies outside the range that BindOutsideAccount accepts, so it must be sorted out
  // first.
  if (ask.type == VISIT) {
    RewardVisit(session);
  } else {
    BindOutsideAccount(session, ask);
  }
  return {Success, BindingsOf(session)};
}

const Feature binding = {
    Saved<PageVisit>("pageVisit"),
    Saved<OutsideAccounts>("outsideAccounts"),
    RedPoint(RemindKey::LikePage, [](Session& session) { return !session.role.State<PageVisit>().isRewarded; }),
    On<AccountBindAuthCheckReq, AccountBindAuthCheckRep>(TellHolder),
    On<AccountBindAuthConfireReq, AccountBindAuthConfireRep>(ConfirmOutsideAccount),
    On<LobbySelectAccountInfoReq, LobbySelectAccountInfoRep>(DescribeHolder),
    On<LobbyAccountBindReq, LobbyAccountBindRep>(BindToRole),
    On<LobbyAccountBindInfoReq, LobbyAccountBindInfoRep>([](Session& session, const LobbyAccountBindInfoReq::Data&) {
      return LobbyAccountBindInfoRep::Data{Success, BindingsOf(session)};
    }),
};

}  // namespace

// Goes through the roles, and through the kinds that each has bound; a role without such a record
// is passed over. If two roles bear the same id, the first in the order of world.roles wins. The
// account returned is the world's own and no copy, so changes to it last.
Account* FindByOutsideAccount(World& world, const std::string& wid) {
  for (const auto& [id, role] : world.roles) {
    const auto* accounts = role.FindState<OutsideAccounts>();
    if (!accounts) continue;
    for (const auto& [kind, outside] : accounts->byKind) {
      if (outside.wid.Stored() == wid) return &world.accounts.at(role.userId);
    }
  }
  return nullptr;
}

}  // namespace server
