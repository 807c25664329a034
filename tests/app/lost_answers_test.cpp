// Every kind of request loses one answer, one kind after the other, on the roads that players take. After each loss the
// windows can be left and opened again, and nobody is charged or told anything else than the server knows.
//
// LOST_ANSWERS=1 plays them all, which takes some ten minutes.

#include <fmt/ranges.h>

#include <cstdlib>

#include "app/GameUtils.hpp"
#include "app/session/AutoEnterBattle.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "engine/device/device.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "resources/Localization.hpp"
#include "server/lobby/goods.hpp"
#include "server/world.hpp"
#include "tests/app/roaming.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using engine::Monkey;
using Loss = server::Trouble::Loss;

/// What the server has lost. It belongs to the server's lock.
struct Losses {
  Loss way = Loss::Answer;
  bool isArmed = false;  ///< the next request of a new kind is lost
  std::set<std::string> kinds;
  std::string latest;

  // A request is lost only while armed and only if its kind is new. Kinds that pass while unarmed
  // aren't noted, so they can still be lost later.
  server::Trouble Choose(const std::string& request) {
    if (!isArmed || !kinds.insert(request).second) return {};
    // One arming loses one request at most, so that each loss can be traced to a single tap.
    isArmed = false;
    latest = request;
    return {.loss = way};
  }
};

// An explorer that taps its way through the client. `Explore` picks a control, arms the loss,
// taps, and disarms. If something was lost, `Check` closes what is open, goes home, follows the
// trail back to the same window and compares what it shows. Keys stand for kinds of controls,
// places for what is open, and `trail` for the taps that lead there.
struct LostAnswersTest : RoamingTest {
  static constexpr int MOST_STEPS = 4000, MOST_TWINS = 2;

  /// Something to tap.
  struct Target {
    std::string key;  ///< the same for all rows of a list
    Vec2 at;
    bool isTab = false, isField = false;
  };
  struct Step {
    Target target;
    std::string from, to;  ///< places
  };

  void SetUp() override {
    if (!std::getenv("LOST_ANSWERS")) GTEST_SKIP() << "takes minutes; LOST_ANSWERS=1 plays it";
  }

  /// Both ways, each from where `begin` leads.
  void PlayAll(const std::function<void()>& begin) {
    for (const Loss way : {Loss::Answer, Loss::Request}) {
      BeginAnew();
      LoseAnswers(way);
      begin();
      // Comes after `begin`, which may have to start the server first.
      BreakServer();
      home = Place();
      Explore(begin);
      Say(fmt::format("== {} kinds were lost", losses->kinds.size()));
    }
  }

  void LoseAnswers(Loss way) {
    Say(way == Loss::Answer ? "== answers are lost" : "== requests are lost");
    losses = std::make_shared<Losses>();
    losses->way = way;
    tried.clear();
  }
  void BreakServer() {
    // The server's callback shares ownership of the losses, so they live on there even when the
    // next round replaces `losses`.
    server->BreakByChance([losses = losses](const std::string& request) { return losses->Choose(request); });
  }

  /// Takes what is offered on the way, as a newcomer does.
  bool HasArrived() {
    // Asked again and again while waiting: besides answering, each call takes one more step,
    // giving a name or answering a box, until the lobby is open or there is a capital.
    const auto players = PlayerManager::Instance();
    const bool isOnTheWay = World::Current().First<PanelStartGame>() || World::Current().First<AutoEnterBattle>();
    if (!isOnTheWay && (GameLobbyManager::IsOpen() || (players && players->HasCapital()))) return true;
    const auto nameWindow = World::Current().First<panelCreatRoleName>();
    const auto box = World::Current().First<KXMessageBox>();
    if (nameWindow && !box && CanTap(Localization::Get("NAME_TAKE_COMMAND"))) {
      // The frame number makes the name a different one at each try.
      Type("Otter" + std::to_string(World::Current().FrameCount()));
      Tap(Localization::Get("NAME_TAKE_COMMAND"));
    }
    if (box) {
      for (const auto& control : Monkey::Reachable()) {
        // A tap may close the box and destroy controls, so both are looked at again for each
        // control.
        if (control && box && control->IsBelow(box->GetObject())) Tap(PixelsOf(*control));
      }
    }
    return false;
  }

  // Going round.

