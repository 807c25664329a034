#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks how many of something the player buys, and shows what they cost.
class PanelGameStoreBuyBox : public Component {
  COMPONENT_CLASS(PanelGameStoreBuyBox);

 public:
  /// `itemCount` is the most that he may buy; with 0 he can only leave.
  void Init(Callback<int32_t> callback, int32_t GemNum, int32_t price, int32_t itemCount);
  /// What is bought, and the sprite of the currency.
  void SetWare(int32_t goodsId, const std::string& currency);

  void OnChange();
  void OnLess();
  void OnAdd();
  void OnMax() { Write(_itemCount); }
  void OnBuy();
  void OnClose();

 private:
  void Write(int64_t count) { _input->SetText(std::to_string(count)); }

  Ref<Label> _lbl_balance, _lbl_total;
  Ref<TextInput> _input;
  Ref<Object> _ware, _none;
  std::vector<Ref<SpriteWidget>> _currencies;
  Callback<int32_t> _callback;
  int32_t _price = 0, _itemCount = 0;
};

}  // namespace kx
