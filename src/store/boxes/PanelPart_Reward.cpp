/*
 * Draws one received thing in a cell. Fill gives each entry a cell and calls Show, which looks the
 * entry up in the table for its type and passes name, quality, picture and count to Draw. What a
 * tap explains is remembered in _goodsId.
 */
#include "store/boxes/PanelPart_Reward.hpp"

#include "config/goods.hpp"
#include "config/officer.hpp"
#include "config/role.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/goods/PanelGoodsTip.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelPart_Reward) {
  Bind<&Self::_frame, &Self::_icon, &Self::_fragment, &Self::_count, &Self::OnTipClick>(type);
  // Layouts may leave out the name, which is why Draw tests it.
  BindOptional<&Self::_name>(type);
}

void PanelPart_Reward::Fill(const Ref<Object>& container, const Ref<Object>& sample,
                            const std::vector<ShowInfo>& entries) {
  size_t index = 0;
  FillRows<PanelPart_Reward>(container, sample, entries,
                             [&](PanelPart_Reward& cell, const ShowInfo& info) { cell.Show(info, index++); });
}

void PanelPart_Reward::Show(const ShowInfo& info, size_t index) {
  const auto& tables = ResourceLoader::ConfigSets();
  const std::string count = std::to_string(info.num);
  _goodsId = 0;
  _fragment->SetEnabled(false);
  _frame->SetEnabled(info.type != InfoType::Officer);
  // The cell is blanked first, since it may have shown something else and the returns below leave
  // it as it is here.
  Draw("", 1, nullptr, "");
  if (info.type == InfoType::Goods) {
    const auto* goods = GoodsManager::GetGoods(info.id);
    if (!goods) return;
    // Set only once the goods are found; OnTipClick relies on this when it uses them without a
    // check.
    _goodsId = info.id;
    _fragment->SetEnabled(goods->fragment == 1);
    // Goods show the bare number, as "5", while officers and medals get "x5".
    Draw(goods->name, goods->quality, GoodsManager::GetGoodsTexture(info.id), count);
  } else if (info.type == InfoType::Officer) {
    const auto* officer = tables.GetConfig<path::TOfficerInfoNew>().Get(info.id);
    if (!officer) return Log::Error("#error:officerId={} can't find,index={}", info.id, index);
    // The picture's name is the officer's icon with "_b" at the end. The fixed quality 1 still
    // colours the name, although the frame is off.
    Draw(officer->name, 1, IconBundleManager::Get(IconBundleType::icon_hero, officer->icon.Get() + "_b"), "x" + count);
  } else {
    const auto* medal = tables._configAchievementMedal.Get(info.id);
    if (!medal) return Log::Error("#error:medalId={} can't find,index={}", info.id, index);
    Draw(medal->name, 1, IconBundleManager::Get(IconBundleType::icon_medal, medal->icon.Get()), "x" + count);
  }
}

void PanelPart_Reward::Draw(const std::string& name, int quality, TexturePtr picture, const std::string& count) {
  _frame->SetSprite(Format("quality_{0}_s", quality));
  _icon->SetTexture(std::move(picture));
  _count->SetText(count);
  // The colour is text put in front of the name.
  if (_name) _name->SetText(UIManager::GetQualityColor(quality) + name);
}

void PanelPart_Reward::OnTipClick() {
  if (_goodsId != 0) PanelGoodsTip::ShowPanel(*GoodsManager::GetGoods(_goodsId), _frame->GetObject().WorldPosition());
}

}  // namespace kx
