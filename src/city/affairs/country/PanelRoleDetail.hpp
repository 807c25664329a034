#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/affairs/PanelRoleDetailItem.hpp"

namespace kx {

/// Where the player's income comes from: the country's money on one tab, the resources of each city on the others.
class PanelRoleDetail : public Component {
  COMPONENT_CLASS(PanelRoleDetail);

 public:
  /// Turns to the city of this name as soon as the server has answered.
  void ShowCityDetail(std::string cityName) { Run(Show(std::move(cityName))); }

 private:
  using RoleDetailInfoRes = ls::protocol::login::RoleDetailInfoRes;

  void Start() override;
  void OnRoleDetailInfoRes(const RoleDetailInfoRes::Data& reply);
  Task Show(std::string cityName);
  void OnCountryClick();
  void OnCityClick(Ref<Object> tab);
  void ShowCity(size_t index);
  /// None for the country's.
  void MarkTab(std::optional<size_t> city);
  void OnClose();

  Ref<Button> _btnCountry;
  Ref<Object> _protoTitle, _outputObj;
  Ref<PanelRoleDetailItem> _itemPeoMoney, _itemSteel, _itemOil, _itemRubber;
  std::optional<RoleDetailInfoRes::Data> _data;
  std::vector<int32_t> _cityIds;  ///< instances, in the order of the tabs
};

}  // namespace kx
