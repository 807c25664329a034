/*
 * Fills one card of the VIP window and sells its two bags. `UpdateInfo` copies the table row of
 * its level into `_row`, and the title, the privileges and both bags are worked out from that
 * copy, so it has to run before a click can buy anything. How many bags the role has bought is
 * kept in the profile of the `PanelVipView` above. A purchase raises the count there and calls
 * `UpdateInfo` again to redraw the card.
 */
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/text.hpp"
#include "config/store.hpp"
#include "lobby/role/PanelCharacterInfo.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/vip/PanelVipView.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// The card of a VIP level: its privileges and its two bags.
class PanelVipViewItem : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelVipViewItem);

 public:
  /// Takes the level.
  void UpdateInfo(const Any& data) override;

  void OnSpecialBagClick() { OnBuyBagClick(SpecialBag()); }
  void OnNormalBagClick() { OnBuyBagClick(DailyBag()); }

 private:
  // These go to the lobby as the `type` of the purchase, and `Bought` picks its map by them.
  static constexpr int32_t DAILY = 1, SPECIAL = 2;

  // Holds copies of the row's values, so the answer to a purchase still works with the bag that
  // was asked for if `_row` has changed meanwhile.
  struct Bag {
    int32_t type, level;
    std::string goods;
    int32_t price, oldPrice, maxNum;

    std::vector<ShowInfo> Contents() const;
  };
  Bag SpecialBag() const;
  Bag DailyBag() const;
  int32_t& Bought(const Bag& bag) const;
  Ref<PanelVipView> View() const { return GetObject().Above<PanelVipView>(true); }

  void ShowBag(const Ref<Object>& block, const Bag& bag, const std::string& title);
  void OnBuyBagClick(const Bag& bag);

  Ref<Label> _title;
  Ref<Object> _privileges, _privilege, _right1, _right2;
  path::VipLevel _row;
};

COMPONENT(PanelVipViewItem) {
  Bind<&Self::_title, &Self::_privileges, &Self::_privilege, &Self::_right1, &Self::_right2, &Self::OnSpecialBagClick,
       &Self::OnNormalBagClick>(type);
}

std::vector<ShowInfo> PanelVipViewItem::Bag::Contents() const {
  std::vector<ShowInfo> entries;
  for (const auto& entry : ParseRows(goods, ",", "|")) {
    // Both the first and the second value are read, so a shorter row is left out; values after the
    // second are ignored.
    if (entry.size() >= 2) entries.push_back({entry[0], entry[1]});
  }
  return entries;
}

PanelVipViewItem::Bag PanelVipViewItem::SpecialBag() const {
  return {SPECIAL,
          _row.level,
          _row.specialGiftBag,
          _row.specialGiftBagPrice,
          _row.oldSpecialGiftBagPrice,
          _row.specialGiftBagMaxNum};
}

PanelVipViewItem::Bag PanelVipViewItem::DailyBag() const {
  return {
      DAILY, _row.level, _row.dailyGiftBag, _row.dailyGiftBagPrice, _row.oldDailyGiftBagPrice, _row.dailyGiftBagMaxNum};
}

// The reference leads into the window's own profile: adding to it is how a purchase is counted. A
// level without an entry gets one, so even reading may write to the map, although the method is
// const.
int32_t& PanelVipViewItem::Bought(const Bag& bag) const {
  auto& profile = View()->Data();
  return (bag.type == SPECIAL ? profile.specialGiftBagNumMap : profile.dailyGiftBagNumMap).GetOrAdd(bag.level);
}

void PanelVipViewItem::UpdateInfo(const Any& data) {
  // The data has to be an `int32_t`, and the level must have a row in the table.
  _row = *ResourceLoader::ConfigSets().GetConfig<path::TVipLevel>().Get(data.As<int32_t>());
  _title->SetText(Format(Localization::Get("Panel_Vip_Title1"), _row.level));
  FillRows(_privileges, _privilege, SplitFilled(_row.description.Get(), "|"),
           [](const Ref<Object>& line, const std::string& text) { line->Below<Label>(true)->SetText(text); });
  ShowBag(_right1, SpecialBag(), Localization::Get("Panel_Vip_Title2"));
  ShowBag(_right2, DailyBag(), Localization::Get("Panel_Vip_Title3"));
}

void PanelVipViewItem::ShowBag(const Ref<Object>& block, const Bag& bag, const std::string& title) {
  constexpr size_t MOST_SLOTS = 4;
  const auto write = [&](const char* name, const std::string& text) {
    block->FindDeep(name)->Below<Label>(true)->SetText(text);
  };
  // With 3 allowed and 1 bought, 2 are left; with 5 bought the count is held at 3 and 0 are left.
  // The inner `max` keeps the upper bound of `clamp` from falling below the lower one, which is
  // undefined.
  const int32_t left = bag.maxNum - std::clamp(Bought(bag), 0, std::max(bag.maxNum, 0));
  write("title", Format(title, bag.level));
  write("costNum", std::to_string(bag.price));
  write("oldNum", std::to_string(bag.oldPrice));
  write("curTime", Format(Localization::Get("GameStore_Left"), left));
  write("btBuy", Localization::Get(left > 0 ? "Panel_Vip_Buy_Bag" : "Panel_Vip_Not_Buy_Bag"));
  // The caption above goes by the number left alone, but the button also asks for the role's
  // level: a bag of level 5 reads as one to buy at level 3, yet its button is off.
  GameUtils::SetButtonState(block->FindDeep("btBuy"), left > 0 && View()->Data().curVipLevel >= bag.level);

  auto contents = bag.Contents();
  // The card has room for four; the window after a purchase gets the full contents.
  contents.resize(std::min(contents.size(), MOST_SLOTS));
  PanelPart_Reward::Fill(block->FindDeep("grid"), block->FindDeep("slot"), contents);
}

void PanelVipViewItem::OnBuyBagClick(const Bag& bag) {
  using lobby::protocol::role::LobbyBuyVipBagRep;
  using lobby::protocol::role::LobbyBuyVipBagReq;
  // A card at the side, or one still moving, takes no order.
  if (!View()->IsInFront(bag.level)) return;
  Request<LobbyBuyVipBagReq, LobbyBuyVipBagRep>(this, {.type = bag.type, .vipLevel = bag.level})
      .Then([this, bag](const LobbyBuyVipBagRep::Data&) {
        // Counted here, ahead of `UpdateInfo`, which reads the number again to show what is left.
        ++Bought(bag);
        GetObject().Above<PanelCharacterInfo>()->OnBagOrdered(true);
        Monitor::Purchase(Format(bag.type == SPECIAL ? "vipGift_{0}" : "vipDailyGift_{0}", bag.level), 1, bag.price);
        UpdateInfo(_row.level);
        GameUtils::SynPlayerGem(true);  // now: the bar above shows what is left while he looks at the goods
        PanelGoodsResultShow::ShowSinglePageGetGoods(bag.Contents());
      })
      .Else([this, bag](int32_t code) {
        // A refusal with 60 diamonds against a price of 100 is put down to the diamonds, and
        // `OnBagOrdered` isn't told. Without an answer the balance proves nothing, so it is told
        // then.
        const bool lacksDiamonds = code != NO_ANSWER && GameUtils::GemNum() < bag.price;
        if (!lacksDiamonds) GetObject().Above<PanelCharacterInfo>()->OnBagOrdered(false);
      });
}

}  // namespace kx
