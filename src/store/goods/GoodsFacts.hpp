#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct Goods;
}

/// Tells what goods are and do; of components and officers' equipment, what they add. It is the piece `GoodsFacts`.
class GoodsFacts : public Component {
  COMPONENT_CLASS(GoodsFacts);

 public:
  struct Stat {
    std::string key;    ///< of its name
    std::string value;  ///< green where it helps, red where it harms

    bool operator==(const Stat&) const = default;
  };
  static std::vector<Stat> StatsOf(const path::Goods& goods);

  void Show(const path::Goods& goods);

 private:
  Ref<Label> _lbDescription, _lbCase, _lbInfo, _lbRankLv, _lbCondition;
  Ref<Object> _objEquCase, _equInfo, _stat;
};

}  // namespace kx
