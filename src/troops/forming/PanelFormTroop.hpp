#pragma once

#include "troops/PanelTroopMain.hpp"

namespace kx {

class CardStrip;

/// Forms a new troop. The weapons in stock lie in a row, and the one in the middle is chosen.
class PanelFormTroop : public PanelTroopMain {
  COMPONENT_CLASS(PanelFormTroop);

 public:
  void SetData(const BuildList& data) override;
  /// For guides: brings these weapons to the middle. Only the first call has an effect. False when the base is
  /// forming all of them.
  bool GuideResetView(int32_t goodsID);

 private:
  void InitView();
  void ShowNothing();
  void OnCardInMiddle(int index);
  void ShowLargest(int32_t weaponType);
  void OnItemClick(Ref<Object> card);
  void OnPrevious();
  void OnNext();

  /// The weapons that were last chosen, also in an earlier window.
  static inline auto& _preGoodID = PerWorld<int32_t>();

  Ref<CardStrip> _cards;
  Ref<Object> _content, _res, _tip, _queueTipsLabel, _previous, _next;
  Ref<Label> _lbLargest;  ///< tells how many a troop may count

  BuildList _list;  ///< only with the rows that have a card
  bool _isGuide = false;
};

}  // namespace kx
