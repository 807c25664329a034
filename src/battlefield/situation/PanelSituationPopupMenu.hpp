#pragma once

#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The lines that tell of a tapped territory: who holds it, where it lies, and how its holder has voted.
class PanelSituationPopupMenu : public Component {
  COMPONENT_CLASS(PanelSituationPopupMenu);

 public:
  using Items = std::vector<std::pair<std::string, std::string>>;  ///< the key of a text, and what stands beside it
  enum Vote : int32_t { NotCast, Approve, Oppose };

  /// With `bxianshi` a line before the last tells the vote `bAgree`, which weighs `votenum` voices or `votel` percent.
  /// `onSelCallback` gets the number of a tapped line.
  void InitData(const Items& items, int32_t votenum, float votel, int32_t bAgree, bool bxianshi,
                Callback<int32_t> onSelCallback);

 private:
  Ref<Object> AddLine(const Ref<Object>& proto, const std::string& caption);
  void AddVoteLine(const std::string& weight, int32_t bAgree);
  void OnButtonClick(Ref<Object> line);

  Ref<Widget> _grid;
  Ref<Object> _protoItem, _protoItem_1;
  Callback<int32_t> _onSelCallback;
};

}  // namespace kx
