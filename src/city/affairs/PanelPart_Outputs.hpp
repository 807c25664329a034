#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "base/text.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The buildings that bring something, each with its rate. A tap on one leads to it on the map. It is the piece
/// `Outputs`.
class PanelPart_Outputs : public Component {
  COMPONENT_CLASS(PanelPart_Outputs);

 public:
  struct Source {
    std::string name;  ///< ready for a label
    int32_t value = 0;
    Vector2D pos;
    std::optional<PickInfo> pick;  ///< what a jump selects
  };
  using Sources = std::vector<Source>;

  /// Out of the records of any message that lists them.
  template <class Outputs>
  static Sources SourcesOf(const Outputs& outputs) {
    Sources sources;
    for (const auto& output : outputs) {
      Source& source = sources.emplace_back(Source{Verbatim(output.key.Get()), output.value, output.pos});
      if constexpr (requires { output.buildingId; }) {
        source.pick = listed::OwnPick(output.buildingId, output.key, output.weapType, output.pos, output.state);
      }
    }
    return sources;
  }
  /// "120/h", and "--" for nothing.
  static std::string RateText(int64_t rate);
  /// What they bring together, leaving out those that only cost.
  static int64_t IncomeOf(const Sources& sources);

  /// Those that bring nothing get no line. `onCloseAction` closes the window that covers the map.
  void Show(Sources sources, Callback<> onCloseAction);

 private:
  void OnJumpToTargetPos(Ref<Object> line);

  Ref<Object> _protoItem, _nothing;
  Sources _oinfoList;
  Callback<> _onCloseAction;
};

/// Closes a window and turns the camera to a place, where it selects `pick`.
void JumpToMap(const Vector2D& pos, const std::optional<PickInfo>& pick, Callback<> closeWindow);

}  // namespace kx
