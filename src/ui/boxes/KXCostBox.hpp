#pragma once

#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "ui/boxes/BoxWithButtons.hpp"

namespace kx {

namespace path {
struct BuildingCost;
}
namespace ls::protocol::login {
struct CityInfo;
}

/// The pressed button of a cost box: 0 or 1. The close button tells nothing.
using KXCostBoxDelegate = Callback<int /*btIndex*/>;

/// Shows what something costs before the player spends it. `UIManager::ShowCostBox` opens one.
class KXCostBox : public BoxWithButtons {
  COMPONENT_CLASS(KXCostBox);

 public:
  struct BuildingCostItem {
    static constexpr const char* SHORT = "[FF0000]";

    std::string _spriteName;
    std::string _costStr;  ///< behind `SHORT` when the player has too little
    std::string _name{};   ///< of the goods; none for time

    bool IsShort() const { return _costStr.starts_with(SHORT); }
  };

  void Init(KXCostBoxDelegate onClose, bool showClose, const std::vector<BuildingCostItem>& costItems,
            const std::string& title, const std::string& msg, const std::string& btName1, const std::string& btName2);

  /// What a level of a building costs, times `percent`, with the city's shortfalls in red.
  static std::vector<BuildingCostItem> GetCostListByCost(const path::BuildingCost& cost, float percent,
                                                         const ls::protocol::login::CityInfo* cityInfo = nullptr);

 private:
  void CloseDlgInner(int btIndex) override;

  Ref<Grid> _grid;
  Ref<Object> _protoCost;
  KXCostBoxDelegate _delegate;
};

}  // namespace kx
