/*
 * Declares a window that asks for the alliance's effects on start and lets the player put together
 * a set of them. Clicks in the list of effects and in the list of chosen ones both end in Toggle,
 * which gets a technology rather than a row, so one method can serve both lists.
 */
#pragma once

#include <vector>

#include "alliance/tech/GangTechFacts.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// Chooses which of the effects that the alliance has studied are in force.
class PanelGangTechStore : public Component {
  COMPONENT_CLASS(PanelGangTechStore);

 private:
  using Effects = lobby::protocol::gang::LobbyGangTechInfoEffectRep::Data;
  static constexpr size_t MOST_CHOSEN = 5;

  void Wake() override;
  void Start() override { RequestEffects(); }
  void RequestEffects();
  void TakeEffects(const Effects& reply);
  void UpdatePanel();
  bool CanCommit() const;
  bool IsChosen(const GangTech& tech) const;
  void OnFillData_tech(const Ref<Object>& row, const GangTech& tech) const;
  void OnChoose(Ref<Object> row) { Toggle(_effects.Of(row)); }
  // The row number is used as an index into _setChoose, so the rows must stand in that vector's
  // order.
  void OnUnchoose(Ref<Object> row) { Toggle(_setChoose.at(RowOf(row).value())); }
  // Taken by value, because OnUnchoose passes an element of _setChoose, and a reference to it
  // would dangle once that element is erased.
  void Toggle(GangTech tech);
  void OnInfo(Ref<Object> button);
  void OnCommitChoose();
  void Commit();
  void OnClose();

  Ref<PanelScrollView> _scrollView_tech;
  Ref<Object> _chosenRows, _listItem_choose, _noneChosen;
  Ref<Label> _maintenance, _gold, _count, _use, _tip;
  Ref<Button> _commit;

  Effects _data;
  ShownList<GangTech> _effects;
  std::vector<GangTech> _setChoose;  ///< in the order of choosing
};

}  // namespace kx
