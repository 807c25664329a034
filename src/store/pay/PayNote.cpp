#include "app/kx.hpp"
#include "store/pay/PayManager.hpp"

namespace kx {

/// Says that no money moves, where that is so.
class PayNote : public Component {
  COMPONENT_CLASS(PayNote);

  void Wake() override {
    if (!PayManager::IsForFree()) GetObject().SetActive(false);
  }
};

COMPONENT(PayNote) {}

}  // namespace kx
