#pragma once

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets developers choose the lobby's server where no gateway tells it.
class PanelServer : public Component {
  COMPONENT_CLASS(PanelServer);

 private:
  void Wake() override;
  void Start() override;

  /// A server of the list: "name@host:port".
  void OnClick(Ref<Object> sender);
  void OnManualIP();
  void OnClearCache();
  void OnResetAssets();

  /// To "host:port". Any other text is told to be wrong.
  void Connect(const std::string& address);
  void serverConnect(const std::string& ip, int32_t port);
  void OnShrunk();

  Ref<TextInput> _ipString, _ipAssets;
  Ref<Label> _lbVersion, _lbDeviceID, _lbBundleID;
  Ref<TweenScale> _tween;

  std::string _ip;
  int32_t _port = 0;
  static inline auto& _isShowed = PerWorld<bool>();  ///< before in this run; from then on the choice stands
};

}  // namespace kx
