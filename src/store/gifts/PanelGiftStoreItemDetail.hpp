#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "store/pay/PayCode.hpp"

namespace kx {

/// Tells about one gift bag, with a button to buy it. Buying is left to whoever opened it.
class PanelGiftStoreItemDetail : public Component {
  COMPONENT_CLASS(PanelGiftStoreItemDetail);

 public:
  void Init(const GemItemBean& item, Callback<const GemItemBean&> callback);
  void UpdatePanel();
  /// Until the next `Init`.
  void StopSale();

  void OnBtnBuy() { _callback(_item); }
  void OnClose();

 private:
  void Frame() override;

  Ref<Label> _lbl_name, _lbl_desc, _lbl_gemNum;
  Ref<TextureWidget> _spr_head;
  Ref<Object> _btn_buy, _contents, _content;
  GemItemBean _item;
  Callback<const GemItemBean&> _callback;
};

}  // namespace kx