  void Explore(const std::function<void()>& begin) {
    trail.clear();
    // `idle` counts the turns in a row with nothing new to tap at home. The fourth ends the round,
    // which leaves time for something to appear. `MOST_STEPS` ends it in any case.
    for (int step = 0, idle = 0; step < MOST_STEPS; ++step) {
      if (HasStrayed()) {
        Say("go home from " + Place());
        trail.clear();
        KeepBrowserShut();
        begin();
        if (HasStrayed()) return ADD_FAILURE() << "There is no way home.", void();
      }
      const auto next = ChooseTarget();
      if (!next) {
        if (!IsHome() || HasSelection()) {
          GoBack();
        } else if (++idle > 3) {
          return;
        } else if (const auto covers = Look(); covers.size() == 1) {
          Do(covers.front());  // a tip lies over everything until it is tapped
        }
        continue;
      }
      idle = 0;
      // Armed just for this one tap and the settling after it, so a lost request belongs to it.
      Arm(true);
      Do(*next);
      const std::string lost = Disarm();
      if (lost.empty()) {
        // Counts only taps that lost nothing. A control that did lose something is tapped again,
        // as it may send further kinds. This comes to an end because each kind is lost once in a
        // round.
        ++tried[next->key];
        continue;
      }
      Check(lost, *next);
    }
  }

  bool HasStrayed() const {
    // A place begins with its scene, followed by a blank and the rest.
    return World::Current().Scene() != home.substr(0, home.find(' ')) ||
           World::Current().Service<Device>().IsQuitting();
  }
  bool IsHome() const { return UIManager::PopupNum() == 0; }
  static bool HasSelection() {
    const auto selector = Selector::Instance();
    return selector && selector->ActiveSelection() && selector->ActiveSelection()->_id;
  }

  static std::string KeyOf(const Object& control) {
    std::string key;
    const bool isCommand = control.Path().find("panelCommands") != std::string::npos;
    // Parts that are mere numbers become `#`: `list/12/icon` and `list/13/icon` both give
    // `/list/#/icon`. Commands keep their numbers, which tell them apart, and add the type of the
    // selected unit, so that the same button is tried anew for another kind of unit.
    for (const std::string& part : Split(control.Path(), "/")) {
      const bool isNumber = part.find_first_not_of("0123456789") == part.npos;
      key += "/" + (isNumber && !isCommand ? "#" : part);
    }
    if (isCommand && HasSelection())
      key += " of " + std::to_string(Selector::Instance()->ActiveSelection()->_weaponType);
    return key;
  }

  /// What is on top comes first, and what closes a window last.
  std::vector<Target> Look() const {
    std::vector<std::pair<int, Target>> ranked;
    const auto top = UIManager::TopPopup();
    for (const auto& control : Monkey::Reachable()) {
      const std::string key = KeyOf(*control);
      const std::string name = control->name;
      const bool closes = name.find("lose") != name.npos || name.find("ack") != name.npos;
      const bool isField = static_cast<bool>(control->Get<TextInput>());
      // The lowest goes first. In the top window fields have 0, other controls 1 and closing ones
      // 2. Anything outside it gets 4 more, and units on the map have 8.
      const int rank = (top && !control->IsBelow(*top) ? 4 : 0) + (closes ? 2 : isField ? 0 : 1);
      ranked.push_back({rank, {key, PixelsOf(*control), static_cast<bool>(control->Above<TabStrip>()), isField}});
    }
    // Units are offered only while no window is open and none of them is selected.
    if (IsHome() && !HasSelection()) {
      for (const auto& actor : FindActors()) {
        const std::string key = fmt::format("unit {} {}", actor->WeaponType(), static_cast<int>(actor->Relation()));
        ranked.push_back({8, {key, PixelsOf(actor->TransformPosLogic())}});
      }
    }
    // Stable, so that controls of equal rank keep the order in which they were found.
    std::ranges::stable_sort(ranked, {}, [](auto& each) { return each.first; });
    std::vector<Target> targets;
    for (auto& each : ranked) targets.push_back(std::move(each.second));
    return targets;
  }

  std::optional<Target> ChooseTarget() const {
    // Takes the first kind that has been tapped fewer than `MOST_TWINS` times without a loss.
    for (const Target& target : Look()) {
      const auto found = tried.find(target.key);
      if (found == tried.end() || found->second < MOST_TWINS) return target;
    }
    return {};
  }

  void Do(const Target& target) {
    const std::string before = Place();
    Say("tap " + target.key);
    Tap(target.at);
    if (target.isField) Type("Otter");
    Settle();
    if (IsHome()) {
      // At home there is nothing to find again.
      trail.clear();
    } else if (Place() != before || target.isTab) {
      const auto isSibling = [&](const Step& step) {
        const auto parent = [](const std::string& key) { return key.substr(0, key.rfind('/')); };
        return step.target.isTab && step.from == before && parent(step.target.key) == parent(target.key);
      };
      // Of the tabs in one strip only the last one tapped matters for the way back. After tapping
      // `tabs/A` and then `tabs/B` from the same place, the trail keeps B.
      if (target.isTab) std::erase_if(trail, isSibling);
      trail.push_back({target, before, Place()});
    }
  }

