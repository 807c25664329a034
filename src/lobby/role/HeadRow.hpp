#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Portraits side by side, of which the one in the middle is chosen. It stands on the piece `HeadRow`.
class HeadRow : public Component {
  COMPONENT_CLASS(HeadRow);

 public:
  struct Head {
    std::string id;      ///< of the role that bears it, and its picture in the hero icons
    int32_t points = 0;  ///< achievement points that unlock it
    bool isLocked = false;
  };

  Event<> onChange;  ///< another one is chosen

  void Show(std::vector<Head> heads, size_t chosen);
  const std::vector<Head>& Heads() const { return _heads; }
  /// From 0; none without any heads.
  std::optional<size_t> Chosen() const;

 private:
  void Frame() override;
  void OnHead(Ref<Object> head) { _center->CenterOn(head); }

  Ref<CenterOnChild> _center;
  Ref<Object> _iconItem;
  std::vector<Head> _heads;
  std::optional<size_t> _told;
};

}  // namespace kx
