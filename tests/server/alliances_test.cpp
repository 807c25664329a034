// What the lobby refuses about alliances, and what follows from belonging to one.

#include "server/lobby/alliances/alliances.hpp"

#include <gmock/gmock.h>

#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/ranklist.hpp"
#include "protocol/lobby/social.hpp"
#include "protocol/result.hpp"
#include "server/codes.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/pushes.hpp"
#include "server/messaging/service.hpp"
#include "server/saved_world.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/server/asking.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gang;

// Starts with an open alliance, the Otters, that chief founds and member joins, while stranger
// stays outside. The cases ask as one of these through As for the whole reply or through Result
// for its code, where 0 means success, and use Visit to look into the world or to move its clock.
struct AlliancesTest : AskingTest {
  AlliancesTest() {
    chief.SignIn("D@chief");
    member.SignIn("D@member");
    stranger.SignIn("D@stranger");
    id = As<LobbyCreateGangReq, LobbyCreateGangRep>(
             chief, {.name = "Otters", .badgeId = "gang_Badge_1001", .strategy = Alliance::OPEN})
             .gangId;
    EXPECT_EQ(Apply(member, id), 0);
  }

  // A 0 means that the application was taken. With an open alliance the player is in at once; with
  // one that admits by approval he still waits.
  int32_t Apply(Player& player, int64_t gangId) {
    return Result<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>(player, {.gangId = gangId});
  }
  int32_t Appoint(Player& by, Player& whom, uint8_t duty) {
    return Result<LobbyChangeMemberDutyReq, LobbyChangeMemberDutyRep>(by, {.targetId = whom.roleId, .duty = {duty}});
  }
  int32_t Kick(Player& by, Player& whom) {
    return Result<LobbyKickGangMemberReq, LobbyKickGangMemberRep>(by, {.targetId = whom.roleId});
  }
  int64_t AllianceIdOf(Player& player) { return As<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(player).gangId; }
  // Asks whether the chat of the Otters would let the player in. isOpen starts as false, so a
  // check that leaves it alone counts as a refusal.
  bool MayChat(Player& player) {
    bool isOpen = false;
    server.Visit([&](World& world) { messaging::Knocking(world, world.GetRole(player.roleId), id, isOpen); });
    return isOpen;
  }

  PracticeServer server;
  Player chief{server}, member{server}, stranger{server};
  int64_t id = 0;
};

TEST_F(AlliancesTest, EveryPrivilegeIsChecked) {
  using namespace kx::lobby::protocol::social;
  for (const auto& [player, code] : {std::pair{&member, AllianceCode::NoRight}, {&stranger, AllianceCode::NotMember}}) {
    // The right is checked before the content: several requests are sent empty or make no sense,
    // such as a stranger who invites himself, and still get the code for the missing right or
    // membership.
    const std::vector results = {
        Kick(*player, chief),
        Appoint(*player, member, GangDuty::Chief),
        Appoint(*player, member, GangDuty::Elite),
        Result<LobbyGangInviteReq>(*player, {.targetRoleId = stranger.roleId}),
        Result<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>(*player),
        Result<LobbyChangeBadgeReq, LobbyChangeBadgeRep>(*player, {.badge = "gang_Badge_1002"}),
        Result<LobbyChangeAnnouncementReq, LobbyChangeAnnouncementRep>(*player),
        Result<LobbyGangSetApplyStrategy>(*player, {.strategy = Alliance::OPEN}),
        Result<LobbyChangeDutyPrivilegeReq, LobbyChangeDutyPrivilegeRep>(*player, {.targetDuty = GangDuty::Member}),
        Result<LobbyDefaultDutyPrivilegeReq, LobbyDefaultDutyPrivilegeRep>(*player, {.targetDuty = GangDuty::Member}),
        Result<CancelDisbandGangReq>(*player),
        Result<LobbyGangTechInfoOpReq>(*player, {.opType = 1, .techId = 1}),
        Result<LobbyGangChangeTechInfoEffectReq>(*player)};
    EXPECT_THAT(results, testing::Each(code));
  }
  EXPECT_EQ((Result<LobbySendGangMailReq, LobbySendGangMailRes>(member)), AllianceCode::NoRight);

  EXPECT_EQ(Appoint(chief, member, GangDuty::DeputyChief), 0);
  EXPECT_EQ(Apply(stranger, id), 0);
  // A deputy can't put out the chief above him nor raise another to his own rank, but he can hand
  // out a lower duty.
  EXPECT_EQ(Kick(member, chief), AllianceCode::Outranked);
  EXPECT_EQ(Appoint(member, stranger, GangDuty::DeputyChief), AllianceCode::Outranked);
  EXPECT_EQ(Appoint(member, stranger, GangDuty::Official), 0);
  constexpr auto SPEND = static_cast<int32_t>(Right::Spend);
  // The reply to the chief isn't looked at here. What counts is that the deputy's request below
  // still fails, so the right to spend can't be handed on.
  As<LobbyChangeDutyPrivilegeReq, LobbyChangeDutyPrivilegeRep>(
      chief, {.targetDuty = GangDuty::DeputyChief, .targetPrivilege = {{SPEND, 1}}});
  EXPECT_EQ(Result<LobbyGangTechInfoOpReq>(member, {.opType = 1, .techId = 1}), AllianceCode::NoRight) << "is fixed";
}

