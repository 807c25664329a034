#pragma once

#include "troops/PanelTroopMain.hpp"

namespace kx {

class SpecialDragContainer;

/// Forms a new troop. The weapons in stock turn on a carousel, and the one in front is chosen.
class PanelFormTroop : public PanelTroopMain {
  COMPONENT_CLASS(PanelFormTroop);

 public:
  void SetData(const BuildList& data) override;
  /// For guides: turns these weapons to the front. Only the first call has an effect. False when the base is
  /// forming all of them.
  bool GuideResetView(int32_t goodsID);

 private:
  void InitView();
  void ShowNothing();
  void OnCardInFront(int index);
  void ShowLargest(int32_t weaponType);
  void OnItemClick(Ref<Object> card);
  void OnPrevious();
  void OnNext();

  /// The weapons that were last in front, also in an earlier window.
  static inline auto& _preGoodID = PerWorld<int32_t>();

  Ref<SpecialDragContainer> _cards;
  Ref<Object> _content, _res, _tip, _queueTipsLabel, _previous, _next;
  Ref<Label> _lbLargest;  ///< tells how many a troop may count

  BuildList _list;  ///< only with the rows that have a card
  bool _isGuide = false;
};

}  // namespace kx
