#pragma once

#include <optional>
#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

/// What the windows of a battle's alliances share.
namespace kx {

/// All about one alliance in this battle, and one of its members.
using FieldGangRecord = ls::protocol::battlearrange::LogicGangMembersRep::Data;
using FieldMember = ls::protocol::battlearrange::LogicMemnberRankInfo;

/// A member's duty in the battle.
enum class PositionType : int32_t { Comander = 1, Advicer, Solider };

/// The player's alliance in this battle; 0 or less for none.
int64_t OwnFieldGangId();
/// Replies reach every listener: false for a refusal, and for an alliance that another window asked about.
inline bool IsOwnGangRecord(const FieldGangRecord& record) { return record.retCode == 0 && record.myGang; }
bool IsMainPlayer(const FieldMember& member);

/// Fills the piece `FieldMemberRow` except for the name: place, head, and the marks of leader and adviser.
void ShowFieldMember(const Ref<Object>& row, const FieldMember& member, int32_t rankChange = PanelPart_Rank::Unknown);

/// How far something is from somewhere, in the units that players see, and the turn of an arrow that points up.
struct Bearing {
  int32_t distance = 0;
  float degrees = 0;

  static Bearing Between(const Vector2D& from, const Vector2D& to);
};
/// None without a capital, and for a place at the origin, which stands for an unknown one.
std::optional<Vector2D> CapitalToMeasure(const Vector2D& place);
/// Fills the piece `Bearing` of a row.
void ShowBearingIn(const Ref<Object>& row, const std::optional<Bearing>& bearing);

/// Stands on a popup that only members can use, and closes it when the player has lost his alliance in this battle.
class FieldMembersOnly : public Component {
  COMPONENT_CLASS(FieldMembersOnly);

 private:
  void Frame() override;

  bool _wasMember = false;
};

}  // namespace kx
