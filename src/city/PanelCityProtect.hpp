#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/view.hpp"

namespace kx {

/// Where the player protects a city from attack: with a free truce, one that he owns, or one that he buys.
class PanelCityProtect : public Component {
  COMPONENT_CLASS(PanelCityProtect);

 public:
  /// `action` is called when it has closed.
  void Init(const MapObjId& cityId, Callback<> action = {});

 private:
  using ProtectItemInfo = ls::protocol::view::ProtectItemInfo;
  using ProtectSystemInfoRep = ls::protocol::view::ProtectSystemInfoRep;

  void OnProtectSystemInfoRep(const ProtectSystemInfoRep::Data& reply);
  void ShowCity();
  void SetItemData(const Ref<Object>& row, const ProtectItemInfo& item);
  int32_t GetFreeNumByGoodsId(int32_t goodId) const;
  void OnBuy(Ref<Object> go);
  void RequestInfo();
  void RequestBuyProtect(int32_t goodsId, bool isNeedBuy);
  void Close();

  Ref<Label> _lbl_leftTime, _lbl_cityName, _lbl_cityLv;
  Ref<TextureWidget> _tex_cityIcon;
  Ref<Object> _item;
  MapObjId _cityId;
  ProtectSystemInfoRep::Data _data;
  Callback<> _onAction;
};

}  // namespace kx