  void Settle() {
    // The first frames let the tap take effect and its requests go out, the last ones let the
    // answers be shown.
    Frame(12);
    AwaitAnswers();
    Frame(8);
    Judge([](auto& text) { return text.find("Otter") != text.npos; });
  }

  void GoBack() {
    if (IsHome()) return Selector::Instance()->ClearSelection();
    const auto window = UIManager::TopPopup();
    const int before = UIManager::PopupNum();
    // It may lead to another one, as the box about the month card does.
    const auto isClosed = [&] { return !window || UIManager::PopupNum() < before || HasStrayed(); };
    for (int i = 0; i < 3 && !isClosed(); ++i) {  // the first ones may go to boxes that have come up meanwhile
      Key("Escape");
      Settle();
    }
    if (isClosed()) return ForgetTrail();
    // Escape didn't help. After the controls that look like a way out, everything is tried, twice.
    for (const bool isAny : {false, true, true}) {  // first what looks like a way out
      for (const Target& target : Look()) {
        if (isClosed()) break;
        if (isAny || target.key.find("lose") != target.key.npos) Do(target);
      }
    }
    if (!isClosed()) {
      ADD_FAILURE() << "This can't be closed: " << Place();
      // Removed by force after the failure is noted, so that the round can go on.
      UIManager::RemovePopupPanel();
    }
    ForgetTrail();
  }

  void ForgetTrail() {
    while (!trail.empty() && (IsHome() || trail.back().to != Place())) trail.pop_back();
  }

  // Losing.

  void Arm(bool isArmed) {
    // The losses are also used by the server's requests, so they are touched only while it stands
    // still.
    server->Visit([&](server::World&) {
      losses->isArmed = isArmed;
      losses->latest.clear();
    });
  }
  /// What was lost since it was armed.
  std::string Disarm() {
    std::string lost;
    server->Visit([&](server::World&) {
      losses->isArmed = false;
      lost = std::exchange(losses->latest, {});
    });
    return lost;
  }

  // Notes the place, the figures and the possessions, goes home and takes the trail back. Figures
  // are compared only if that reaches the same place with the same possessions. Otherwise they may
  // rightly differ, and it just says so.
  void Check(const std::string& lost, const Target& last) {
    SCOPED_TRACE("lost " + lost + " at " + last.key);
    Say("LOST " + lost + " in " + Place());
    CloseBoxes();
    if (HasStrayed()) return;
    CheckPopups();
    // A copy, because going back shortens the trail.
    const auto steps = trail;
    const auto before = Figures();
    const std::string place = Place(), owned = Possessions();
    for (int i = 0; i < 12 && !IsHome() && !HasStrayed(); ++i) GoBack();
    if (HasStrayed()) return;
    CheckHome();
    for (const Step& step : steps) {
      // Steps that don't start from here are skipped, since the window may have opened further
      // than before.
      if (HasStrayed() || step.from != Place()) continue;
      const auto targets = Look();
      // Looked up by key, as the control may lie elsewhere now.
      const auto found = std::ranges::find(targets, step.target.key, &Target::key);
      if (found == targets.end()) break;
      Do(*found);
    }
    if (place != Place()) return Say("  wasn't opened again: " + place + ", but " + Place());
    if (owned != Possessions()) return Say("  something was bought on the way");
    const auto after = Figures();
    // Receipts are sent again by themselves. New offers choose once with which technology their window begins, and that
    // of events with them.
    const bool isAtRest = !GameUtils::IsInBattle() && !lost.starts_with("Pay") &&
                          lost != "LobbyRoleFreeLimitOrDiscountReq" && lost != "LobbyActivityPageInfoReq";
    for (const std::string& text : before) {
      // Each old figure must still be there, at least as part of a text. New ones are no failure.
      const auto isStill = [&](const std::string& now) { return now.find(text) != now.npos; };
      if (isAtRest && std::ranges::none_of(after, isStill)) ADD_FAILURE() << "It went on showing this: " << text;
    }
  }

  void CloseBoxes() {
    // Closing one box may bring up the next, hence up to five rounds. Escape is tried first, then
    // the box's own controls.
    for (int i = 0; i < 5; ++i) {
      const auto box = World::Current().First<KXMessageBox>();
      if (!box || HasStrayed()) return;
      for (const std::string& text : ShownTexts(&box->GetObject())) Say("  says: " + text);
      Key("Escape");
      Settle();
      if (!box) continue;
      for (const auto& control : Monkey::Reachable()) {
        if (!box || !control || !control->IsBelow(box->GetObject())) continue;
        Tap(PixelsOf(*control));
        Settle();
      }
    }
  }

