/*
 * Turns a push message's type number and JSON parameters into what screens show: title, icon, tab,
 * switch and battlefield name. The table's row for a kind is looked up by its number, and built-in
 * keys or defaults step in where the row is missing. Two kinds take their titles from the message
 * itself, so those go through ParsePushParams first. Nothing is remembered between calls: each
 * answer comes from the configuration and the current language, which have to be loaded before.
 */
#include "pushes/push_kinds.hpp"

#include <algorithm>

#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "config/client.hpp"
#include "engine/data/json.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

using enum PushMsgType;

// Holds the key and not the words, so that a title follows the language that is current when it is
// asked for.
struct TitleKey {
  PushMsgType type;
  const char* key;
};
/// The kinds that are missing here are named by the table alone.
constexpr TitleKey TITLE_KEYS[] = {
    {PromoteToRoomLeader, "PUSH_MSG_TITLE_PROMOTE_TO_ROOM_LEADER"},
    {BattleUpdated, "PUSH_MSG_TITLE_BATTLE_UPDATED"},
    {CenterBuildingDestroyed, "PUSH_MSG_TITLE_CENTER_BUILDING_DESTROYED"},
    {DeclaredWar, "PUSH_MSG_TITLE_DECLARED_WAR"},
    {ReinforceApply, "PUSH_MSG_TITLE_REINFORCE_APPLY"},
    {AllocateWarAwards, "PUSH_MSG_TITLE_ALLOCATE_WAR_AWARDS"},
    {GangProduceFinished, "PUSH_MSG_TITLE_GANG_PRODUCE_FINISHED"},
    {AgreeWar, "PUSH_MSG_TITLE_AGREE_WAR"},
    {GangGift, "PUSH_MSG_TITLE_GANG_GIFT"},
    {CanEnterBattle, "PUSH_MSG_TITLE_CAN_ENTER_BATTLE"},
    {BeChallenged, "PUSH_MSG_TITLE_BE_CHALLENGED"},
    {JoinChallengedBattle, "PUSH_MSG_TITLE_JOIN_CHALLENGED_BATTLE"},
    {GangBattleOpened, "PUSH_MSG_TITLE_GANG_BATTLE_OPENED"},
    {BeInvitedToRoom, "PUSH_MSG_TITLE_BE_INVITED_TO_ROOM"},
    {FriendRequest, "PUSH_MSG_TITLE_FRIEND_REQUEST"},
    {GangRequest, "PUSH_MSG_TITLE_GANG_REQUEST"},
    {GangAddPoint, "PUSH_MSG_TITLE_GANG_ADD_POINT"},
    {GangUpdatePoint, "PUSH_MSG_TITLE_GANG_UPDATE_POINT"},
    {GangDeletePoint, "PUSH_MSG_TITLE_GANG_DELETE_POINT"},
    {RefuseFriend, "PUSH_MSG_TITLE_REFUSE_FRIEND"},
    {RefuseGang, "PUSH_MSG_TITLE_REFUSE_GANG"},
    {RefuseChallenged, "PUSH_MSG_TITLE_REFUSE_WAR"},
    {AgreeFriend, "PUSH_MSG_TITLE_AGREE_FRIEND"},
    {AgreeGang, "PUSH_MSG_TITLE_AGREE_GANG"},
    {BattleKickOff, "PUSH_MSG_TITLE_BATTLE_KICK_OFF"},
    {RoomKickOff, "PUSH_MSG_TITLE_ROOM_KICK_OFF"},
    {BuildUnderAttack, "PUSH_MSG_TITLE_BUILD_UNDER_ATTACK"},
    {GangBuildUnderAttack, "PUSH_MSG_TITLE_GANG_BUILD_UNDER_ATTACK"},
    {ArmyUnderAttack, "PUSH_MSG_TITLE_ARMY_UNDER_ATTACK"},
    {EnemyEnterTerritory, "PUSH_MSG_TITLE_ENEMY_ENTER_TERRITORY"},
    {EnemyEnterGangTerritory, "PUSH_MSG_TITLE_ENEMY_ENTER_GANG_TERRITORY"},
    {BuildComplete, "PUSH_MSG_TITLE_BUILD_COMPLETE"},
    {BuildLevelUp, "PUSH_MSG_TITLE_BUILD_LEVEL_UP"},
    {GangBuildComplete, "PUSH_MSG_TITLE_GANG_BUILD_COMPLETE"},
    {GangBuildLevelUp, "PUSH_MSG_TITLE_GANG_BUILD_LEVEL_UP"},
    {ArmsComplete, "PUSH_MSG_TITLE_ARMS_COMPLETE"},
    {TransportComplete, "PUSH_MSG_TITLE_TRANSPORT_COMPLETE"},
    {TransportReceive, "PUSH_MSG_TITLE_TRANSPORT_RECEIVE"},
    {TransportFailed, "PUSH_MSG_TITLE_TRANSPORT_FAILED"},
    {MiracleRefresh, "PUSH_MSG_TITLE_MIRACLE_REFRESH"},
    {RebuildGangCityComplete, "PUSH_MSG_TITLE_REBUILD_GANG_CITY_COMPLETE"},
    {RebuildGangRelicComplete, "PUSH_MSG_TITLE_REBUILD_GANG_RELIC_COMPLETE"},
    {CitySupplyDown, "PUSH_MSG_TITLE_CITY_SUPPLY_DOWN"},
    {ArmySupplyDown, "PUSH_MSG_TITLE_ARMY_SUPPLY_DOWN"},
    {PlayerOwnNoneCity, "PUSH_MSG_TITLE_PLAYER_OWN_NONE_CITY"},
    {ReinforceTime, "PUSH_MSG_TITLE_REINFORCE_TIME"},
    {GangKickOff, "PUSH_MSG_TITLE_GANG_KICK_OFF"},
    {GangDissolve, "PUSH_MSG_TITLE_GANG_DISSOLVE"},
    {ReceiveSpoils, "PUSH_MSG_TITLE_RECEIVE_SPOILS"},
    {BattleClose, "PUSH_MSG_TITLE_BATTLE_CLOSE"},
    {GangStoreRefresh, "PUSH_MSG_TITLE_GANG_STORE_REFRESH"},
    {BattleDipAllianceReq, "PUSH_MSG_TITLE_BATTLE_DIP_ALLIANCE_REQ"},
    {BattleDipNeutralityReq, "PUSH_MSG_TITLE_BATTLE_DIP_NEUTRALITY_REQ"},
    {GangMemberPrivateChat, "PUSH_MSG_TITLE_GANG_MEMBER_PRIVATE_CHAT"},
    {GangMail, "PUSH_MSG_TITLE_GANG_MAIL"},
    {SpecialBossAppear, "PUSH_MSG_TITLE_SPECIAL_BOSS_APPEAR"},
    {PlayerGetSpecialReward, "PUSH_MSG_TITLE_GET_SPECIAL_REWARD"},
    {TowardWinMoveOn, "PUSH_MSG_TITLE_TOWARD_WIN_MOVE_ON"},
    {CleanOutSoon, "PUSH_MSG_TITLE_CLEAN_OUT"},
    {PersonalDiplomaticRequest, "PUSH_MSG_PERSONAL_DIPLOMATIC_REQUEST"},
    {PersonalRelationWar, "PUSH_MSG_TITLE_PERSONAL_RELATION_WAR"},
    {AgreePersonalRelation, "PUSH_MSG_TITLE_AGREEN_RELATION"},
    {SendBirdInviteIntoGroup, "PUSH_MSG_INVITE_GROPU_REQUEST"},
    {AymyDismiss, "PUSH_MSG_TITLE_ARMY_DISMISS"},
    {ApplyForGang, "PUSH_MSG_TITLE_APPLYFORGANG"},
    {AgreeApplyForGang, "PUSH_MSG_TITLE_AGREEAPPLYFORGANG"},
    {RejectApplyForGang, "PUSH_MSG_TITLE_REJECTAPPLYFORGANG"},
};

