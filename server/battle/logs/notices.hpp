#pragma once

#include "server/battle/commander.hpp"
#include "server/lobby/pushes.hpp"

namespace server {

/// The words of a push to a commander. While his client doesn't show the battle, they begin with its name.
kxio::Text WordsFor(const Commander& commander, const kxio::Text& content);

/// What news call a centre. The names of cities and villages alone don't tell what they are.
kxio::Text TitleOf(const Unit& centre);
/// The name of the centre that is nearest to where something happens.
kxio::Text NearestPlace(const Battle& battle, const Vector2D& spot);

/// Pushes what has happened in the battle to a commander who may be looking elsewhere. Nobody hears of it when he is
/// null or a computer.
void Notify(Commander* commander, PushMsgType type, const kxio::Text& content, const Vector2D& place = {});

}  // namespace server
