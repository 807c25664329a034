#pragma once

#include <gmock/gmock.h>

#include <vector>

#include "protocol/client.hpp"
#include "protocol/client/common.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/quick.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/handlers.hpp"
#include "server/options.hpp"

namespace server {

using namespace kx::client::protocol;
using namespace kx::ls::protocol::army;
using namespace kx::ls::protocol::login;
using kx::path::TerrainType;

/// A commander's client without a network: its requests are answered at once, and it keeps all that it is sent.
class Client {
 public:
  /// Joins, enters, and has all of the map in view.
  Client(Battle& battle, Role& role)
      : commander(battle.Join(role)), _link{battle.world, [this](kxio::Frame frame) { _heard.push_back(frame); }} {
    Send<kx::ls::protocol::role::EnterBattleFromLobbyReq>({.roleId = role.id, .id = battle.id});
    Send<EnterWorld>({{.target = commander.view.target, .viewSize = {1e6, 1e6}}});
  }
  Client(const Client&) = delete;
  ~Client() { commander.Leave(); }

  Commander& commander;

  template <class Request>
  void Send(const typename Request::Data& ask) {
    SendAny(Request::PROTOCOL_TYPE, kxio::Encode(ask).Used());
  }
  void SendAny(int32_t request, std::span<const uint8_t> body) {
    Asker asker{commander.battle.world, &_link};
    const auto reply = FindHandler(request)->read(body)(asker);
    commander.battle.TellChanges();
    if (reply) _heard.push_back(*reply);
  }
  template <class Request, class Reply>
  typename Reply::Data Ask(const typename Request::Data& ask) {
    Take<Reply>();
    Send<Request>(ask);
    return Last<Reply>();
  }

  /// All messages of a kind since this was last asked.
  template <class Message>
  std::vector<typename Message::Data> Take() {
    commander.battle.TellChanges();
    std::vector<typename Message::Data> messages;
    std::erase_if(_heard, [&](const kxio::Frame& frame) {
      if (frame.id == Message::PROTOCOL_TYPE) messages.push_back(kxio::Decode<typename Message::Data>(frame.body));
      return frame.id == Message::PROTOCOL_TYPE;
    });
    return messages;
  }
  /// The newest of those. Throws when there is none.
  template <class Message>
  typename Message::Data Last() {
    const auto messages = Take<Message>();
    if (messages.empty()) throw std::runtime_error("no " + kxio::NameOf(kxio::TypeOf<typename Message::Data>()));
    return messages.back();
  }
  /// The refusal that came since this was last asked, be it a general result or that of an order's own reply; Success
  /// for none.
  int32_t Complaint() {
    namespace map = kx::client::protocol;
    namespace logic = kx::ls::protocol;
    return FirstRefusal<map::common::RequestPosRes, logic::common::RequestRes, map::MapObjHoldRep, map::MergeObjectRes,
                        map::DissolveObjectRes, logic::army::RepairRes, logic::army::supplyArmy::UpLevelArmyRep,
                        logic::quick::QuickProgressRes, logic::gang::CreateGangCityRes,
                        logic::gang::CreateGangMiracleRes>();
  }
  /// The newest record of a unit that came by itself.
  EnterAttr Told(const Unit& unit) {
    const auto changes = Take<NotifyChange>();
    for (auto change = changes.rbegin(); change != changes.rend(); ++change) {
      if (change->mapObj.id == unit.Id()) return change->mapObj;
    }
    throw std::runtime_error("no change of this unit was told");
  }

 private:
  template <class... Replies>
  int32_t FirstRefusal() {
    int32_t first = Success;
    const auto find = [&](const auto& replies) {
      if (!replies.empty() && first == Success) first = *kx::ResultIn(replies.back());
    };
    (find(Take<Replies>()), ...);
    return first;
  }

  std::vector<kxio::Frame> _heard;
  Link _link;
};

/// A battle on the game's own tables and map, without any troops, in which time passes only when a test says so.
class FieldTest : public testing::Test {
 protected:
  static constexpr int32_t GANNET_STRAIT = 101;

  FieldTest() { ClearStage(battle); }

  Role& NewRole(const std::string& name) { return world.AddRole(world.AddAccount(), name); }

  void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.25) battle.Step(0.25);
  }
  /// Lets time pass until something holds. False when it doesn't within ten minutes.
  template <class Test>
  bool PassUntil(Test test) {
    for (int step = 0; step < 2400 && !test(); ++step) battle.Step(0.25);
    return test();
  }

  /// A place on such ground, out of the sight of all buildings, with more of it so far to the east.
  Vector2D FindGround(uint8_t terrain, float width = 0) const {
    for (float y = 200; y < battle.ground.Side() - 200; y += 16) {
      for (float x = 200; x < battle.ground.Side() - 200; x += 16) {
        bool fits = true;
        for (float east = 0; fits && east <= width; east += 8) fits = battle.ground.TerrainAt({x + east, y}) == terrain;
        if (fits) battle.ForEachNear({x + width / 2, y}, 260 + width / 2, [&](const Unit&) { fits = false; });
        if (fits) return {x, y};
      }
    }
    throw std::runtime_error("the map has no such ground");
  }
  static Vector2D EastOf(const Vector2D& place, float distance) { return {place.x + distance, place.y}; }
  /// On an open field of 300.
  Vector2D At(float east) const { return EastOf(_field, east); }

  Unit& Put(int32_t kind, const Vector2D& place, Side side = Side::Own, int32_t size = 0) {
    Unit& unit = *Stage(me.commander, {.kind = kind, .side = side, .size = size, .middle = place})[0];
    battle.TellChanges();
    return unit;
  }
  Unit& Capital() const { return *me.commander.Capital(); }
  /// The one nearest to the capital.
  Unit& FindUnit(int64_t owner, int32_t kind) const {
    return **std::ranges::min_element(battle.UnitsOf(owner), {}, [&](const Unit* unit) {
      return unit->kind.id == kind ? Distance(unit->Place(), Capital().Place()) : INFINITY;
    });
  }

  World world{0, Downloads(DataBesideProgram(), "")};
  Battle& battle = world.Match(NewRole("Ada"), GANNET_STRAIT);
  Client me{battle, world.roles.begin()->second};

 private:
  const Vector2D _field = FindGround(TerrainType::OPEN, 300);
};

}  // namespace server
