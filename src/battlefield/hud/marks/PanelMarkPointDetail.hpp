#pragma once

#include <optional>
#include <vector>

#include "battlefield/hud/marks/PanelMarkPoints.hpp"

namespace kx {

enum class ChatChannel : int32_t;
enum class MarkPointTag { None, Friend, Enemy, Other };

/// Makes a bookmark where the camera looks, or changes, shares or deletes one.
class PanelMarkPointDetail : public Component {
  COMPONENT_CLASS(PanelMarkPointDetail);

 public:
  static Ref<PanelMarkPointDetail> Open();
  /// Without a `point` it makes a new one.
  void SetData(const Ref<PanelMarkPoints>& markPointsPanel, bool isGang, const std::optional<PointMark>& point);

 private:
  using PointMarkAddRes = ls::protocol::globallist::PointMarkAddRes;
  using PointMarkDeleteRes = ls::protocol::globallist::PointMarkDeleteRes;
  using PointMarkReviseRes = ls::protocol::globallist::PointMarkReviseRes;

  void Start() override;
  void ShowPoint(const PointMark& point);
  int32_t ChosenTag() const;
  /// Closes the window, or tells why the server has refused.
  bool CloseOnSuccess(int32_t retCode);

  void OnNameChange();
  void OnModifyNameBtnClick();
  void OnModifyDescBtnClick();
  void OnAddPointBtnClick();
  void OnModifyBtnClick();
  void OnDeleteBtnClick();
  void OnAddPointRes(const PointMarkAddRes::Data& reply);
  void OnUpdatePointRes(const PointMarkReviseRes::Data& reply);
  void OnDeletePointRes(const PointMarkDeleteRes::Data& reply);

  void ShareTo(ChatChannel kind);
  void OnSharePointBtnClick() { _shareChannelPanel->SetActive(true); }
  void OnShareMaskClick() { _shareChannelPanel->SetActive(false); }
  void OnShareToGangBtnClick();
  void OnShareToBattleBtnClick();
  void OnClose();

  Ref<Object> _nameShown, _descShown;  ///< the labels with their buttons, which give way to the inputs
  Ref<Label> _nameLabel, _descLabel, _pointXLabel, _pointYLabel;
  Ref<TextInput> _nameInput, _descInput;
  std::vector<Ref<Toggle>> _tagToggles;  ///< by tag, from 1
  std::vector<Ref<Object>> _viewButtons;
  Ref<Button> _modifyBtn, _addBtn, _shareToGangBtn;
  Ref<Object> _shareChannelPanel;
  Ref<Label> _shareToAllianceLabel;

  Ref<PanelMarkPoints> _markPointsPanel;
  bool _isGang = false;
  PointMark _point;
};

}  // namespace kx
