#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/diplomacy_type.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/relation.hpp"

namespace kx {

class DiplomacyManager;

/// Changes the relation to another commander, or with `gangDip` to his alliance. It closes when the server has
/// answered.
class PanelDiplomacy : public Component {
  COMPONENT_CLASS(PanelDiplomacy);

 public:
  /// `curDt` is enemy, friend or neutral. The popup follows it; for a commander's own relation it needs his id.
  void Init(const std::string& targetPlayerName, const std::string& targetGangName, int64_t targetGangId, bool gangDip,
            DiplomacyType curDt, int64_t targetPlayerId = 0);

 private:
  void Wake() override;
  void OnDiplomacyChange(DiplomacyManager& manager);
  void ShowRelation(DiplomacyType relation);
  void ToEnemy() { AskFor(DiplomacyType::Enemy); }
  void ToFriend() { AskFor(DiplomacyType::Friend); }
  void ToNormal() { AskFor(DiplomacyType::Neutral); }
  void AskFor(DiplomacyType relation);
  void OnAddRelationRes(const ls::protocol::relation::AddRelationRes::Data& reply);
  void OnLogicDipRelationChangeRes(const ls::protocol::battlearrange::LogicDipRelationChangeRes::Data& reply);
  void Conclude(int32_t result, int32_t from, int32_t to);
  void Close();

  Ref<Label> _lbl_title, _note, _lbl_curDt;
  std::string _targetPlayerName;
  int64_t _targetPlayerId = 0, _targetGangId = 0;
  bool _gangDip = false;
  int32_t _curDip = 0;                ///< as it is shown
  int32_t _srcDip = 0, _destDip = 0;  ///< of the change that the player has asked for
};

}  // namespace kx
