#pragma once

#include <string>

#include "city/construction/building_texts.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Tells which goods a price lacks, and how this player gets the first of them with what he has. Empty when `held` pays
/// it. `building` is any of the city's, or of its districts'. Of an alliance's stocks only the goods are named.
std::string ExplainShortage(const MapObjId& building, const Stocks& price, const Stocks& held);

/// What keeps this building from being built, upgraded or rebuilt: order has to be restored at its centre, or else the
/// shortage. Empty when nothing does.
std::string ExplainHindrance(const MapObjId& building, const Stocks& price, const Stocks& held);

}  // namespace kx
