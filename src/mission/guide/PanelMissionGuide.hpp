#pragma once

#include <memory>

#include "app/kx.hpp"

namespace kx {

namespace client::protocol {
struct CityAttr;
}

/// Leads the player by the hand through one task of a battle. So far it shows no steps.
class PanelMissionGuide : public Component {
  COMPONENT_CLASS(PanelMissionGuide);

 public:
  /// Makes one; the caller starts one of its guides at once.
  static Ref<PanelMissionGuide> Open();

  /// A row of "tguide_config".
  void Init(int32_t /*id*/) {}
  void ShowBuildTroopGuide() {}
  void ShowTroopPolicyGuide() {}
  void ShowProtectCityGuide(std::shared_ptr<client::protocol::CityAttr> city) { _city = std::move(city); }

 private:
  std::shared_ptr<client::protocol::CityAttr> _city;
};

}  // namespace kx
