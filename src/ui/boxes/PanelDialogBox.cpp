/*
 * Shows a line of speech with a reward and reports back once when the player closes it. Init keeps
 * the callback together with its data, and OnClose hands that data over before it removes the
 * panel.
 */
#include "ui/boxes/PanelDialogBox.hpp"

#include "resources/GoodsManager.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

COMPONENT(PanelDialogBox) { Bind<&Self::_lbl_dialogue, &Self::_lbl_num, &Self::_reward, &Self::OnClose>(type); }

void PanelDialogBox::Wake() {
  // Adding the same amount to each panel lifts the whole box and keeps their order among
  // themselves.
  for (auto& panel : GetObject().AllBelow<Panel>(true)) panel->depth += 30;
}

void PanelDialogBox::Init(const std::string& dialogue, int32_t goodsId, int32_t num, Any data,
                          Callback<const Any&> callback) {
  _data = std::move(data);
  _callback = std::move(callback);
  _lbl_dialogue->SetText(dialogue);
  const path::Goods* goods = GoodsManager::GetGoods(goodsId);
  _reward->GetObject().SetActive(goods != nullptr);
  if (goods) _reward->SetData(*goods, 1, false);
  _lbl_num->SetText("x" + std::to_string(num));
}

void PanelDialogBox::OnClose() {
  const Ref<Object> root = &GetObject();
  Guard("dialogue", [&] { _callback(_data); });
  UIManager::RemoveFlatPanel(root);
}

}  // namespace kx
