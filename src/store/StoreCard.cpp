/*
 * Fills a card from a StoreOffer and runs the countdown on it. Show comes first, since it stops
 * the countdown and hides the time; ShowEnd or ShowTimeLeft may then bring the time back.
 */
#include "store/StoreCard.hpp"

#include "app/GameUtils.hpp"
#include "engine/ui/meaning.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

/// Writes a label, and shows it only with a text: by itself, or with what stands so many levels above it.
void WriteOrHide(const Ref<Label>& label, const std::string& text, int levels = 0) {
  // With `levels` 0 the label itself is switched; with 1 it is its parent, so that what surrounds
  // the text goes with it.
  label->SetText(text);
  (levels > 0 ? label->GetObject().Parent(levels) : Ref<Object>(&label->GetObject()))->SetActive(!text.empty());
}

}  // namespace

COMPONENT(StoreCard) {
  Bind<&Self::_name, &Self::_count, &Self::_mark, &Self::_diamonds, &Self::_bonus, &Self::_highlight, &Self::_note,
       &Self::_time, &Self::_price, &Self::_oldPrice, &Self::_picture, &Self::_icon, &Self::_frame, &Self::_fragment,
       &Self::_ribbon, &Self::_currency, &Self::_facts, &Self::_buy, &Self::_soldOut>(type);
}

void StoreCard::Show(int index, const StoreOffer& offer) {
  _index = index;
  StandFor(GetObject(), offer.name, offer.price);
  _name->SetText(offer.name);
  const bool isFramed = offer.quality > 0;
  // Quality 3 shows the icon within the sprite quality_3_s; quality 0 shows the plain picture
  // without a frame.
  GameUtils::SetActive(_frame, isFramed);
  GameUtils::SetActive(_picture, !isFramed);
  (isFramed ? _icon : _picture)->SetTexture(offer.picture);
  if (isFramed) _frame->SetSprite(Format("quality_{0}_s", offer.quality));
  _fragment->SetEnabled(offer.isFragment);
  _count->SetText(offer.count);

  WriteOrHide(_mark, offer.mark, 1);
  _ribbon->SetColor(offer.markColor);
  WriteOrHide(_diamonds, offer.diamonds, 1);
  WriteOrHide(_bonus, offer.bonus);
  WriteOrHide(_highlight, offer.highlight);
  WriteOrHide(_note, offer.note);
  // The joined text is empty only when all three are, so one of them is enough to show the block.
  // ShowTimeLine shows it as well, for a card whose only fact is the time.
  _facts->SetActive(!(offer.diamonds + offer.highlight + offer.note).empty());
  // A card can be filled again for another offer, and the countdown of the former one would go on
  // writing into the label.
  Countdown::Stop(_time);
  WriteOrHide(_time, "", 1);

  GameUtils::SetActive(_currency, !offer.currency.empty());
  _currency->SetSprite(offer.currency);
  _price->SetText(offer.price);
  WriteOrHide(_oldPrice, offer.oldPrice, 1);
  GameUtils::SetButtonState(_buy, offer.canBuy && !offer.isSoldOut);
  _soldOut->SetActive(offer.isSoldOut);
}

Ref<Object> StoreCard::ShowTimeLine() const {
  const Ref<Object> line = _time->GetObject().Parent();
  line->SetActive(true);
  _facts->SetActive(true);
  return line;
}

void StoreCard::ShowEnd(int64_t serverTime) {
  const Ref<Object> line = ShowTimeLine();
  // The time left comes in milliseconds and the text takes seconds: 90000 becomes 90. The line is
  // captured by value, as the end comes long after this method has returned.
  Countdown::Until(_time, serverTime, {this, [line] { line->SetActive(false); }},
                   [](int64_t left) { return UtilityTools::SetTimeText(left / 1000); });
}

void StoreCard::ShowTimeLeft(int64_t serverTime) {
  ShowTimeLine();
  Countdown::Until(_time, serverTime, {}, [](int64_t left) {
    // The red prefix appears once nothing is left, and as no end callback is given, the line stays
    // visible.
    return (left > 0 ? "" : "[ff0000]") + UtilityTools::TimeParseToHmOrMs(left / 1000);
  });
}

std::string LeftText(int32_t count) { return count > 0 ? std::to_string(count) : "[ff0000]0[-]"; }

}  // namespace kx
