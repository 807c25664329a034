#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace ls::protocol::login {
struct CityInfo;
}

/// The stocks of the city to which the selected building belongs, the player's or one that his alliance shares.
class PanelCityMenu : public Component {
  COMPONENT_CLASS(PanelCityMenu);

 public:
  /// Null unless a building of such a city is selected.
  static const ls::protocol::login::CityInfo* GetCurrCityInfo();

 private:
  void Start() override;
  void Refresh();
  void OnRoleDetail();

  Ref<Object> _stocks;                  ///< shown while there is a city
  std::vector<Ref<Object>> _ofOwnCity;  ///< what isn't shown for the alliance's
  Ref<Label> _lbPeopleStock, _lbSteelStock, _lbOilStock, _lbRubberStock;
  Ref<Label> _lbPeopleRate, _lbSteelRate, _lbOilRate, _lbRubberRate;
  Ref<Slider> _pgb_peopleStock, _pgb_steelStock, _pgb_oilStock, _pgb_rubberStock;
};

}  // namespace kx