TEST_F(AlliancesTest, RefusesWhatCannotBe) {
  const auto found = [&](Player& player, const char* name, const char* badge, int32_t rule) {
    return Result<LobbyCreateGangReq, LobbyCreateGangRep>(player, {.name = name, .badgeId = badge, .strategy = rule});
  };
  EXPECT_EQ(found(member, "Seals", "gang_Badge_1001", 1), AllianceCode::AlreadyMember);
  // Names are compared without regard to case, so otters collides with Otters.
  EXPECT_EQ(found(stranger, "otters", "gang_Badge_1001", 1), AllianceCode::NameTaken);
  EXPECT_EQ(found(stranger, "[ff0000]A", "gang_Badge_1001", 1), BadName);
  EXPECT_EQ(found(stranger, "Seals", "gang_Badge_1007", 1), AllianceCode::BadgeLocked);
  EXPECT_EQ(found(stranger, "Seals", "gang_Badge_1001", 3), AllianceCode::BadSetting);
  // A chief can't leave members behind. At the end of this case he is alone, and the same request
  // goes through.
  EXPECT_EQ((Result<LobbyQuitGangReq, LobbyQuitGangRep>(chief)), AllianceCode::ChiefMustStay);
  // 601 is one more than the 600 a new player owns, which the refit case below spends in part.
  for (const int32_t materials : {-5, 0, 601}) {
    EXPECT_EQ((Result<LobbyGangLevelUpReq, LobbyGangLevelUpRes>(member, {.materials = materials})),
              AllianceCode::NotEnoughMaterials);
  }
  EXPECT_EQ(Result<LobbyGangTechInfoOpReq>(chief, {.opType = 1, .techId = 2}), AllianceCode::CannotStudy);
  EXPECT_EQ(Result<LobbyGangTechInfoOpReq>(chief, {.opType = 2, .techId = 1}), AllianceCode::CannotStudy);
  EXPECT_EQ(Result<LobbyGangChangeTechInfoEffectReq>(chief, {.activeEffects = {1}}), AllianceCode::BadSetting);
  EXPECT_EQ(Result<OpenRewardChestReq>(chief, {.chestId = -1}), AllianceCode::NoChest);
  EXPECT_EQ((Result<LobbyQuitGangReq, LobbyQuitGangRep>(member)), 0);
  // Leaving starts a wait that also bars him from the alliance he left. An invitation from there
  // still takes him back, and the last push he got is that invitation.
  EXPECT_EQ(Apply(member, id), AllianceCode::CoolingDown);
  EXPECT_EQ(Result<LobbyGangInviteReq>(chief, {.targetRoleId = member.roleId}), 0) << "his old one may take him back";
  int64_t push = 0;
  server.Visit([&](World& world) { push = world.GetRole(member.roleId).State<Pushes>().lastId; });
  EXPECT_EQ(Result<LobbyHandleGangInviteReq>(member, {.id = push}), 0);
  EXPECT_EQ(Kick(chief, member), 0);
  EXPECT_EQ((Result<LobbyQuitGangReq, LobbyQuitGangRep>(chief)), 0);
  EXPECT_EQ(found(chief, "Seals", "gang_Badge_1001", 1), AllianceCode::CoolingDown) << "until the Otters are no more";
}