// The number of the kind is the id of its row. Null when the table doesn't know the kind, so each
// caller tests it before reading a field. The row belongs to the configuration.
const path::PushSwitch* RowOfKind(PushMsgType type) {
  return ResourceLoader::ConfigSets().GetConfig<path::TPushSwitch>().Get(static_cast<int32_t>(type));
}

// A relation other than these three gives an empty title, not the general one that GetPushTitle
// has for the kind.
std::string TitleOfProposal(int32_t relation) {
  switch (relation) {
    case PushParams::WAR:
      return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_WAR");
    case PushParams::ALLIANCE:
      return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_ALLIANCE");
    case PushParams::NEUTRALITY:
      return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_MIDDLE");
    default:
      return {};
  }
}

}  // namespace

bool TellOf(const List<LobbyPushInfo>& pushes, std::initializer_list<PushMsgType> kinds) {
  // Capturing the initializer list by value copies only a view of its elements. That is enough,
  // because they live until the caller's expression ends and the search is over by then. No
  // messages or no kinds give false.
  return std::ranges::any_of(
      pushes, [kinds](const LobbyPushInfo& push) { return std::ranges::find(kinds, KindOf(push)) != kinds.end(); });
}

std::string GetPushTitle(PushMsgType type) {
  // The table's words win over the client's own. A row with an empty description counts as having
  // none, and the search goes on in TITLE_KEYS.
  if (const auto* row = RowOfKind(type); row && !row->description.IsEmpty()) return row->description;
  // The end of the array isn't an entry, so the result has to be compared with it before its key
  // is read.
  const TitleKey* title = std::ranges::find(TITLE_KEYS, type, &TitleKey::type);
  return title == std::end(TITLE_KEYS) ? "" : Localization::Get(title->key);
}

