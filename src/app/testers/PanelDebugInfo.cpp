/*
 * Runs a panel of developer switches and buttons, and shows the text that the active switches
 * produce. Wake builds the rows and reads each switch from Cheater into `_values`, which then
 * answers GetValue and steers Frame without asking Cheater again. OnToggleChange writes to both,
 * so they stay in step as long as changes come through this panel. Other code adds behaviour by
 * putting a function into Updates under a switch's key.
 */
#include "app/testers/PanelDebugInfo.hpp"

#include "app/CommonConfig.hpp"
#include "app/testers/CheatConfig.hpp"
#include "app/testers/Cheater.hpp"
#include "battlefield/areas/PanelSelectArea.hpp"
#include "engine/input/input.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

constexpr int DEBUG_INFO_DEPTH = 100;
constexpr const char* SWITCH_BUTTON = "SwitchWH";

/// Lets a player choose an area again who has a city already.
void ShowAreaCommit() {
  const auto areas = World::Current().First<PanelSelectArea>();
  // Does nothing unless the area panel is open and has such a button.
  if (const auto commit = areas ? areas->GetObject().FindDeep("btCommit") : nullptr) commit->SetActive(true);
}

}  // namespace

COMPONENT(PanelDebugInfo) {
  Bind<&Self::_goDebug, &Self::btn_Switch, &Self::_lbl_info, &Self::_togItem, &Self::_btnItem, &Self::grid,
       &Self::grid1, &Self::_options, &Self::_btnNames, &Self::OnToggleChange, &Self::OnBtnClick>(type);
  // Both buttons flip the same state, so closing is the same as switching while the panel is
  // visible.
  type.Handler("OnBtnClose", &Self::SwitchPanel);
  type.Handler("OnBtnSwitch", &Self::SwitchPanel);
}

void PanelDebugInfo::Create() {
  const auto panel = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelDebugInfo");
  UIManager::SetDepth(panel, DEBUG_INFO_DEPTH);
}

void PanelDebugInfo::Wake() {
  for (const std::string& key : _options) {
    const auto row = Object::Copy(_togItem, &grid->GetObject());
    row->name = "tog_" + key;
    row->SetActive(true);
    row->Below<Label>(true)->SetText(key);
    // The value is stored before the toggle is set, so `_values` already holds it if setting the
    // toggle calls OnToggleChange.
    row->Get<Toggle>()->Set(_values[key] = Cheater::GetValue(key));
  }
  for (const std::string& name : _btnNames) {
    const auto row = Object::Copy(_btnItem, &grid1->GetObject());
    row->name = name;
    row->SetActive(true);
    row->Below<Label>(true)->SetText(name);
  }
  _togItem->SetActive(false);
  _btnItem->SetActive(false);
  grid->Reposition();
  grid1->Reposition();
  _goDebug->SetActive(false);
  btn_Switch->SetActive(_values[SWITCH_BUTTON]);
}

// False also while there is no panel, whatever value is saved, and for a key that isn't among
// `_options`.
bool PanelDebugInfo::GetValue(const std::string& key) {
  if (!Instance()) return false;
  const auto found = Instance()->_values.find(key);
  return found != Instance()->_values.end() && found->second;
}

void PanelDebugInfo::SwitchPanel() { _goDebug->SetActive(!_goDebug->IsActiveSelf()); }

void PanelDebugInfo::Frame() {
  const Input& input = World::Current().Service<Input>();
  // The shortcuts need a tester code other than 0. The updates below run without one.
  if (CommonConfig::Instance().TesterCode() != 0 && input.IsKeyDown("Left Alt")) {
    if (input.WasKeyPressed("D")) SwitchPanel();
    if (input.WasKeyPressed("O")) CheatConfig::Instance().BOpenAllView ^= true;
    if (input.WasKeyPressed("I")) ShowAreaCommit();
  }
  std::string info;
  // Functions run only for switches that are on, in the alphabetical order of their keys, and go
  // on while the panel is hidden. A switch without a function adds no line.
  for (const auto& [key, isOn] : _values) {
    const auto update = isOn ? Updates.find(key) : Updates.end();
    if (update != Updates.end()) info += update->second() + "\n";
  }
  _lbl_info->SetText(info);
}

void PanelDebugInfo::OnToggleChange(Ref<Object> toggle) {
  // Here the event's object is the row itself, with the toggle on it, so the key comes straight
  // from its name.
  const std::string key = toggle->name.substr(4);
  Cheater::SetValue(key, _values[key] = toggle->Get<Toggle>()->IsOn());
  btn_Switch->SetActive(_values[SWITCH_BUTTON]);
}

void PanelDebugInfo::OnBtnClick(Ref<Object> button) {
  if (button->name == "refreshPolicy") {
    Cheater::SendCheatCode("/debug refreshPolicy");
  } else if (button->name == "openMyEye") {
    CheatConfig::Instance().BOpenAllView ^= true;
  } else if (button->name == "btn_siri") {
    OpenPopup("panelSiri");
  }
}

}  // namespace kx
