#pragma once

#include "battlefield/logs/LogLayout.hpp"
#include "engine/ui.hpp"

namespace kx {

/// One entry of a battle's or an alliance's journal in full: texts, goods, tables and lists, as its layout has them.
///
///     PanelLogDetail::Open()->UpdateLogDeitail(log);
class PanelLogDetail : public Component {
  COMPONENT_CLASS(PanelLogDetail);

 public:
  static Ref<PanelLogDetail> Open();

  /// A `Log` or a `LobbyLog`.
  template <class Entry>
  void UpdateLogDeitail(const Entry& log) {
    Show(LogLayout::Of(log));
  }
  void Show(const std::optional<LogLayout>& layout);

 private:
  Ref<Object> AddView(const Ref<Object>& sample, const std::string& title) const;
  void AddLine(const Ref<Object>& view, const std::vector<std::string>& cells, const char* skin,
               const char* style) const;
  void UpdateView(const LogLayout::EventView& event) const;
  void UpdateView(const LogLayout::RewardView& reward) const;
  void UpdateView(const LogLayout::TableView& table) const;
  void UpdateView(const LogLayout::MapView& map) const;
  void OnCloseDetailClick();

  Ref<Label> _title;
  Ref<Object> _views, _none;
  Ref<Object> _eventView, _rewardView, _tableView, _line, _cell;  ///< samples
};

}  // namespace kx
