#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::accountBind {

// Kinds of accounts: 1 game centre, 2 social network, 3 play store.

/// An outside account and the role it belongs to.
struct BindAccount {
  Text accountCoin;  ///< sprite of the role's head
  Text accountName;  ///< the role's
  int32_t accountExp = 0;
  int32_t accountMaxExp = 0;
  int32_t accountTitle = 0;     ///< the role's level
  Text nickName;                ///< the account's name on its own service
  bool accountIsChange = true;  ///< has to be confirmed again
  Text accountId;
};

/// Asks for the role's bound accounts.
struct LobbyAccountBindInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1950);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The role's bound accounts.
struct LobbyAccountBindInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1951);
  struct Data {
    int32_t resultCode = 0;
    Map<int32_t, BindAccount> bindMap;  ///< by kind
  };
};

/// Binds an account to the role.
struct LobbyAccountBindReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1952);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t type = 0;  ///< the kind; 10 claims the reward for a visit to the social page
    Text account;
    Text nickName;
    int32_t oldUserId = 0;  ///< who had the account, or 0
  };
};

/// The role's bound accounts after that.
struct LobbyAccountBindRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1953);
  struct Data {
    int32_t resultCode = 0;
    Map<int32_t, BindAccount> bindMap;  ///< by kind
  };
};

/// Asks for the role that another user has with an account.
struct LobbySelectAccountInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1954);
  struct Data {
    int64_t roleId = 0;
    int32_t userId = 0;
    int32_t accountType = 0;
    Text sessionId;
  };
};

/// That role.
struct LobbySelectAccountInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1955);
  struct Data {
    BindAccount bindInfo;
  };
};

/// Asks for a token with which the companion app acts for the role.
struct LobbyCommunityAppBindGameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1956);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The token.
struct LobbyCommunityAppBindGameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1957);
  struct Data {
    Text token;
    int64_t roleId = 0;
    int32_t userId = 0;
    int64_t servertime = 0;
  };
};

/// Unused.
struct LobbyBrakmorBindGameReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1958);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// Unused.
struct LobbyBrakmorBindGameRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1959);
  struct Data {};
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::accountBind
