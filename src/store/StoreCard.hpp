#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// What a card of the store says. Whatever is empty stays away.
struct StoreOffer {
  std::string name;
  TexturePtr picture;
  int32_t quality = 0;  ///< of goods, which stand in its frame
  bool isFragment = false;
  std::string count = {};

  std::string mark = {};  ///< in the corner
  Color markColor = {0.82f, 0.25f, 0.18f, 1};

  std::string diamonds = {}, bonus = {};
  std::string highlight = {};  ///< why it is a bargain
  std::string note = {};       ///< limits

  std::string currency = {};  ///< a sprite
  std::string price = {}, oldPrice = {};
  bool canBuy = true;
  bool isSoldOut = false;
};

/// One offer on a page of the store: the piece `StoreCard`.
class StoreCard : public Component {
  COMPONENT_CLASS(StoreCard);

 public:
  static constexpr int ON_A_PAGE = 6;

  /// `index` is what its page knows it by.
  void Show(int index, const StoreOffer& offer);
  /// Counts down to a moment of the server's clock, and then hides the time.
  void ShowEnd(int64_t serverTime);
  /// Counts down in hours and minutes, or minutes and seconds, and ends at a red 0.
  void ShowTimeLeft(int64_t serverTime);

  /// Of the card that a tapped object belongs to.
  static size_t IndexOf(const Ref<Object>& inside) { return static_cast<size_t>(inside->Above<StoreCard>()->_index); }

 private:
  Ref<Object> ShowTimeLine() const;

  Ref<Label> _name, _count, _mark, _diamonds, _bonus, _highlight, _note, _time, _price, _oldPrice;
  Ref<TextureWidget> _picture, _icon;
  Ref<SpriteWidget> _frame, _fragment, _ribbon, _currency;
  Ref<Object> _facts, _buy, _soldOut;
  int _index = 0;
};

/// How many are left, red when there are none.
std::string LeftText(int32_t count);

}  // namespace kx
