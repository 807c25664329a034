/*
 * Keeps the number of the current page and moves the scroll area so that this page lies in the
 * middle of the view. Releases, the wheel and the arrow buttons all end in `ScrollToPage`, which
 * limits the number, tells listeners and scrolls; each scroll also brings the indicator up to
 * date. The width of a grid cell is the unit for every distance, so `FitPages` has to come before
 * scrolling when the view has another size.
 */
#include "ui/lists/UIPageView.hpp"

#include "base/format.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(UIPageView) {
  type.Field("springStrength", &Self::_springStrength);
  type.Field("threshold", &Self::_threshold);
  type.Field("scrollFactor", &Self::_scrollFactor);
  type.Field("mostDots", &Self::_mostDots);
  type.Field("hasArrows", &Self::_hasArrows);
  type.Optional("indicator", &Self::_indicator);
}

void UIPageView::Wake() {
  DragPanel()->onDragFinished.Add(this, &UIPageView::OnPressUp);
  // The area mustn't scroll by the wheel itself, because `OnScroll` turns whole pages with it.
  DragPanel()->isWheeled = false;
  if (!_indicator) _indicator = GetObject().FindDeep("indicator");
  // Without an indicator the buttons, label and dots stay null, and `SetIndicatorVisible` leaves
  // them alone.
  if (!_indicator) return;
  _btn_previousPage = _indicator->FindDeep("btn_previousPage");
  _btn_nextPage = _indicator->FindDeep("btn_nextPage");
  _btn_previousPage->Get<Button>()->onClick.Set(this, &UIPageView::ScrollToPreviousPage);
  _btn_nextPage->Get<Button>()->onClick.Set(this, &UIPageView::ScrollToNextPage);
  _lbl_indicator = _indicator->FindDeep("lbl_indicator")->Get<Label>();
  _trans_grid = _indicator->FindDeep("grid");
  SetIndicatorVisible();
}

float UIPageView::PageWidth() const { return DragPanel()->GetObject().Below<Grid>(true)->cellWidth; }

void UIPageView::FitPages() {
  const auto area = DragPanel();
  const Vec2 view = area->GetObject().Get<Panel>()->clipSize;
  Grid& pages = *area->GetObject().Below<Grid>(true);
  if (Vec2{pages.cellWidth, pages.cellHeight} == view) return;
  pages.cellWidth = view.x;
  pages.cellHeight = view.y;
  area->GetObject().Get<Widget>()->Arrange();
}

void UIPageView::Init(int pageCount, int startPageIndex) {
  _pageCount = std::max(0, pageCount);
  // If the list gets shorter, the last page left becomes the current one: index 4 with 3 pages
  // becomes 2. `OnPageIndexChange` isn't told.
  _curPageIndex = std::clamp(_curPageIndex, 0, std::max(0, _pageCount - 1));
  SetIndicatorVisible();
  if (startPageIndex != 0) ScrollToPage(startPageIndex, false);
}

void UIPageView::SetIndicatorVisible() {
  if (!_indicator) return;  // also before it wakes, when it is filled while it is hidden
  // The first dot is the template for the others, so the grid needs one from the start.
  UtilityTools::CreateListViewItem(_trans_grid, _trans_grid->Child(0), _pageCount <= _mostDots ? _pageCount : 0);
  // Moved away, so that the dots between them stay where they are.
  UtilityTools::SetUIWidgetVisible(_btn_previousPage, _hasArrows && _curPageIndex > 0);
  UtilityTools::SetUIWidgetVisible(_btn_nextPage, _hasArrows && _curPageIndex < _pageCount - 1);
  // A single page shows neither dots nor numbers.
  _trans_grid->SetActive(_pageCount > 1 && _pageCount <= _mostDots);
  _lbl_indicator->GetObject().SetActive(_pageCount > _mostDots);
  _lbl_indicator->SetText(Format(_numbers, _curPageIndex + 1, _pageCount));
  for (size_t i = 0; i < _trans_grid->ChildCount(); ++i) {
    _trans_grid->Child(i)->Get<SpriteWidget>()->SetSprite(static_cast<int>(i) == _curPageIndex ? "page_cur"
                                                                                               : "page_empty");
  }
}

void UIPageView::ScrollToPage(int pageIndex, bool scroll) {
  const int page = std::clamp(pageIndex, 0, std::max(0, _pageCount - 1));
  // Told before `_curPageIndex` changes: a handler that asks `CurPageIndex` still gets the old
  // page and must use the argument.
  if (page != _curPageIndex) OnPageIndexChange(page);
  _curPageIndex = page;
  // Also for the same page, which brings it back to the middle after a drag that was too short.
  ScrollToCurPage(scroll);
}

void UIPageView::ScrollToCurPage(bool scroll) {
  const auto area = DragPanel();
  const float seen = area->GetObject().Get<Panel>()->clipCenter.x;
  // Page n has its middle at n times the width. With the view at 600 and pages 600 wide, page 2
  // gives 600 - 1200, so the area moves 600 to the left.
  const Vec2 way = {seen - static_cast<float>(_curPageIndex) * PageWidth(), 0};
  if (scroll) {
    area->SpringTo(area->GetObject().Position() + Vec3{way.x, 0, 0}, _springStrength);
  } else {
    area->Stop();
    area->Move(way);
  }
  SetIndicatorVisible();
}

void UIPageView::ResetPage() {
  _curPageIndex = 0;
  ScrollToCurPage(false);
}

void UIPageView::OnPressUp() {
  // Brought to a thirtieth of a second, the unit of `_threshold`: with 10, a momentum of 300 makes
  // a swipe.
  const float swipe = DragPanel()->momentum.x / 30;
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  const bool isSideways = !touch || std::abs(touch->total.x) >= std::abs(touch->total.y);
  const bool isSwipe = isSideways && std::abs(swipe) >= _threshold;
  // A swipe outweighs the drag before it: pulled 200 to the left and then flicked to the right, it
  // goes to the previous page.
  const float way = isSwipe ? swipe : touch ? touch->total.x : 0;
  // With pages 600 wide and a factor of 0.4, a slow drag needs 120 units. Anything less keeps the
  // page number, and the page springs back.
  const bool isFar = isSwipe || std::abs(way) >= LeastDrag();
  ScrollToPage(_curPageIndex + (!isFar ? 0 : way > 0 ? -1 : 1), true);
}

}  // namespace kx
