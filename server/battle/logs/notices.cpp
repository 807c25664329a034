/*
 * Words the news of a battle and pushes it to commanders. `Notify` is the way out: it drops those
 * who can't read it, lets `WordsFor` add the battle's name where needed, and attaches the battle's
 * ids and the place.
 */
#include "server/battle/logs/notices.hpp"

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/words.hpp"

namespace server {

kxio::Text WordsFor(const Commander& commander, const kxio::Text& content) {
  return commander.isOnMap ? content : Words("PUSH_FROM_BATTLE", commander.battle.rules.name, content);
}

kxio::Text TitleOf(const Unit& centre) {
  if (centre.IsCity()) return Words("PUSH_CITY", centre.seen.name);
  return centre.kind.id == Kind::VILLAGE ? Words("PUSH_VILLAGE", centre.seen.name) : centre.seen.name;
}

// Starts from the name that the ground gives the site, and prefers that of a centre standing
// within 1 of its middle. Without any site the battle's own name serves.
kxio::Text NearestPlace(const Battle& battle, const Vector2D& spot) {
  const Site* site = battle.ground.NearestSite(spot);
  if (!site) return battle.rules.name;
  kxio::Text name = site->name;
  battle.ForEachNear(site->centre, 1, [&](const Unit& unit) {
    if (unit.IsCentre()) name = unit.seen.name;  // its owner may have changed it
  });
  return name;
}

void Notify(Commander* commander, PushMsgType type, const kxio::Text& content, const Vector2D& place) {
  // The null test must come first, since `IsRival` takes a reference.
  if (!commander || IsRival(*commander)) return;
  const Battle& battle = commander->battle;
  SendPush(battle.world, commander->role,
           {type,
            WordsFor(*commander, content),
            {.battlePrototypeId = battle.prototype, .battleInstanceId = battle.id},
            place});
}

}  // namespace server
