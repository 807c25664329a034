#include "server/battle/logs/notices.hpp"

#include "config/battlefield.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/words.hpp"

namespace server {

kxio::Text WordsFor(const Commander& commander, const kxio::Text& content) {
  return commander.isOnMap ? content : Words("PUSH_FROM_BATTLE", commander.battle.rules.name, content);
}

void Notify(Commander* commander, PushMsgType type, const kxio::Text& content, const Vector2D& place) {
  if (!commander || IsRival(*commander)) return;
  const Battle& battle = commander->battle;
  SendPush(battle.world, commander->role,
           {type,
            WordsFor(*commander, content),
            {.battlePrototypeId = battle.prototype, .battleInstanceId = battle.id},
            place});
}

}  // namespace server