  /// What counts as open keeps the map from taps. One that lies below another may be hidden.
  static void CheckPopups() {
    // Seen means active and with at least one picture in it. One such window is enough.
    const auto isSeen = [](const Ref<Object>& root) {
      return root->IsActive() &&
             std::ranges::any_of(root->AllBelow<Widget>(), [](auto& each) { return each->IsPicture(); });
    };
    bool isAnySeen = UIManager::PopupNum() == 0;
    for (const auto& anchor : UIManager::Instance()->_anchorCenter->Parent()->Children()) {
      for (const auto& root : anchor->Children()) {
        isAnySeen = isAnySeen || (UIManager::PopupAround(*root) == root && isSeen(root));
      }
    }
    EXPECT_TRUE(isAnySeen) << "What is open can't be seen";
  }

  void CheckHome() {
    EXPECT_FALSE(UIManager::Popuping());
    const auto selector = Selector::Instance();
    EXPECT_FALSE(selector && selector->PickBlocked()) << "The map takes no taps";
    EXPECT_FALSE(Monkey::Reachable().empty());
    const auto isTrue = [&] {
      bool is = false;
      OnRole([&](server::World&, server::Role& role) {
        is = role.money == GameUtils::MonyNum() && role.gem == GameUtils::GemNum() &&
             role.crystal == GameUtils::CrystalNum();
      });
      return is;
    };
    // News of a purchase may still be on its way, so the client has five seconds to agree with the
    // server.
    for (const double start = Clock::RealTime(); !isTrue() && Clock::RealTime() - start < 5;) Frame();
    EXPECT_TRUE(isTrue()) << "The player is shown what he doesn't have";
  }

  /// What the server knows of.
  std::string Possessions() {
    std::string all;
    OnRole([&](server::World&, server::Role& role) {
      // Money, gems and crystals, then goods with their counts, as in `500 20 3 11:2`. As one text
      // it is easily compared.
      all = fmt::format("{} {} {}", role.money, role.gem, role.crystal);
      for (const auto& [goods, stack] : role.State<server::Bag>().stacks)
        all += fmt::format(" {}:{}", goods, stack.count);
    });
    return all;
  }

  /// What the top window says in numbers that no clock changes.
  static std::vector<std::string> Figures() {
    std::vector<std::string> figures;
    if (UIManager::PopupNum() == 0) return figures;
    const auto shown = fmt::to_string(fmt::join(ShownTexts(UIManager::TopPopup()), "\n"));
    for (const std::string& text : Split(StripMarkup(shown), "\n")) {
      const bool isNumber = text.find_first_of("0123456789") != text.npos;
      // `Level 3` is kept, `12:05` and `45s` are taken for times. So is `300 coins`, because it
      // ends in `s`.
      const bool isTime = text.find(':') != text.npos || text.ends_with("s") || text.ends_with("m");
      if (isNumber && !isTime) figures.push_back(text);
    }
    return figures;
  }

  std::shared_ptr<Losses> losses;
  std::map<std::string, int> tried;
  std::vector<Step> trail;  ///< from home to the window that is open
  std::string home;
};

TEST_F(LostAnswersTest, OnTheWayToTheFirstBattle) {
  hasFirstBattles = true;
  for (const Loss way : {Loss::Answer, Loss::Request}) {
    LoseAnswers(way);
    // Each turn brings a new player all the way and loses the next kind that hasn't been lost yet.
    // The kinds are kept between turns, so a way on which nothing is lost ends the loop.
    for (std::string lost = "nothing"; !lost.empty();) {
      BeginAnew();
      BreakServer();
      // Armed before the client starts, so that its very first requests can be lost too.
      Arm(true);
      Restart();
      EXPECT_TRUE(WaitLong([this] { return HasArrived(); })) << "lost " << lost;
      lost = Disarm();
      Say("LOST " + lost + ", and came to " + Place());
    }
    Say(fmt::format("== {} kinds were lost", losses->kinds.size()));
  }
}

TEST_F(LostAnswersTest, InTheLobby) {
  PlayAll([this] {
    // This is also the way home for a client that strayed, so it enters the lobby only if no
    // client runs yet.
    if (!program && !EnterLobby()) return;
    server->Visit(&MakeRichChief);
    // The role was changed on the server, and the client starts again to take that over.
    Restart();
    WaitForLobby();
  });
}

TEST_F(LostAnswersTest, InABattle) {
  PlayAll([this] {
    if (!EnterBattle()) return;
    KeepBrowserShut();
    LookAt(Capital() + Vec3{0, 0, -200}, 0);
    server->Visit(&StageFight);
  });
}

}  // namespace
}  // namespace kx
