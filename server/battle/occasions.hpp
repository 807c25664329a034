#pragma once

#include "server/battle/unit.hpp"
#include "server/feature.hpp"

/// What happens in a battle and features take part in: `When(UnitBeaten, DropLoot)`. Those that belong to one feature
/// stand in its header.
namespace server {

/// A new battle is set up. Not called for one that goes on after a restart.
inline constinit Occasion<Battle&> BattleBegins;
/// So many seconds have passed, a quarter of one at most.
inline constinit Occasion<Battle&, double> BattleSteps;
/// One more whole second has passed.
inline constinit Occasion<Battle&> SecondPasses;
/// Takes part in it only when the battle's clock shows a multiple of so many seconds.
Addition Every(int32_t seconds, Occasion<Battle&>::Part part);
/// It is over, and all commanders have their ranks. What they gain now still counts in their reports.
inline constinit Occasion<Battle&> BattleCloses;
/// The same, and they have their reports.
inline constinit Occasion<Battle&> BattleEnds;

/// A role takes part from now on.
inline constinit Occasion<Commander&> CommanderJoins;
/// His client has connected and knows who he is; it shows the map once it has what is sent here.
inline constinit Occasion<Commander&> CommanderEnters;
/// It shows the map and what lies over it, and hears news for that from now on.
inline constinit Occasion<Commander&> MapShown;

inline constinit Occasion<Unit&> UnitPlaced;
/// Attacker and defender, and what the defender lost: men of a troop, hit points of a building.
inline constinit Occasion<Unit&, Unit&, int32_t> UnitHit;
/// It is dead or a ruin now. The winner may be null.
inline constinit Occasion<Unit&, Unit*> UnitBeaten;
/// It is no part of the battle any more, but can still be read.
inline constinit Occasion<Unit&> UnitRemoved;
/// It has another owner, and with that another id than this former one.
inline constinit Occasion<Unit&, const MapObjId&> OwnerChanged;

/// Who changes what he says here calls `Unit::Refresh`.
inline constinit Occasion<const Unit&, Figures&> FiguresCounted;
/// Its record is about to be sent: the moment for what counts down.
inline constinit Occasion<const Unit&, EnterAttr&> UnitDescribed;

}  // namespace server
