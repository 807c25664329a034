#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Shows one text. `UIManager::ShowInfo` opens it.
class PanelInfo : public Component {
  COMPONENT_CLASS(PanelInfo);

 public:
  /// The key of a text, or the text itself.
  void SetInfo(const std::string& info);
  void OnBtnBack();

 private:
  Ref<Label> lbl_info;
};

/// A button beside a label that explains it.
class PanelShowInfo : public Component {
  COMPONENT_CLASS(PanelShowInfo);

 public:
  void ShowInfo();

 private:
  void Start() override;

  std::string _info;  ///< the key of a text
  Ref<Label> _lb;     ///< it stands left of this one
  Vec3 _fixPos{-3, 0, 0};
};

}  // namespace kx
