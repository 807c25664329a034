#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::relation {

// Relations are codes of DiplomacyType, roles are named by their id.

/// How the other roles stand to the player. The world is not entered without it.
struct SynRelationship {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 500);
  struct Data {
    List<int64_t> enemies;
    List<int64_t> friends;
    List<int64_t> neutrals;
    List<int64_t> surrenders;
  };
};

/// What changed since. Take out first, then add.
struct RelationChange {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 501);
  struct Data {
    List<int64_t> addenemies;
    List<int64_t> remenemies;
    List<int64_t> addfriends;
    List<int64_t> remfriends;
    List<int64_t> addneutralas;
    List<int64_t> remneutralas;
    List<int64_t> addsurrenders;
  };
};

/// Asks a player for another relation.
struct ReqAddRelation {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 502);
  struct Data {
    int32_t typeId = 0;
    Text addname;  ///< the player is named, not numbered
  };
};

/// Whether the relation changes.
struct AddRelationRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 503);
  struct Data {
    int32_t retCode = 0;
    int32_t typeId = 0;
    Text addname;
    int32_t fromRelationType = 0;  ///< the relation so far
  };
};

/// Somebody asks for another relation.
struct NotifyRelation {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 504);
  struct Data {
    int32_t typeId = 0;
    int64_t srcRole = 0;
    Text srcName;
  };
};

/// Answers somebody who asked for another relation.
struct ResponseRelation {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 505);

  static constexpr int32_t Accept = 100;
  static constexpr int32_t Refuse = 101;

  struct Data {
    int32_t select = 0;
    int32_t typeId = 0;
    int64_t srcRole = 0;  ///< who asked
    Text srcName;
    int32_t sceneId = 0;           ///< the battle
    int64_t roleId = 0;            ///< who answers
    int64_t pushId = 0;            ///< the message answered
    int64_t relationReqToken = 0;  ///< came with that message
  };
};

/// Asks how roles stand to the player.
struct GetMyRelationsOfRolesReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 506);
  struct Data {
    List<int64_t> roleIds;
  };
};

/// How roles stand to the player.
struct GetMyRelationsOfRolesRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 507);
  struct Data {
    Map<int64_t, int32_t> relations;  ///< by role
  };
};

/// Asks for the player's allies.
struct GetMyAllyRolesReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 508);
  struct Data {};
};

/// The player's allies.
struct GetMyAllyRolesRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 509);
  struct Data {
    List<SendBirdSearchRoleBean> relations;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::relation