std::string GetPushTitle(const LobbyPushInfo& push) {
  // Parsed only in the two cases that call it, so the other kinds cost no parsing and log no
  // warning about their parameters. Unreadable parameters become a PushParams with its default
  // fields, and a title still comes out.
  const auto params = [&] { return ParsePushParams(push).value_or(PushParams{}); };
  switch (KindOf(push)) {
    case PersonalDiplomaticRequest:
      return TitleOfProposal(params().personalRelationType);
    case GangMemberPrivateChat:
      // These words have a place for the sender's name, unlike the key in TITLE_KEYS, which serves
      // where only the kind is known.
      return Format(Localization::Get("PUSH_MSG_TITLE_GANG_MEMBER_PRIVATE_CHAT2"), params().fromRoleName.Verbatim());
    default:
      return GetPushTitle(KindOf(push));
  }
}

std::string GetMsgSpriteName(PushMsgType type) {
  const auto* row = RowOfKind(type);
  // "info" stands in only for a missing row. A row whose icon is empty gives an empty name.
  return row ? row->icon.Get() : "info";
}

PushMsgGroup GetMsgGroup(PushMsgType type) {
  const auto* row = RowOfKind(type);
  const auto group = static_cast<PushMsgGroup>(row ? row->sysMail : 0);
  // The enum has a fixed underlying type, so a number without an enumerator can still be compared.
  // A sysMail of 3 gives Gang; 0, which also stands for a missing row, and 7 both give Other. A
  // new group after Affaris needs this upper bound moved, or its messages land in Other.
  return group >= PushMsgGroup::Lobby && group <= PushMsgGroup::Affaris ? group : PushMsgGroup::Other;
}

std::string GetBattleName(int32_t protoId, int64_t id) {
  const auto* field = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(protoId);
  // A field named "Delta" with id 12 gives "Delta12", and with id 0 just "Delta". An unknown
  // battlefield leaves only the number, or nothing.
  return (field ? field->name.Get() : "") + (id > 0 ? std::to_string(id) : "");
}

bool CanSwitch(PushMsgType type) {
  const auto* row = RowOfKind(type);
  // A kind without a row is left out of the settings, as is one with any value but 1.
  return row && row->editDisplay == 1;
}

std::optional<PushParams> ParsePushParams(const LobbyPushInfo& push) {
  // Without exceptions a broken text comes back as a discarded value. That is no object either, so
  // the test below catches it together with arrays and bare numbers.
  const Json json = Json::parse(push.paramObj.Get(), nullptr, /*allow_exceptions=*/false);
  if (!json.is_object()) {
    Log::Warning("the parameters of push {} are no JSON object: {}", push.id, push.paramObj.Stored());
    return {};
  }
  // A missing key reads as 0 or as empty text, so readers can't tell it from a 0 that was really
  // sent.
  const auto number = [&](std::string_view key) { return FindJson<int64_t>(json, key).value_or(0); };
  const auto text = [&](std::string_view key) { return FindJson<std::string>(json, key).value_or(""); };
  // Designated initializers must keep the order in which PushParams declares its fields, or this
  // won't compile. The two values that are cast are read with 64 bits like the others and then cut
  // to 32.
  return PushParams{.fromRoleId = number("fromRoleId"),
                    .toRoleId = number("toRoleId"),
                    .fromGangId = number("fromGangId"),
                    .toGangId = number("toGangId"),
                    .fromRoleName = text("fromRoleName"),
                    .toRoleName = text("toRoleName"),
                    .fromGangName = text("fromGangName"),
                    .toGangName = text("toGangName"),
                    .battlePrototypeId = static_cast<int32_t>(number("battlePrototypeId")),
                    .roomId = number("roomId"),
                    .battleInstanceId = number("battleInstanceId"),
                    .personalRelationType = static_cast<int32_t>(number("personalRelationType")),
                    .relationReqToken = number("relationReqToken")};
}

std::vector<int32_t> BattlefieldsOf(const List<LobbyPushInfo>& pushes) {
  std::vector<int32_t> ids;
  for (const LobbyPushInfo& push : pushes) {
    // Messages with a battleId of 0 or less have no texts to load. The ids keep the order of their
    // first appearance: 7, 0, 3, 7 gives 7, 3. The search is linear, which suits short lists.
    if (push.battleId > 0 && std::ranges::find(ids, push.battleId) == ids.end()) ids.push_back(push.battleId);
  }
  return ids;
}

}  // namespace kx
