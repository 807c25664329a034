#pragma once

#include "account/AccountChannels.hpp"
#include "account/store/QvSDKListener.hpp"

namespace kx {

/// The bridge between the game and the store's own program. It stands beside the account manager.
class ChannelSDK : public qvsdk::QvSDKListener {
  COMPONENT_CLASS(ChannelSDK);

 public:
  /// None in builds that no store signs in for.
  static Ref<ChannelSDK> Instance() { return World::Current().First<ChannelSDK>(); }

  /// Succeeds at once. Should the store fail later, `callback` hears that, too.
  void Init(const DoneCallback& callback);
  void Login(const SignInCallback& callback);
  void Logout();
  /// For the item that the pay manager is buying.
  void Pay(const std::string& orderId);
  void Exit();

  // Analytics sends these by name.
  void onCreatRole() { UpdateData("onCreatRole"); }
  void onEnterGame() { UpdateData("onEnterGame"); }
  void onUpdateRoleInfo() { UpdateData("onUpdateRoleInfo"); }
  void WaitforSecondPayFailedResult(std::string seconds);

 private:
  void OnInitSuccess() override;
  void OnInitFailed(const qvsdk::ErrorMsg& err) override;
  void OnLoginSuccess(const qvsdk::UserInfo& user) override;
  void OnSwitchAccountSuccess(const qvsdk::UserInfo& user) override;
  void OnLoginFailed(const qvsdk::ErrorMsg& err) override;
  void OnLogoutSuccess() override;
  void OnPaySuccess(const qvsdk::PayResult&) override;
  void OnPayFailed(const qvsdk::PayResult&) override { PayFailedResult(); }
  void OnPayCancel(const qvsdk::PayResult& result) override;
  void OnExitSuccess() override;

  void UpdateData(std::string_view occasion);
  void PayFailedResult();
  void SynPlayerGem();

  DoneCallback _initCallback;
  SignInCallback _loginCallback;
  double _reqTime = 0;  ///< game time of the last poll of its own
};

}  // namespace kx
