#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// One of the two sides in the race for victory, as the progress strip shows it.
class ProgressSide : public Component {
  COMPONENT_CLASS(ProgressSide);

 public:
  struct Standing {
    std::string name;
    int64_t camp = 0;
    std::string badge;  ///< of an alliance
    int32_t rank = 0;
    int32_t winPoint = 0;
  };

  void Show(const Standing& side, int32_t needWinPoint, bool isMainUI);
  Ref<Slider> Bar() const { return _pgb; }

 private:
  Ref<Slider> _pgb;
  Ref<Label> _lbl_name, _lbl_progress, _lbl_top, _lbl_rank;
  Ref<SpriteWidget> _spr_camp, _spr_rank;
};

}  // namespace kx
