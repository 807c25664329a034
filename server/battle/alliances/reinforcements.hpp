#pragma once

#include <cstdint>

#include "server/battle/unit.hpp"

/// Members ask for goods for a city, as far as its portions go. The alliance answers through the lobby, out of a depot
/// that fills up by itself, and the goods arrive a while later.
namespace server {

class Battle;

/// Goods as they are asked for and sent.
struct Consignment {
  int32_t goods, count, portions;
};

/// Clients know each by its place here, from 1.
inline constexpr Consignment CONSIGNMENTS[] = {
    {Good::FOOD, 1000, 1},   {Good::FUEL, 1000, 1},      {Good::AMMUNITION, 1000, 1}, {Good::PEOPLE, 300, 2},
    {Good::STEEL, 1500, 2},  {Good::RARE_METAL, 300, 3}, {Good::RUBBER, 500, 2},      {Good::OIL, 800, 2},
    {Kind::RIFLEMEN, 20, 2}, {Kind::STUART, 8, 3},       {Kind::BF_109, 4, 4},
};

/// Whether any of an alliance's cities waits for an answer.
bool HasOpenRequests(const Battle& battle, int64_t gangId);

}  // namespace server
