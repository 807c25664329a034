#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/officer.hpp"

namespace kx {

class UIPageScroll;

/// What the role owns in the lobby: a window by itself, and a page of the store.
class PanelBaggage : public Component {
  COMPONENT_CLASS(PanelBaggage);

 public:
  using Item = lobby::protocol::officer::OfficerBagBean;
  using Contents = lobby::protocol::officer::LobbyBagListRep::Data;

  /// The labels that have a tab, in order; 0 is that of all goods.
  static std::vector<int32_t> TabsOf(const Contents& bag);
  /// What a tab shows, in order.
  static std::vector<Item> ItemsOf(const Contents& bag, int32_t label);

  void RefreshPanel();

  void OnLabelClick(Ref<Object> tab);
  void OnClick(Ref<Object> cell);

 private:
  void Shown() override { RefreshPanel(); }
  void OnLobbyBagListRep(const Contents& bag);
  void LoadData(int32_t label);

  Ref<UIPageScroll> _pages;
  Ref<Object> _gridLabel, _protoLabel, _nothing;
  Contents _bag;
  std::vector<Item> _listBagBeansThis;
};

}  // namespace kx
