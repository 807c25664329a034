#include "account/store/ChannelSDK.hpp"

namespace kx {

/// Players sign in with the program of the store that the build comes from.
class ChannelSDKAccountChannel : public IAccountChannel {
  COMPONENT_CLASS(ChannelSDKAccountChannel);

 public:
  void Init(const DoneCallback& callback) override { Bridge()->Init(callback); }
  void Login(const SignInCallback& callback) override { Bridge()->Login(callback); }
  void LoginOut(const DoneCallback&) override { Bridge()->Logout(); }
  void ExitGame(const DoneCallback&) override { Bridge()->Exit(); }

 private:
  Ref<ChannelSDK> Bridge() { return GetObject().GetOrAdd<ChannelSDK>(); }
};

COMPONENT(ChannelSDKAccountChannel) {}

}  // namespace kx
