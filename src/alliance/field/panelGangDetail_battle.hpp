#pragma once

#include "alliance/field/field_gang.hpp"
#include "app/Callback.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class UIGangFlag;

/// An alliance in this battle at a glance, with its members. The piece `FieldGangOverview` has all of it.
class panelGangDetail_battle : public Component {
  COMPONENT_CLASS(panelGangDetail_battle);

 public:
  using MemberAction = Callback<const FieldMember&, Ref<Object>>;
  MemberAction ClickItem;  ///< gets the member and his row

  void SetLeftVisible(bool isVisible) { _leftObj->SetActive(isVisible); }
  void SetData(const FieldGangRecord& data, MemberAction clickItem, Callback<> editNotice);
  void SetData(const FieldGangRecord& data);

 private:
  void Wake() override;
  void FillMember(const Ref<Object>& row, const FieldMember& member) const;
  void OnItemClick(Ref<Object> row) { ClickItem(FieldMember(_members.Of(row)), row); }
  void OnEditNotice() { _editNotice(); }

  Ref<Object> _leftObj, _noticeObj, _editButton;
  Ref<UIGangFlag> _flag;
  Ref<TextureWidget> _badge;
  Ref<Label> _lbGangName, _lbmyName, _lbmember, _lbGangMember, _lbrank, _lbNotice;
  Ref<PanelScrollView> _grid;

  FieldGangRecord _data;
  ShownList<FieldMember> _members;
  Callback<> _editNotice;
};

}  // namespace kx
