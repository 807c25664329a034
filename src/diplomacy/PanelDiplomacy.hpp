#pragma once

#include <string>

#include "app/kx.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

/// Changes the relation to another commander, or with `gangDip` to his alliance. It has no template yet.
class PanelDiplomacy : public Component {
 public:
  void Init(const std::string& targetPlayerName, const std::string& /*targetGangName*/, int64_t targetGangId,
            bool gangDip, DiplomacyType curDt) {
    _targetPlayerName = targetPlayerName;
    _targetGangId = targetGangId;
    _gangDip = gangDip;
    _srcDip = curDt;
  }

 private:
  std::string _targetPlayerName;
  int64_t _targetGangId = 0;
  bool _gangDip = false;
  DiplomacyType _srcDip = DiplomacyType::Neutral;
};

}  // namespace kx
