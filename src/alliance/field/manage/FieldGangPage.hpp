#pragma once

#include "alliance/field/field_gang.hpp"
#include "app/Callback.hpp"

namespace kx {

class PanelGangMessageBox;

/// The window of the player's alliance in a battle, or one of its pages: each keeps the alliance's record, hears
/// every new one, and can do what members do. All is offered to everybody; the server knows the rights.
class FieldGangPage : public Component {
 public:
  void RequestInfo();
  void SendLeaveGangReq();

 protected:
  void Wake() override;
  /// Draws `_data`.
  virtual void UpdateView() = 0;
  /// For pages that ask only the first time they are shown.
  void ShowOrRequest();

  /// The menu on another member. The window has the `KXClickMenuContainer` for it.
  void ShowMemberMenu(const FieldMember& member, const Ref<Object>& row, Callback<> kick);
  void SendDuty(int64_t roleId, PositionType position);
  void SendKick(int64_t roleId, Callback<> onKicked);
  void ConfirmLeaving();
  void EditNotice();
  void ExplainRanks();

  std::optional<FieldGangRecord> _data;

 private:
  void OnLogicGangMembersRep(const FieldGangRecord& record);
  void OnMemberMenu(const FieldMember& member, int entry, const Callback<>& kick);
  void ShowNotice(const FieldGangRecord& record);
  void OnConfireChangeAffiche();

  Ref<PanelGangMessageBox> _messageBox;
};

}  // namespace kx
