/*
 * Runs a verification-code field: it asks OfficialManager for a code and keeps the send button
 * disabled until another may be requested. Init has to come before Send, because it sets the kind
 * of code that selects the request, the texts and the wait. OfficialManager stores the end of the
 * wait for each kind, so a field opened later picks up the same countdown.
 */
#include "account/official/CodeField.hpp"

#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "base/text.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

// Empty when the game's JSON has no such value, and Init then hides the outbox.
static std::string OutboxUrl() { return GameUtils::TryGetValueInGameJson<std::string>("outboxUrl").value_or(""); }

COMPONENT(CodeField) { Bind<&Self::_yzmInput, &Self::_yzmButton, &Self::_outbox, &Self::OnOutboxClicked>(type); }

void CodeField::Init(GetYZMType type, GetYZMFunction function) {
  _type = type;
  _function = function;
  _outbox->SetActive(!OutboxUrl().empty());
  FreshYZM();
}

void CodeField::Send(const std::string& address) {
  // The address is captured by value because the answer comes after Send has returned. By then
  // OfficialManager has stored the new wait, so FreshYZM finds it and starts the countdown.
  const auto onSent = [this, address] {
    const char* key = _type == GetYZMType::Phone ? "LOGIN_PhoneBind_alert6" : "LOGIN_MailBoxBind_alert7";
    UIManager::ShowErrorMessage(Format(Localization::Get(key), Verbatim(address)), true);
    FreshYZM();
  };
  OfficialManager::Instance()->SendGetYZM(_type, _function, address, {this, onSent});
}

std::string CodeField::Code() const { return std::string(Trim(_yzmInput->Text())); }

void CodeField::FreshYZM() {
  const int64_t left = OfficialManager::GetLeftYZMTime(_type);
  if (left <= 0) return ShowFree();
  _yzmButton->SetEnabled(false);
  // The countdown is started with seconds but reports milliseconds, hence the division: 59000 is
  // shown as 59 seconds.
  Countdown::Start(_yzmButton->GetObject().Below<Label>(true), static_cast<double>(left), {this, &Self::ShowFree},
                   [](int64_t milliseconds) { return Utility::SecondsToTimeLeftString(double(milliseconds) / 1000); });
}

void CodeField::ShowFree() {
  _yzmButton->SetEnabled(true);
  GameUtils::SetLabelTextById(_yzmButton->GetObject().Below<Label>(true),
                              _type == GetYZMType::Phone ? "LOGIN_PhoneBind_btn1" : "LOGIN_MailBoxRegister_btn1");
}

void CodeField::OnOutboxClicked() { World::Current().Service<Device>().OpenUrl(OutboxUrl()); }

}  // namespace kx
