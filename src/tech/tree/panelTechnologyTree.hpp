#pragma once

#include <optional>

#include "protocol/lobby/common.hpp"
#include "tech/CardState.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// All technologies of the role at a glance: a column for each phase, and weapons of one type in the same rows.
class panelTechnologyTree : public Component {
  COMPONENT_CLASS(panelTechnologyTree);

 public:
  using LobbyRoleTechBean = lobby::protocol::common::LobbyRoleTechBean;

  /// Asks the lobby anew.
  void RefreshTree();
  /// Scrolls to a weapon's card and frames it.
  void MoveToAppointTech(int32_t weaponId);
  /// Shows the time that an unlock still takes, or, when it is done, has the player confirm it.
  void OnUnlockBegun(const LobbyRoleTechBean& be);
  /// Does nothing while such a window is open.
  void OpenDeblockingSucceed(const LobbyRoleTechBean& be);

 private:
  void Start() override;
  void Late() override;
  void LayOutNodes();
  void OnTree(const CardTree& tree);
  void SetCardContent(const Ref<Object>& cell, const std::optional<Card>& node) const;
  void Highlight(int32_t weaponId);
  void StorePosition() const;

  void OnCardClick(Ref<Object> obj);
  void OnClickPanel() { Highlight(0); }
  void OnClickUnlockingIcon() { MoveToAppointTech(_info.weaponId); }
  void OnHelp();
  void OnClose();

  Ref<PanelScrollView> _clipView;
  Ref<ScrollArea> _indexArea;
  Ref<Object> _indexObj, _deblockingTechObj;
  Ref<Label> _lbtechname, _lbtime;
  std::vector<std::optional<Card>> _nodes;  ///< row by row
  int _columns = 1;
  int32_t _highlighted = 0;
  LobbyRoleTechBean _info;  ///< what is being unlocked
  Ref<Component> _Obj;      ///< the window that confirms it
};

}  // namespace kx
