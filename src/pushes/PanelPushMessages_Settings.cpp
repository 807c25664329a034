/*
 * Lets the player switch kinds of push messages on two tabs and sends the result when the page is
 * left. The first reply of the lobby becomes two maps by kind, and from then on these maps are
 * what counts. Current picks the map of the selected tab, for drawing as well as for changing. A
 * toggle only writes to its map and sets _hasChanged, which Hidden looks at.
 */
#include "pushes/PanelPushMessages_Settings.hpp"

#include "pushes/push_kinds.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::push;

// A kind that is listed twice keeps its last value. The map sorts by kind, and the rows come in
// that order.
std::map<int32_t, bool> ByKind(const List<LobbyPushSetting>& list) {
  std::map<int32_t, bool> settings;
  for (const auto& [kind, isOn] : list) settings[kind] = isOn;
  return settings;
}

List<LobbyPushSetting> AsList(const std::map<int32_t, bool>& settings) {
  List<LobbyPushSetting> list;
  for (const auto& [kind, isOn] : settings) list.Add({kind, isOn});
  return list;
}

void FillSwitch(const Ref<Object>& row, const LobbyPushSetting& setting) {
  const auto kind = static_cast<PushMsgType>(setting.type);
  const std::string title = GetPushTitle(kind);
  // A kind without a title is logged but still gets its row.
  if (title.empty()) Log::Info("push messages of kind {} have no title", setting.type);
  row->Find("Title")->Get<Label>()->SetText(title);
  row->Find("Icon")->Get<SpriteWidget>()->SetSprite(GetMsgSpriteName(kind));
  row->Below<Toggle>(true)->Set(setting.state);
}

}  // namespace

COMPONENT(PanelPushMessages_Settings) { Bind<&Self::_tabs, &Self::_settingTable, &Self::OnSettingToggleChanged>(type); }

void PanelPushMessages_Settings::Wake() {
  _toggles.Bind(_settingTable, FillSwitch);
  _tabs->onSelect.Add(this, &Self::OnTypeToggleChanged);
  SocketWorker::AddProtListener<LobbyPushSettingsRep>(this, &Self::OnPushSettingsRes);
}

void PanelPushMessages_Settings::Shown() {
  // Once the settings are here they aren't asked for again, so changes that were made on this page
  // stay.
  if (_hasInited) return RefreshToggles();
  Request<LobbyPushSettingsReq, LobbyPushSettingsRep>(this, {}, {.isRepeated = true});
}

/// All changes together, when the player leaves the page. The window's next page can end the scene, and the connection
/// with it.
void PanelPushMessages_Settings::Hidden() {
  // Reading the flag clears it, so hiding the page again without a change sends nothing.
  if (std::exchange(_hasChanged, false) && SocketWorker::Instance()) SendSettingsChangeReq();
}

void PanelPushMessages_Settings::SendSettingsChangeReq() const {
  // Both maps go whole, with the kinds that weren't touched and those that RefreshToggles leaves
  // out.
  Tell<LobbyPushSettingChangeReq>({.innerChangeList = AsList(_innerSettings), .outChangeList = AsList(_outSettings)});
}

void PanelPushMessages_Settings::OnPushSettingsRes(const LobbyPushSettingsRep::Data& reply) {
  if (std::exchange(_hasInited, true)) return;  // he may have changed some since
  _innerSettings = ByKind(reply.innerSettingsList);
  _outSettings = ByKind(reply.outSettingsList);
  RefreshToggles();
}

PanelPushMessages_Settings::Settings& PanelPushMessages_Settings::Current() {
  return _tabs->Selected() == 0 ? _innerSettings : _outSettings;
}

void PanelPushMessages_Settings::RefreshToggles() {
  // A reply may come while the page is hidden. _hasInited is set by then, so Shown draws the rows.
  if (!IsRunning()) return;
  List<LobbyPushSetting> listed = AsList(Current());
  // Only the rows are filtered. The maps keep the kinds that can't be switched.
  listed.RemoveIf([](const LobbyPushSetting& setting) { return !CanSwitch(static_cast<PushMsgType>(setting.type)); });
  _toggles.Show(listed);
}

void PanelPushMessages_Settings::OnSettingToggleChanged(Ref<Object> toggle) {
  LobbyPushSetting& setting = _toggles.Of(toggle);
  // The map is what is sent, and the entry behind the row is kept in step with it.
  Current()[setting.type] = setting.state = toggle->Get<Toggle>()->IsOn();
  _hasChanged = true;
}

}  // namespace kx
