#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Somebody's place in a list: medals for the first three, numbers for the others. The piece `Rank` has all of it.
///
///     row->Below<PanelPart_Rank>(true)->Show(bean.rank, bean.fluctuate);
class PanelPart_Rank : public Component {
  COMPONENT_CLASS(PanelPart_Rank);

 public:
  /// How a place has changed since the last time, as servers tell it. Any other value shows nothing.
  enum Change : int32_t { Fallen = -1, Same = 0, Risen = 1, New = 2, Unknown = 3 };

  /// The medal of one of the first three places; empty for all others.
  static std::string MedalOf(int rank);

  /// "7th", in the player's language.
  static std::string PlaceOf(int rank);

  /// Counted from 1; those below have no place yet.
  void Show(int rank, int32_t change = Unknown);
  /// A figure that earns no medals, in the same place.
  void ShowNumber(int number);

 private:
  Ref<SpriteWidget> _medal, _change;
  Ref<Label> _number;
};

}  // namespace kx
