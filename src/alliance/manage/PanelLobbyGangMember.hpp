#pragma once

#include <optional>

#include "alliance/membership.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class panelLobbyGangDetail;

/// The members of a lobby's alliance, and what can be done with them. Every member is offered everything; the lobby
/// decides.
class PanelLobbyGangMember : public Component {
  COMPONENT_CLASS(PanelLobbyGangMember);

 public:
  /// Its window hands over each record. `parent` is none in that of the role's own alliance.
  void InitData(Ref<panelLobbyGangDetail> parent, const GangRecord& data);

 private:
  using Member = lobby::protocol::gang::LobbyGangMember;

  void Wake() override;
  void Shown() override { UpdateMyGangView(); }
  bool IsMyGang() const;
  void UpdateMyGangView();
  void SetItemVariableData(const Ref<Object>& row, const Member& member) const;

  // Menus and boxes keep the member, since the list may change below them.
  void OnMyGangItemClick(Ref<Object> row);
  void OnSelectMyGangClickMenu(const Member& member, int entry);
  void OfferDuties(const Member& member);
  void OnChangeGangMemberDuty(const Member& member, int32_t duty);
  void SendDuty(int64_t memberId, int32_t duty);
  void OnKickGangMember(int64_t memberId);

  Ref<PanelScrollView> _list;
  Ref<Label> _num;
  Ref<panelLobbyGangDetail> _parent;
  std::optional<GangRecord> _myGangData;
  ShownList<Member> _members;
};

}  // namespace kx
