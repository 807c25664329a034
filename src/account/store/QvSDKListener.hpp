#pragma once

#include "account/store/QvSdk.hpp"

namespace kx::qvsdk {

/// Hears a store's own program, which calls these entry points by name, each with a JSON object as text.
class QvSDKListener : public Component {
 public:
  void onInitSuccess(std::string) { OnInitSuccess(); }
  void onInitFailed(std::string msg) { OnInitFailed(ReadUser(msg)); }
  void onLoginSuccess(std::string msg) { OnLoginSuccess(ReadUser(msg)); }
  void onSwitchAccountSuccess(std::string msg) { OnSwitchAccountSuccess(ReadUser(msg)); }
  void onLoginFailed(std::string msg) { OnLoginFailed(ReadUser(msg)); }
  void onLogoutSuccess(std::string) { OnLogoutSuccess(); }
  void onPaySuccess(std::string msg) { OnPaySuccess(ReadPayment(msg)); }
  void onPayFailed(std::string msg) { OnPayFailed(ReadPayment(msg)); }
  void onPayCancel(std::string) { OnPayCancel({}); }
  void onExitSuccess(std::string) { OnExitSuccess(); }

 protected:
  virtual void OnInitSuccess() = 0;
  virtual void OnInitFailed(const ErrorMsg& err) = 0;
  virtual void OnLoginSuccess(const UserInfo& user) = 0;
  virtual void OnSwitchAccountSuccess(const UserInfo& user) = 0;
  virtual void OnLoginFailed(const ErrorMsg& err) = 0;
  virtual void OnLogoutSuccess() = 0;
  virtual void OnPaySuccess(const PayResult& result) = 0;
  virtual void OnPayFailed(const PayResult& result) = 0;
  virtual void OnPayCancel(const PayResult& result) = 0;
  virtual void OnExitSuccess() = 0;

 private:
  // What is missing or no text reads as empty.
  static UserInfo ReadUser(const std::string& msg);
  static PayResult ReadPayment(const std::string& msg);
};

}  // namespace kx::qvsdk
