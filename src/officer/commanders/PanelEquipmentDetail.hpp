#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "officer/OfficerData.hpp"

namespace kx {

class PanelOfficerDetail;

/// A piece of a commander's equipment, and the button that puts it on him.
class PanelEquipmentDetail : public Component {
  COMPONENT_CLASS(PanelEquipmentDetail);

 public:
  struct EquipmentDetailData {
    std::string rankIcon, rankName, type, icon, name, description;
    std::string powerDes;  ///< a value for each line of the template, between commas; "0" hides the line
    int32_t quality = 0;
    int32_t status = OfficerData::Lacking;
    Map<int32_t, int32_t> slots;  ///< the first key is the position
    int32_t id = 0;
    int32_t price = 0;
    LobbyOfficerDetail officerDetail;
  };

  /// Without `parent`, the piece can't be put on.
  void InitData(const EquipmentDetailData& data, const Ref<PanelOfficerDetail>& parent);

 private:
  void OnBtnClick();
  void OnLobbyOfficerUseEquipRep(const lobby::protocol::officer::LobbyOfficerUseEquipRep::Data& reply);
  void OnClose();

  Ref<Label> _lbName, _lbDes, _lbRank, _lbType, _lbMoney, _lbNum;
  Ref<SpriteWidget> _spQuality, _spRank;
  Ref<TextureWidget> _spIcon;
  Ref<Object> _vals, _btn;
  EquipmentDetailData _data;
};

}  // namespace kx
