#pragma once

#include "server/battle/commander.hpp"

namespace server {

/// What a client has to add to its map and to take from it.
class ViewUpdate {
 public:
  explicit ViewUpdate(Commander& commander) : _commander(commander) {}

  kxio::List<EnterAttr> entered;
  kxio::List<kx::protocol::common::FightObjAttr> fights;  ///< of those who entered
  kxio::List<MapObjId> left;

  /// Lets the unit enter or leave the view, as it has to. True when it was in view and stays there.
  bool Check(Unit& unit);
  /// Sends what there is to tell, unasked.
  void Push() const;

 private:
  Commander& _commander;
};

/// His client shows no map any more.
void CloseView(Commander& commander);

/// Whether he may learn of it, wherever he looks.
bool IsKnownTo(const Commander& commander, const Unit& unit);

}  // namespace server
