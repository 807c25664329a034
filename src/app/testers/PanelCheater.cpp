/*
 * Fills the testers' console and passes its buttons on to the parts of the program that do the
 * work. Wake makes one row for each key in `_options`, and the row's name carries the key, from
 * which OnToggleChange finds out what was switched. The values themselves are kept by Cheater, so
 * the rows only mirror them. The text about the build and the device is put together once, when
 * the panel wakes, and is what OnBtnCopyInfo copies.
 */
#include "app/testers/PanelCheater.hpp"

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "analytics/LogHandler.hpp"
#include "analytics/services/GPSLocationManager.hpp"
#include "app/CommonConfig.hpp"
#include "app/Utility.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/scenes/Logo.hpp"
#include "app/testers/Cheater.hpp"
#include "app/testers/PanelDebugInfo.hpp"
#include "base/enum_name.hpp"
#include "base/format.hpp"
#include "engine/device/device.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

std::string TrueOrFalse(bool value) { return value ? "True" : "False"; }

}  // namespace

COMPONENT(PanelCheater) {
  Bind<&Self::_lbl_debuginfo, &Self::_togItem, &Self::grid, &Self::_input, &Self::_options, &Self::OnToggleChange,
       &Self::OnBtnRelogin, &Self::OnBtnCopyInfo, &Self::OnBtnUpload, &Self::OnBtnClose, &Self::OnBtnDebug,
       &Self::OnCheatCodeSubmit>(type);
}

void PanelCheater::Wake() {
  // The overlay that iPhoneX adds lies one step lower, so the console stays usable above it.
  UIManager::SetDepth(&GetObject(), PanelDepths::DP_DEBUG);
  for (const std::string& key : _options) {
    const auto row = Object::Copy(_togItem, &grid->GetObject());
    // OnToggleChange cuts these four characters off again, so both places must agree on the
    // prefix.
    row->name = "tog_" + key;
    row->SetActive(true);
    row->Below<Label>(true)->SetText(key);
    row->Below<Toggle>()->Set(Cheater::GetValue(key));
  }
  // The template is hidden only after the copying and before the grid is laid out. Each copy is
  // made active by itself.
  _togItem->SetActive(false);
  grid->Reposition();
  _lbl_debuginfo->SetText(DebugInfo());
}

/// It gets copied into mails, so it holds nothing that could sign somebody in: of the account only its kind, and of the
/// push service only whether there is one.
std::string PanelCheater::DebugInfo() {
  const CommonConfig& config = CommonConfig::Instance();
  const Device& device = World::Current().Service<Device>();
  const DeviceInfo& info = device.info;
  const PlatformLocation& location = World::Current().Service<PlatformLocation>();
  const std::string account = AccountManager::CurrentAccount();
  std::string text;
  // Of the account only what stands before the first '@' is written.
  text += Format("StoreChannel:{0},{1}\n", ChannelManager::Instance().GetStoreChannel(),
                 account.substr(0, account.find('@')));
  text += Format("BundleVersion:{0}\n", Utility::GetBundleVersion());
  text += Format("DisplayVersion:{0}\n", Utility::GetDisplayVersion());
  text += Format("BundleIdentifier:{0}\n", ChannelManager::Instance().GetBundleIdentifier());
  text += Format("RZ57DEBUG:{0}\n", TrueOrFalse(config.RZ57DEBUG()));
  text += Format("RZ57DEBUG_MACRO:{0}\n", TrueOrFalse(false));  // there is one kind of build
  text += Format("BRelease:{0}\n", TrueOrFalse(config.BRelease()));
  text += Format("DeviceGeneration:{0}\n", SystemInfoConfig::GetDeviceModel());
  text += Format("deviceModel:{0}, deviceName:{1}, deviceType:{2}\n", info.model, info.name, info.type);
  text += Format("DeviceUniqueIdentifier or AdvertisingIdentifier:{0}\n", Utility::GetDeviceUniqueIdentifier());
  text += Format("DeviceUniqueIdentifier:{0}\n", info.id);
  text += Format("lat:{0} lng:{1} status:{2} enable:{3}\n", location.latitude, location.longitude,
                 EnumName(location.status), TrueOrFalse(location.isEnabledByUser));
  text += Format("NotificationServices.deviceToken:{0}\n", TrueOrFalse(!device.pushToken.empty()));
  return text;
}

void PanelCheater::OnToggleChange(Ref<Object> toggle) {
  // The event may come from an object inside the row, so the toggle is looked for upwards, and the
  // name is taken from the object that holds it.
  const auto row = toggle->Above<Toggle>();
  // "tog_ShowFPS" becomes "ShowFPS".
  const std::string key = row->GetObject().name.substr(4);
  const bool isOn = row->IsOn();
  Cheater::SetValue(key, isOn);
  if (key == "iPhoneX") iPhoneX(isOn);
  // A gateway that nobody asks names no server for analytics.
  const auto monitor = key == Cheater::KEY_PASSGATEWAY && isOn ? grid->GetObject().Find("tog_UseMonitor") : nullptr;
  // There is nothing to switch when `_options` has no such key. Turning PassGateway off again
  // doesn't bring the monitor back.
  if (monitor) monitor->Get<Toggle>()->Set(false);
}

// The reference is static and so outlives the console: one that is opened later can still remove
// the overlay. Asking for a state that is already there changes nothing, so there are never two
// overlays from repeated switching on.
void PanelCheater::iPhoneX(bool isOn) {
  if (_go_iphoneX && !isOn) UIManager::RemoveFlatPanel(_go_iphoneX);
  if (!_go_iphoneX && isOn) {
    _go_iphoneX = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "paneliPhoneX");
    UIManager::SetDepth(_go_iphoneX, PanelDepths::DP_DEBUG - 1);
  }
}

void PanelCheater::OnBtnRelogin() { Logo::Reload(); }
void PanelCheater::OnBtnCopyInfo() { Utility::CopyToClipborad(_lbl_debuginfo->Text()); }
void PanelCheater::OnBtnUpload() {
  const std::string address = LogHandler::Instance()->UploadLastLog(LogHandleType::dev);
  // An empty address means that nothing was uploaded, and the second argument tells the message
  // box which of the two cases it shows.
  UIManager::ShowErrorMessage(address.empty() ? "This build has no server for logs." : address, !address.empty());
}
void PanelCheater::OnBtnDebug() {
  // The other panel may not exist in this scene.
  if (PanelDebugInfo::Instance()) PanelDebugInfo::Instance()->SwitchPanel();
}
// The line goes out as typed; Cheater picks the server by its prefix.
void PanelCheater::OnCheatCodeSubmit() { Cheater::SendCheatCode(_input->Text()); }

}  // namespace kx
