#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/common.hpp"

namespace kx {

class PanelActorDetail_Tooltips;
namespace path {
struct Buff;
}

/// An effect on a unit, with its row of the table.
struct BuffInfo {
  PNBuff _pnBuff;
  const path::Buff* _protoBuff = nullptr;

  /// Those that get an icon: all that the table knows, but for a city's protection.
  static std::vector<BuffInfo> Listed(const List<PNBuff>& buffs);
};

/// The icon of an effect, which explains it while it is pressed. The template is the piece `BuffIcon`.
class PanelActorDetailBuff : public Component, public TouchListener {
  COMPONENT_CLASS(PanelActorDetailBuff);

 public:
  void SetBuff(const BuffInfo& buffInfo, bool needShowTime);
  void OnPress(bool isDown) override;

  Ref<PanelActorDetail_Tooltips> _tip;

 private:
  Ref<TextureWidget> _tex;
  Ref<Label> _leftTimeLabel;
  BuffInfo _buffInfo;
};

}  // namespace kx
