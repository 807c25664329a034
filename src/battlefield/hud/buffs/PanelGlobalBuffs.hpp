#pragma once

#include <map>

#include "battlefield/hud/buffs/PanelGlobalBuffsItem.hpp"
#include "protocol/ls/buff.hpp"

namespace engine {
struct Gesture;
}

namespace kx {

/// The buffs that act on the player's role: his own first, then those of his alliance. A tap on one explains it.
class PanelGlobalBuffs : public Component {
  COMPONENT_CLASS(PanelGlobalBuffs);

 public:
  void HideInfo();
  /// Moves it into another container.
  void SetParentPanel(const Ref<Object>& go) { GetObject().SetParent(go, Placement::Reset); }

 private:
  using RoleBuffActive = ls::protocol::buff::RoleBuffActive;
  using RoleBuffList = ls::protocol::buff::RoleBuffList;

  void Start() override;
  void OnRoleBuffList(const RoleBuffList::Data& list);
  void OnRoleBuffActive(const RoleBuffActive::Data& news);
  void OnSimpleTap(const Gesture&) { HideInfo(); }
  void ShowBuff(const PNBuff& buff);
  void BuffOver(PanelGlobalBuffsItem& item);
  void ShowInfo(PanelGlobalBuffsItem& item);
  void EnableBtn(bool isEnable);

  Ref<Grid> _normalGrid;
  Ref<Object> _protoItem;
  Ref<Object> _btn;  ///< one that needs a buff to be of use, if the template has it
  Ref<Object> _spInfo;
  Ref<Label> _lbInfoTitle, _lbInfoContent;

  std::map<int32_t, Ref<PanelGlobalBuffsItem>> _buffMap;  ///< by the row of the table
  Ref<PanelGlobalBuffsItem> _currBuff;                    ///< the one that is explained
};

}  // namespace kx
