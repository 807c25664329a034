#pragma once

#include <vector>

#include "protocol/common.hpp"
#include "server/clock.hpp"
#include "server/world.hpp"

/// The lobby's alliances. Clients offer every action to every member, so each answer begins by asking for a right:
///
///   Alliance& alliance = AllianceWith(world, role, Right::OpenBattle);
///   for (Role* player : PlayersOf(world, alliance)) SendPush(world, *player, …);
///
/// Members are players' roles or computer commanders, who have no account and are not among the world's roles.
namespace server {

using kx::protocol::common::GangDuty;
using kx::protocol::common::GangFlagBean;

/// The texts stand in assets/texts/alliance_errors.txt.
struct AllianceCode {
  enum : int32_t {
    NotMember = 110,  ///< makes the client forget its alliance
    BadgeLocked = 333,
    NoSuchAlliance = 1600,
    AlreadyMember = 1601,
    Full = 1602,
    CoolingDown = 1603,
    AlreadyApplied = 1604,
    NoApplication = 1605,
    NoRight = 1606,
    NoSuchMember = 1607,
    Outranked = 1608,
    ChiefMustStay = 1609,
    Disbanding = 1610,
    NameTaken = 1611,
    HonourTooLow = 1612,
    BadSetting = 1613,
    OtherIsMember = 1614,
    AlreadyInvited = 1615,
    NotEnoughMaterials = 1616,
    CannotStudy = 1618,
    StudyUnderWay = 1619,
    NotEnoughGold = 1620,
    NoChest = 1621,
    OtherCoolsDown = 1622,
    RefitAtLimit = 1630,
    NotMadeHere = 1631,
    WorkshopBusy = 1632,
  };
};

/// The rows of the table "tgangprivilege".
enum class Right : int32_t {
  Invite = 1,
  Dismiss = 2,
  Notice = 3,
  OpenBattle = 4,
  FoundCity = 5,
  Spend = 6,
  ShareOut = 7,
  Approve = 8,
  Appoint = 9,
  Settings = 10,
  ClearLog = 11,
  Mail = 12,
};

struct AllianceMember {
  int64_t id = 0;
  int32_t duty = GangDuty::Member;
  int64_t contribution = 0;
  bool isAnonymous = false;  ///< the chests that he shares don't bear his name
};

struct AllianceLogEntry {
  int32_t id = 0;
  int32_t type = 0;  ///< a `LobbyLogType`
  int64_t time = 0;
  kxio::Text title, text;
};

struct AllianceResearch {
  int32_t points = 50;
  kxio::Set<int32_t> studied;
  int32_t studying = 0;  ///< 0: nothing
  int64_t studyStart = 0;
  kxio::Set<int32_t> effects;  ///< chosen to be in force
  bool isUpkeepPaid = true;
};

/// What an alliance has won in battles and leagues.
struct AllianceHonours {
  int32_t battles = 0, firsts = 0, seconds = 0, thirds = 0, conquests = 0;
  int32_t leagues = 0, leaguesWon = 0, leaguesInTopSix = 0;
  int32_t lastPlace = 0, bestPlace = 0;  ///< in leagues; 0: none
};

struct Alliance {
  static constexpr int32_t OPEN = 1, BY_APPROVAL = 2;

  int64_t id = 0;      ///< of the kind `MapObjId::GANG`; also the number of its room in the chat
  int32_t number = 0;  ///< the one that players see
  kxio::Text name, badge, notice;
  int64_t foundTime = 0;
  int32_t rule = OPEN;
  int32_t leastHonour = 0;  ///< the battle score level that applicants need
  int32_t level = 1;
  int32_t exp = 0;  ///< within the level
  int32_t gold = 2000;
  int32_t score = 0;  ///< from battles; decides its place
  AllianceHonours honours;
  AllianceResearch research;
  kxio::List<AllianceMember> members;
  kxio::Map<int64_t, int64_t> applications;             ///< role → time
  kxio::Map<int32_t, kxio::Set<int32_t>> rightsByDuty;  ///< for the duties that don't have the table's
  kxio::List<AllianceLogEntry> log;                     ///< the oldest first
  int32_t lastLogId = 0;
  int64_t disbandTime = 0;  ///< 0: it stays

  /// Null for a stranger.
  AllianceMember* FindMember(int64_t roleId);
  const AllianceMember& Chief() const;
};

// Finding them. Pointers and references hold until an alliance is founded or dissolved.

/// By their places: the highest score first, of equals the older one.
std::vector<Alliance*> RankedAlliances(World& world);
/// In no order, and without bringing the computers' alliances into being: for work that time does.
std::vector<Alliance*> FoundedAlliances(World& world);
Alliance* FindAlliance(World& world, int64_t id);
/// Null for a role without one.
Alliance* AllianceOf(const World& world, const Role& role);
/// Refuses a role without one.
Alliance& OwnAlliance(World& world, const Role& role);
/// Also refuses a role whose duty lacks the right.
Alliance& AllianceWith(World& world, const Role& role, Right right);
bool HasRight(const World& world, const Alliance& alliance, int32_t duty, Right right);

// What they are made of.

bool IsComputer(int64_t roleId);
/// A player's role, or the stand-in of a computer commander. Refuses other ids.
Role& CommanderOf(World& world, int64_t roleId);
/// The members that aren't computer commanders.
std::vector<Role*> PlayersOf(World& world, const Alliance& alliance);
int32_t MemberLimit(const Alliance& alliance);
int32_t StrengthOf(World& world, const Alliance& alliance);
GangFlagBean FlagOf(const World& world, const Alliance& alliance);

// Changing them.

/// Makes the role its chief. Checks nothing.
Alliance& FoundAlliance(World& world, Role& chief, const kxio::Text& name, const kxio::Text& badge);
/// Checks nothing. The role's other applications lapse.
void AddMember(World& world, Alliance& alliance, Role& role);
void RemoveMember(World& world, Alliance& alliance, Role& role);
void Dissolve(World& world, Alliance& alliance);
/// Raises its level when there is enough of it, for which all get a chest from who has brought it.
void GainExp(World& world, Alliance& alliance, int32_t exp, int64_t bringerId);
/// `title` is the key of a text; the entry's own text is that key with "_TEXT" and these values.
void WriteLog(World& world, Alliance& alliance, int32_t type, const std::string& title,
              std::initializer_list<std::string> values);
/// Gives every player of the giver's alliance a reward chest.
void ShareChest(World& world, Alliance& alliance, int64_t giverId, int32_t goodsId);

/// After a player has joined, and after one has gone, also because the alliance was dissolved.
inline constinit Occasion<World&, Alliance&, Role&> MemberJoined, MemberLeft;

/// `role.State<Membership>()`.
struct Membership {
  int64_t allianceId = 0;
  int64_t mayJoinAt = 0;    ///< after it has left one
  bool isNews = false;      ///< others have changed it, and the client has yet to hear
  int32_t materials = 600;  ///< that it can give for an alliance's level and refits
};

}  // namespace server
