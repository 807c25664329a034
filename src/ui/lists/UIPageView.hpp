#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Turns whole pages, which lie side by side in a scroll area: by a swipe or a long enough drag, by the wheel, and by
/// the buttons of its indicator, which shows a dot for each page or, of many, the numbers. See the piece `Pages`.
class UIPageView : public Component, public TouchListener {
  COMPONENT_CLASS(UIPageView);

 public:
  Event<int> OnPageIndexChange;  ///< brings the new page, before it comes into view

  /// The page that is seen stays, if there is still such a one. `startPageIndex` opens another one.
  void Init(int pageCount, int startPageIndex);
  /// `scroll` makes it glide there.
  void ScrollToPage(int pageIndex, bool scroll);
  void ScrollToPreviousPage() { ScrollToPage(_curPageIndex - 1, true); }
  void ScrollToNextPage() { ScrollToPage(_curPageIndex + 1, true); }
  /// To the first page at once. `OnPageIndexChange` isn't told.
  void ResetPage();
  int CurPageIndex() const { return _curPageIndex; }

  Ref<ScrollArea> DragPanel() const { return GetObject().Below<ScrollArea>(true); }
  float PageWidth() const;

  void OnScroll(float notches) override { ScrollToPage(_curPageIndex + (notches < 0 ? 1 : -1), true); }
  bool TakesScrolls() const override { return IsEnabled() && _pageCount > 1; }

 protected:
  void Wake() override;
  /// Makes the pages as large as the view.
  void FitPages();
  /// How long a drag has to be to turn the page.
  virtual float LeastDrag() const { return PageWidth() / 2 * _scrollFactor; }

  float _threshold = 10;  ///< units in a thirtieth of a second that make a swipe
  int _mostDots = 9;      ///< of more pages, the numbers are shown
  bool _hasArrows = true;
  const char* _numbers = "{0}/{1}";

 private:
  friend class UIPageScroll;

  void OnPressUp();
  void ScrollToCurPage(bool scroll);
  void SetIndicatorVisible();

  float _springStrength = 8;
  float _scrollFactor = 0.4f;  ///< of half a page
  int _pageCount = 0;
  int _curPageIndex = 0;
  Ref<Object> _indicator, _btn_previousPage, _btn_nextPage, _trans_grid;
  Ref<Label> _lbl_indicator;
};

}  // namespace kx
