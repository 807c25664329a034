/*
 * Builds pages either as copies of one template, filled through a `PanelScrollView` on the same
 * object, or from pages that already exist. Each way first fits the pages, then lays them out, and
 * ends in `Show`, which goes back to the first page and reports it.
 */
#include "ui/lists/PanelPageView.hpp"

#include <limits>

namespace kx {

COMPONENT(PanelPageView) {
  type.Extends<UIPageView>();
  BindOptional<&Self::_pageTemplate>(type);
}

PanelPageView::PanelPageView() {
  _threshold = std::numeric_limits<float>::infinity();  // only the length of a drag counts
  _mostDots = 10;
  _numbers = "{0} / {1}";
}

void PanelPageView::Init(int totalPageCount, FillDataHandler onFillupPage) {
  FitPages();
  const int count = std::max(1, totalPageCount);
  // The count is at least 1 here, so with no pages at all the handler can still be asked for page
  // 0.
  GetObject().GetOrAdd<PanelScrollView>()->Init(&_pageTemplate->GetObject(), count, std::move(onFillupPage), true);
  Show(count);
}

void PanelPageView::InitItemsCount(int totalItemCount, FillDataHandler onFillItemData) {
  const int capacity = std::max(1, MaxItemsInEveryPage());
  // Rounded up: 13 items with 6 places a page make (13 + 5) / 6 = 3 pages.
  Init((totalItemCount + capacity - 1) / capacity,
       [totalItemCount, capacity, fill = std::move(onFillItemData)](Ref<Object> page, int index) {
         // The last page takes what is left: page 2 starts at 12 and gets 1 item. Without any
         // items, page 0 gets a count of 0 and hides all its places.
         page->Get<PanelPage>()->SetData(index * capacity, std::min(totalItemCount - index * capacity, capacity), fill);
       });
}

void PanelPageView::Init(const std::vector<Ref<Object>>& pages) {
  FitPages();
  DragPanel()->GetObject().Below<Grid>(true)->Reposition();
  Show(static_cast<int>(pages.size()));
}

void PanelPageView::Show(int totalPageCount) {
  _totalPageCount = std::max(1, totalPageCount);
  ResetPage();
  UIPageView::Init(_totalPageCount, 0);
  OnPageIndexChange(0);
}

void PanelPageView::ShowPage(int pageIndex) {
  if (pageIndex >= 0 && pageIndex < _totalPageCount) ScrollToPage(pageIndex, true);
}

}  // namespace kx
