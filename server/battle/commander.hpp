#pragma once

#include <functional>

#include "server/battle/unit.hpp"
#include "server/codes.hpp"
#include "server/link.hpp"

namespace server {

struct Role;

/// What is saved of every commander.
struct CommanderRecord {
  bool hasEntered = false;
  bool hasGivenUp = false;
  kx::protocol::common::ViewParam view;
  int32_t capital = 0;  ///< the city's instance; 0 for none
  int32_t camp = 0;
  double money = 0;
  int32_t kills = 0;  ///< man by man
  int32_t losses = 0;
  int32_t rank = 0;        ///< when it is over
  bool hasReward = false;  ///< that waits to be collected
};

/// A role that takes part in a battle, whether it is there or not.
class Commander : public Stateful, public CommanderRecord {
 public:
  Commander(Battle& battle, Role& role);

  Battle& battle;
  Role& role;
  const int64_t id;      ///< the role's, and the owner in the ids of his units
  Link* link = nullptr;  ///< null while he is away
  bool isOnMap = false;  ///< his client shows the map

  template <class Message>
  void Send(const typename Message::Data& data) const {
    if (link) link->Send<Message>(data);
  }
  /// Tells him why something came to nothing, where no reply does that.
  void Explain(int32_t request, Code code) const;
  /// Does `work`, and explains its refusal. For requests whose reply has no result of its own.
  Code Try(int32_t request, const std::function<void()>& work) const;

  /// One of his units, in whatever state. Refuses those of others.
  Unit& Own(const MapObjId& unit) const;
  /// One of his troops that is on the map and can be given orders.
  Unit& OwnTroop(const MapObjId& unit) const;
  /// Null when he has no city.
  Unit* Capital() const;

  /// Has him told of his figures and stocks, once the request or step is over.
  void NoteChange() { _hasChanged = true; }
  /// The same, and of the list of his cities.
  void NoteCityChange() { _hasChanged = _haveCitiesChanged = true; }
  /// Sends what was noted.
  void TellChanges();

  /// His units bear the role's name as it is now, and so do cities that were called after `former`.
  void TakeName(const kxio::Text& former);

  /// He goes, or plays from another place.
  void Leave();

 private:
  bool _hasChanged = false;
  bool _haveCitiesChanged = false;
};

template <class Message>
void Unit::Tell(const typename Message::Data& data) const {
  for (const Commander* viewer : viewers) viewer->Send<Message>(data);
}

}  // namespace server
