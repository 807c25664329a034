#pragma once

#include "app/kx.hpp"
#include "battlefield/targets/SituationInfoType.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Explains the rules of a kind of battle, of its vote, its rewards or a new start, in up to five sections.
class panelSituation_info : public Component {
  COMPONENT_CLASS(panelSituation_info);

 public:
  /// A topic that it doesn't know leaves it as it is.
  void Init(SituationInfoType type);

 private:
  void OnClose();

  Ref<Label> _title;
  Ref<Object> _table, _section;
};

}  // namespace kx
