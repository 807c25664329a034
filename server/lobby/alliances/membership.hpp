#pragma once

#include "protocol/lobby/gang.hpp"
#include "server/handlers.hpp"

/// The lobby's answers that battles give as well, to requests of their own. Each checks the asker's right.
namespace server {

namespace lobby_gang = kx::lobby::protocol::gang;

lobby_gang::LobbyCreateGangRep::Data AnswerFounding(Session& session, const lobby_gang::LobbyCreateGangReq::Data& ask);
/// The reply is the same whether the role is in or has to wait.
lobby_gang::LobbyApplyJoinGangRep::Data ApplyToAlliance(Session& session,
                                                        const lobby_gang::LobbyApplyJoinGangReq::Data& ask);
bool HasApplicationsToAnswer(Session& session);
lobby_gang::LobbyGangApplyHandleRep::Data AnswerApplication(Session& session,
                                                            const lobby_gang::LobbyGangApplyHandleReq::Data& ask);
/// An invitation passes over the rule for joining.
Code InviteToAlliance(Session& session, const lobby_gang::LobbyGangInviteReq::Data& ask);
/// A chief who is alone begins to disband his alliance, and belongs to it until that is done.
lobby_gang::LobbyQuitGangRep::Data QuitAlliance(Session& session, const lobby_gang::LobbyQuitGangReq::Data& ask);
lobby_gang::LobbyKickGangMemberRep::Data DismissMember(Session& session,
                                                       const lobby_gang::LobbyKickGangMemberReq::Data& ask);
lobby_gang::LobbyChangeAnnouncementRep::Data ChangeAllianceNotice(
    Session& session, const lobby_gang::LobbyChangeAnnouncementReq::Data& ask);

}  // namespace server
