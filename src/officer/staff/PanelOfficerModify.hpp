#pragma once

#include <map>
#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "officer/staff/officer_offers.hpp"
#include "protocol/lobby/officer.hpp"
#include "protocol/ls/role.hpp"

namespace kx {

/// The role's hired officers in two rows: those in use in this battle, and the idle ones. The choice is sent when the
/// window closes.
class PanelOfficerModify : public Component {
  COMPONENT_CLASS(PanelOfficerModify);

 public:
  /// Sends the choice, if it has changed.
  void SaveChoice();

 private:
  using LobbyOfficerRep = lobby::protocol::officer::LobbyOfficerRep;
  using LogicOfficerRep = ls::protocol::role::LogicOfficerRep;

  struct OfficerCard {
    OfficerInfo _info;
    bool _localUsed = false;     ///< as the player has chosen
    Ref<Object> _cardTransform;  ///< none when the officer has no row
    Vec3 _startPos, _position;   ///< the two ends of its move
  };
  static constexpr int PLACES = 5;

  void Wake() override;
  void Shown() override;
  void Hidden() override;
  void Gone() override;

  void OnLobbyOfficerRep(const LobbyOfficerRep::Data& reply) { _goodMap = reply.havaGoodsMap; }
  void OnLogicOfficerRep(const LogicOfficerRep::Data& reply);
  void Fill(OfficerCard& card);
  void RefreshCardPosition();
  void OnTween(float t);

  int UsedCount() const;
  void ScrollIdleHome();
  bool IsOfficerFull() const { return UsedCount() >= PLACES; }
  OfficerCard& CardAround(const Ref<Object>& inside);
  void OnAdd(Ref<Object> button);
  void OnItemClick(Ref<Object> card);

  Ref<Grid> _gridUsed, _gridIdle;
  Ref<ScrollArea> _dragPanel;
  Ref<Object> _itemProto, _linkBuy, _fullHint;
  Ref<Label> _usedCount;

  std::map<int32_t, OfficerCard> _ownedList;  ///< by id
  Ref<Object> _tweenTransform;                ///< the card that is moving
  std::optional<Map<int32_t, int32_t>> _goodMap;
};

}  // namespace kx
