#include "server/battle/logs/notices.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/rivals/rivals.hpp"

namespace server {

void Notify(Commander* commander, PushMsgType type, const kxio::Text& content, const Vector2D& place) {
  if (!commander || IsRival(*commander)) return;
  const Battle& battle = commander->battle;
  SendPush(battle.world, commander->role,
           {type, content, {.battlePrototypeId = battle.prototype, .battleInstanceId = battle.id}, place});
}

}  // namespace server