TEST_F(AlliancesTest, WhoHasJoinedLeavesNoQuestionsBehind) {
  const auto questions = [&](Player& player) {
    size_t count = 0;
    server.Visit([&](World& world) { count = world.GetRole(player.roleId).State<Pushes>().kept.Size(); });
    return count;
  };
  Player rival{server};
  rival.SignIn("D@rival");
  // The Seals admit by approval, so the stranger's application stays open as a question to their
  // chief and doesn't make him a member.
  const int64_t seals = As<LobbyCreateGangReq, LobbyCreateGangRep>(
                            rival, {.name = "Seals", .badgeId = "gang_Badge_1001", .strategy = Alliance::BY_APPROVAL})
                            .gangId;
  EXPECT_EQ(Apply(stranger, seals), 0);
  EXPECT_EQ(Result<LobbyGangInviteReq>(rival, {.targetRoleId = stranger.roleId}), 0);
  // The application waits with the rival and the invitation with the stranger. Joining the Otters
  // has to clear both.
  EXPECT_EQ(questions(rival), 1u);
  EXPECT_EQ(questions(stranger), 1u);
  EXPECT_EQ(Apply(stranger, id), 0);
  EXPECT_EQ(questions(rival) + questions(stranger), 0u);
}

TEST_F(AlliancesTest, MaterialsRefitWeaponsAndContributionBuysFromTheWorkshop) {
  constexpr int32_t TANKS = 2;
  const auto refit = [&](int32_t materials) {
    return Result<LobbyGangTechDonateReq, LobbyGangTechDonateRes>(member, {.materials = materials, .techId = TANKS});
  };
  EXPECT_EQ(refit(601), AllianceCode::NotEnoughMaterials);
  EXPECT_EQ(refit(100), 0);
  // The player begins with 600. The first gift takes 100; the second offers 500, but just 200 are
  // used, since that fills the level the alliance allows. So 600 - 100 - 200 = 300 are left, and
  // the 100 + 200 given stand as 300 contributions.
  EXPECT_EQ(refit(500), 0);
  auto centre = As<TechCenterInfoReq, TechCenterInfoRes>(chief);
  EXPECT_EQ(std::ranges::find(centre.techlist, TANKS, &GangTechBean::techId)->curlevel, 1);
  EXPECT_EQ((As<TechCenterInfoReq, TechCenterInfoRes>(member).materials), 300) << "the alliance's level is the limit";
  // At the limit even 1 is refused outright, where the gift before was cut down to what fitted.
  EXPECT_EQ(refit(1), AllianceCode::RefitAtLimit);
  EXPECT_EQ((Result<TechCenterInfoReq>(stranger)), AllianceCode::NotMember);

  const auto shop = [&] { return As<BuyGangTechInfoReq, BuyGangTechInfoRes>(member); };
  EXPECT_EQ(shop().contributions, 300);
  const auto told = As<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(chief);
  EXPECT_EQ(std::ranges::find(told.memberList, member.roleId, &LobbyGangMember::id)->contributions, 300);
  EXPECT_EQ((Result<LobbyGangBuyTechReq>(member, {.techId = Good::VETERAN_KIT})), AllianceCode::NotMadeHere);
  EXPECT_EQ((Result<LobbyGangBuyTechReq>(member, {.techId = Good::TRAINING_BOOK})), 0);
  EXPECT_EQ((Result<LobbyGangBuyTechReq>(member, {.techId = Good::TRAINING_BOOK})), 0);
  EXPECT_EQ((Result<LobbyGangCancelTechReq>(member, {.techId = Good::TRAINING_BOOK})), 0);
  // Two orders and one cancellation leave one book on order at a net price of 100: 300 - 100 =
  // 200.
  EXPECT_EQ(std::pair(shop().contributions, shop().ownList.Size()), std::pair(int64_t{200}, size_t{1}));
  // An order turns into a book as time passes: an hour later it is owned and gone from the list of
  // orders.
  server.Visit([&](World& world) {
    world.clock.Jump(HOUR);
    TimePasses(world);
    EXPECT_EQ(Owned(world.GetRole(member.roleId), Good::TRAINING_BOOK), 1);
  });
  EXPECT_TRUE(shop().ownList.IsEmpty());
}

