/*
 * Feeds the client invented server messages and hands back the actors that come of them. A record
 * made by Record goes in through Enter, and Change, ChangeState and Attack then push further
 * messages about that actor. Places are offsets from the origin that SetUp chooses, so it has to
 * run first. Messages take effect over frames, which is why most of these helpers run some before
 * they return.
 */
#include "tests/battlefield/units.hpp"

#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"

namespace kx {

void UnitsTest::SetUp() {
  ASSERT_TRUE(EnterBattle());
  me = PlayerManager::Instance()->MainPlayer()._id;
  const float middle = static_cast<float>(Common::BASICBLOCK_SIDECOUNT()) * Common::BASICBLOCK_SIDELEN / 2;
  // The step of 900 goes towards the middle of the map, so that a capital near either edge doesn't
  // put the origin outside.
  origin = Capital() + Vec3{Capital().x < middle ? 900.0f : -900.0f, 0, 0};
  LookAt(origin, 0);
  Push<ls::protocol::relation::SynRelationship>(
      {.enemies = {FOE}, .friends = {FRIEND}, .neutrals = {STRANGER}, .surrenders = {BEATEN}});
}

EnterAttr UnitsTest::Record(int64_t owner, int32_t weapon, Vec2 place) {
  // The counter rises first, so the first record of a test gets instance 100'001.
  return {.id = {owner, ++_lastInstance},
          .gangId = DiplomacyManager::NO_GANG,
          .level = 1,
          .curpos = At(place),
          .objAttr = {.speed = 30,
                      .viewRadius = 100,
                      .coliRadius = 5,
                      .weaType = weapon,
                      .curState = {1 << MapObjState::IDLE},
                      .sumHp = 100},
          .lastUpdateTime = 10'000,
          .curNum = 10};
}

Vec2 UnitsTest::PlaceOf(const Ref<Actor>& actor) const {
  const Vec3 place = actor->GetObject().WorldPosition() - origin;
  return {place.x, place.z};
}

Ref<Actor> UnitsTest::Enter(const EnterAttr& attr) {
  Push<client::protocol::MoveToEnter>({.enterList = {attr}});
  const auto actor = Find(attr.id);
  // If no actor came of the record the wait ends at once, and the caller gets an empty reference.
  Wait([&] { return !actor || actor->scoutInitialized; });
  return actor;
}

void UnitsTest::Change(const Ref<Actor>& actor, const std::function<void(EnterAttr&)>& edit) {
  // Encoding and decoding makes a separate copy, so the edit doesn't touch the actor's own record
  // before the message arrives.
  auto attr = Decode<client::protocol::NotifyChange::Data>(
      Encode(client::protocol::NotifyChange::Data{.mapObj = actor->Attr()}).Used());
  // Raised before the edit, which may thus still set a time of its own, even an older one.
  ++attr.mapObj.lastUpdateTime;
  edit(attr.mapObj);
  Push<client::protocol::NotifyChange>(attr);
  Frame();
}

void UnitsTest::ChangeState(const Ref<Actor>& actor, std::initializer_list<int32_t> states) {
  Change(actor, [&](EnterAttr& attr) {
    // The old bits go first; the states 1 and 3 then give 2 | 8 = 10.
    attr.objAttr.curState.value = 0;
    for (const int32_t state : states) attr.objAttr.curState.value |= 1 << state;
  });
}

void UnitsTest::Attack(const Ref<Actor>& attacker, const MapObjId& target, Vec2 place) {
  Push<client::protocol::MapStartAttack>(
      {.fightAttrObj = {attacker->Id(), attacker->ServerPosLogic(), target, At(place)},
       .curState = {1 << MapObjState::ATTACK}});
  Frame();
}

void UnitsTest::Zoom(int32_t layer) {
  LookAt(origin, layer);
  Scout();
}

void UnitsTest::Scout() {
  Wait([] { return ActorManager::Instance()->PendingCount() == 0; });
  // The frames grow with the number of actors, 3 of them getting 12. Pending ones are waited for
  // first, or they would be missing from the count.
  Frame(2 * static_cast<int>(ActorManager::Instance()->Actors().Size()) + 6);
}

Ref<Object> UnitsTest::ShownPart(const Ref<Actor>& actor, std::string_view name) {
  const auto part = actor->GetObject().FindDeep(name);
  return part && part->IsActive() ? part : nullptr;
}

const Material& UnitsTest::PaintOf(const Ref<Actor>& actor) {
  for (const auto& renderer : actor->CurrentPresenter()->GetObject().AllBelow<MeshRenderer>()) {
    if (renderer->SharedMaterial()->HasProperty("_TintColor")) return *renderer->SharedMaterial();
  }
  // A reference can't be empty, so a model without such a material has to throw.
  throw std::logic_error("the model doesn't show its owner");
}

}  // namespace kx
