/*
 * Splits a run of items into pages and lets a `PanelScrollView` treat each page as one entry,
 * while a `UIPageView` on the same object does the turning. `Init` stores the counts and handler,
 * sizes the pages, fills the list and then sets the page; `FillPage` later turns a page's number
 * into item indices.
 */
#include "ui/lists/UIPageScroll.hpp"

#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(UIPageScroll) {}

void UIPageScroll::Init(const Ref<Object>& page, const Ref<Object>& item, int dataCount, int itemCountPerPage,
                        FillDataHandler OnFillData, int defaultPageIndex) {
  const auto list = ScrollView();
  if (page) _page = page;
  if (!_page) _page = list->GetGrid()->GetObject().Child(0);
  if (item) _item = item;
  if (!_item) _item = _page->Child(0);
  if (OnFillData) _OnFillData = std::move(OnFillData);
  _dataCount = std::max(0, dataCount);
  // At least 1, as the page count is divided by it.
  _itemCount = std::max(1, itemCountPerPage);

  PageView()->FitPages();
  // Rounded up: 14 items at 6 a page make 3 pages.
  const int pageCount = (_dataCount + _itemCount - 1) / _itemCount;
  list->Init(
      _page, pageCount, [this](Ref<Object> one, int index) { FillPage(one, index); }, false);
  // A default page of 0 doesn't scroll to the first page: the current one stays.
  PageView()->Init(pageCount, defaultPageIndex);
}

void UIPageScroll::FillPage(const Ref<Object>& page, int pageIndex) const {
  // The last page may be shorter: page 2 of 14 items at 6 each starts at 12 and holds 2.
  const int first = pageIndex * _itemCount, count = std::min(_itemCount, _dataCount - first);
  UtilityTools::CreateListViewItem(page, _item, count);
  for (int i = 0; i < count && _OnFillData; ++i) _OnFillData(page->Child(static_cast<size_t>(i)), first + i);
}

}  // namespace kx
