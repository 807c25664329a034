#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "mission/guide/LobbyGuideManager.hpp"

namespace kx {

/// One thing that a guide shows.
struct UIGuideData {
  std::string description;  ///< the key of its tip
};

/// A guide on the object that it explains. So far it only keeps what it is to show.
class UIGuide : public Component {
  COMPONENT_CLASS(UIGuide);

 public:
  GuideStepEnum step{};
  int32_t guideId = 0;
  std::vector<UIGuideData> _data;
};

}  // namespace kx
