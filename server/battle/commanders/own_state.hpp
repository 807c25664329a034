#pragma once

#include "protocol/ls/login.hpp"
#include "server/battle/commander.hpp"
#include "server/feature.hpp"

namespace server {

using RoleInfo = kx::ls::protocol::login::SynRoleInfo::Data;

/// A commander's record is about to be sent, with his name, currencies and cities in it: features add their figures.
/// Who changes what he says here calls `Commander::NoteChange`.
inline constinit Occasion<const Commander&, RoleInfo&> RoleDescribed;

void TellRoleInfo(const Commander& commander);
void TellCityList(const Commander& commander);

}  // namespace server
