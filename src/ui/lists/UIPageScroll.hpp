#pragma once

#include "ui/lists/PanelScrollView.hpp"
#include "ui/lists/UIPageView.hpp"

namespace kx {

/// Shows any number of things on pages of as many as fit. It stands on the piece `Pages`, whose child is a page with
/// one of the things:
///
///     <Pages class="UIPageScroll" field="_goods"><Grid perLine="3"><Card>…</Card></Grid></Pages>
///
///     _goods->Init({}, {}, _shop.size(), 6, [this](Ref<Object> card, int index) { Fill(card, _shop[index]); }, 0);
class UIPageScroll : public Component {
  COMPONENT_CLASS(UIPageScroll);

 public:
  /// Without a page or an item, those before are used; at first, those of the template.
  void Init(const Ref<Object>& page, const Ref<Object>& item, int dataCount, int itemCountPerPage,
            FillDataHandler OnFillData, int defaultPageIndex);
  void ScrollToPage(int pageIndex) { PageView()->ScrollToPage(pageIndex, true); }
  /// To the first page at once.
  void ResetPage() { PageView()->ResetPage(); }
  int CurPageIndex() const { return PageView()->CurPageIndex(); }
  Event<int>& OnPageIndexChange() { return PageView()->OnPageIndexChange; }
  /// Fills again what is there, with the data as they are now.
  void Refresh() const { ScrollView()->Refresh(); }

 private:
  Ref<UIPageView> PageView() const { return GetObject().GetOrAdd<UIPageView>(); }
  Ref<PanelScrollView> ScrollView() const { return GetObject().GetOrAdd<PanelScrollView>(); }
  void FillPage(const Ref<Object>& page, int pageIndex) const;

  Ref<Object> _page, _item;
  int _dataCount = 1, _itemCount = 1;
  FillDataHandler _OnFillData;
};

}  // namespace kx
