#pragma once

#include <optional>
#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/gang.hpp"

namespace kx {

class PanelGangMessageBox;

/// The level of the role's alliance, which members raise by giving materials.
class PanelGangUpgradeInfo : public Component {
  COMPONENT_CLASS(PanelGangUpgradeInfo);

 public:
  void Init(const Text& gangName, const std::string& gangBadgeName);

 private:
  using Level = lobby::protocol::gang::GangLevelUpInfoRes::Data;

  void Wake() override;
  void Start() override { RefreshPanel(); }
  void Frame() override;
  void RefreshPanel();
  void OnGangLevelUpInfoRes(const Level& reply);
  /// The level and how far it is filled, as one number.
  float ProgressOfReply() const;
  void ShowProgress(int32_t level, int32_t exp);
  void Contribute();
  void OnContribute(int32_t number);
  void Close();

  Ref<TextureWidget> _spr_head;
  Ref<Label> _lbl_gangName, _lbl_curLevelDescrition, _lbl_gangGoodsNum, _lbl_level, _lbl_nextLevelDescrition, _lbl_exp;
  Ref<Slider> _pgb_exp;
  Ref<Button> _give;
  Ref<PanelGangMessageBox> _amountBox;

  std::optional<Level> _data;
  float _shown = 0;  ///< runs after `ProgressOfReply`
};

}  // namespace kx
