#pragma once

#include "app/kx.hpp"

namespace kx {

/// The league's rules, read from the tables: what a cup counts, what each rank wins, and what opens the next cup.
class PanelTournamentRule : public Component {
  COMPONENT_CLASS(PanelTournamentRule);

 public:
  static constexpr int32_t GOLD = 1002, SILVER = 1001, COPPER = 100;  ///< the cups' battlefields

 private:
  void Start() override;
  void OnBtnClose();

  Ref<Object> _rankRow;
};

}  // namespace kx
