#pragma once

#include <cmath>

#include "ui/lists/PanelPage.hpp"
#include "ui/lists/UIPageView.hpp"

namespace kx {

/// Shows pages that are made for it: a PanelPage with a fixed number of places, or pages that are all different. It
/// stands on the piece `Pages` and there is always at least one page.
///
///     <Pages class="PanelPageView" field="_pages"><Row class="PanelPage" field="_pageTemplate">…</Row></Pages>
class PanelPageView : public UIPageView {
  COMPONENT_CLASS(PanelPageView);

 public:
  PanelPageView();

  /// Copies of the page, each filled by `onFillupPage`.
  void Init(int totalPageCount, FillDataHandler onFillupPage);
  /// As many copies as that takes; `onFillItemData` fills their places.
  void InitItemsCount(int totalItemCount, FillDataHandler onFillItemData);
  /// The pages that the template has.
  void Init(const std::vector<Ref<Object>>& pages);

  /// Nothing happens where there is no such page.
  void ShowPage(int pageIndex);
  void ResetPosition() { ResetPage(); }
  int PageIndex() const { return CurPageIndex(); }
  int TotalPageCount() const { return _totalPageCount; }
  int MaxItemsInEveryPage() const { return _pageTemplate->Capacity(); }

 private:
  float LeastDrag() const override { return std::nextafter(100.0f, 101.0f); }  // more than 100
  void Show(int totalPageCount);

  Ref<PanelPage> _pageTemplate;
  int _totalPageCount = 0;
};

}  // namespace kx