TEST_F(AlliancesTest, ChatMailAndRanksFollowMembership) {
  using namespace kx::lobby::protocol::ranklist;
  using namespace kx::lobby::protocol::social;
  EXPECT_EQ(Result<LobbyGangInviteReq>(chief, {.targetRoleId = stranger.roleId}), 0);
  // Being invited isn't enough for the chat; it opens once the invitation is taken up and closes
  // again on a kick.
  EXPECT_FALSE(MayChat(stranger));
  int64_t push = 0;
  server.Visit([&](World& world) { push = world.GetRole(stranger.roleId).State<Pushes>().lastId; });
  EXPECT_EQ(Result<LobbyHandleGangInviteReq>(stranger, {.id = push}), 0);
  EXPECT_TRUE(MayChat(stranger));
  EXPECT_EQ(Kick(chief, member), 0);
  EXPECT_FALSE(MayChat(member));

  // Sent after the kick, so it has to reach the stranger, who is in by now, and not the former
  // member.
  As<LobbySendGangMailReq, LobbySendGangMailRes>(chief, {.title = "At dawn"});
  const auto hasMail = [&](Player& player) {
    return std::ranges::count(As<LobbyMailListReq, LobbyMailListRes>(player).mailList, LobbyMail::GangMail,
                              &LobbyMail::type) > 0;
  };
  EXPECT_TRUE(hasMail(stranger));
  EXPECT_FALSE(hasMail(member));
  EXPECT_EQ((As<LobbyGangRanklistReq, LobbyGangRanklistRep>(stranger).selfGangRankInfo.curMemberCnt), 2);
  EXPECT_EQ((As<LobbyRoleRanklistReq, LobbyRoleRanklistRep>(stranger).selfRankInfo.gangName.Stored()), "Otters");
  EXPECT_EQ((As<LobbyRoleRanklistReq, LobbyRoleRanklistRep>(member).selfRankInfo.gangName.Stored()), "--");
}

TEST_F(AlliancesTest, MembersSeeWhenAnotherHasGone) {
  int64_t left = 0;
  // Three moments are set apart: the member signs in at about 0 h, his session ends at 5 h, and
  // the chief asks at 6 h. The reply must be less than 30 minutes off, so neither the time of the
  // sign-in nor that of the question would pass.
  server.Visit([](World& world) { world.clock.Jump(5 * HOUR); });
  As<LobbySynPoolReq, LobbySynPoolRep>(member);
  server.Visit([&](World& world) {
    left = world.clock.Now();
    world.EndSession(member.roleId);
    world.clock.Jump(HOUR);
  });
  const auto times = As<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(chief).offLineTimes;
  ASSERT_TRUE(times.Contains(member.roleId));
  EXPECT_LT(std::abs(times.At(member.roleId) - left), 30 * MINUTE);
}

TEST_F(AlliancesTest, ComputerChiefsAdmitAfterAWhileAndAllOfItIsSaved) {
  const auto first = As<LobbyGangRankReq, LobbyGangRankRep>(stranger);
  // Handing back the page number of one reply brings the page after it. With n alliances on the
  // first page, the second starts at rank n + 1.
  const auto second = As<LobbyGangRankReq, LobbyGangRankRep>(stranger, {.pageNum = first.pageNum});
  EXPECT_EQ(second.gangRanks.First().rankId, static_cast<int32_t>(first.gangRanks.Size()) + 1);
  EXPECT_EQ(Apply(stranger, first.gangRanks.First().gangId), AllianceCode::Full);
  // Counts on the second page holding an alliance that admits by approval; find would otherwise
  // give the end, which must not be read.
  const int64_t choosy =
      std::ranges::find(second.gangRanks, Alliance::BY_APPROVAL, &LobbyGangRank::applyStrategy)->gangId;
  // Stops the clock, or the computer's chief might admit the stranger before the check that he is
  // still waiting.
  server.Visit([](World& world) { world.clock.SetSpeed(0); });
  EXPECT_EQ(Apply(stranger, choosy), 0);
  EXPECT_EQ(AllianceIdOf(stranger), 0);
  server.Visit([](World& world) { world.Skip(MINUTE); });
  EXPECT_EQ(AllianceIdOf(stranger), choosy);

  engine::TempFolder disk;
  server.Visit([&](World& world) {
    SavedWorld saved(disk / "world.json");
    saved.Save(world);
    // Dissolved between saving and loading, so that the membership found afterwards must come from
    // the file and not from the world in memory.
    Dissolve(world, *FindAlliance(world, choosy));
    saved.Load(world);
  });
  EXPECT_EQ(AllianceIdOf(stranger), choosy);
}

}  // namespace
}  // namespace server
