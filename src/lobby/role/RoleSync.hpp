#pragma once

#include "app/kx.hpp"
#include "protocol/lobby/login.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

/// Keeps the session's copy of the role as the lobby tells it, whoever has asked and in whichever scene, and shows when
/// its VIP level or what it has paid has risen.
class RoleSync : public KeptSingleton<RoleSync> {
  COMPONENT_CLASS(RoleSync);

 public:
  using Reply = lobby::protocol::login::LobbySynRoleInfoRep::Data;

  /// After each reply has been taken over, also a refusal; with the alliance that the role was in before.
  Event<const Reply&, int64_t> OnSynced;

  void OnLoginOk();

 private:
  void Wake() override;
  void Frame() override;
  void RequestRoleInfo();
  void SetRoleInfoFlag() { _isReqRoleInfo = false; }
  void AllowNextRequestIn(float seconds);
  void OnLobbySynRoleInfoRep(const Reply& data);
  void FollowVip(const Reply& data);

  bool _isReqRoleInfo = false;
  AnswerOrder _order;
  int32_t _tempCost = -1;  ///< paid, by the last reply since the sign-in
};

}  // namespace kx
