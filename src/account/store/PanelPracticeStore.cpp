/*
 * Shows one box that asks either for an account name or for a payment; a non-empty order id marks
 * the second case. The player's choice ends in StoreSdk::Answer, with the entry point and the
 * fields that QvSDKListener reads, so the game goes on as with a real store. A confirmed payment
 * is first put to the pay centre, and _isBusy holds off the buttons until its reply has come.
 */
#include "account/store/PanelPracticeStore.hpp"

#include "account/store/StoreSdk.hpp"
#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "engine/data/digest.hpp"
#include "resources/Downloads.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

static const Preference<std::string> practiceStoreName{"practice_store_name"};

COMPONENT(PanelPracticeStore) {
  Bind<&Self::_question, &Self::_name, &Self::OnConfirm, &Self::OnCancel, &Self::OnFail>(type);
}

Ref<PanelPracticeStore> PanelPracticeStore::Open() {
  const auto root = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelPracticeStore");
  UIManager::SetDepth(root, UIManager::BOX_DEPTH);
  return root->Get<PanelPracticeStore>();
}

void PanelPracticeStore::AskForAccount() {
  _question->SetText(Localization::Get("PRACTICE_STORE_SIGN_IN"));
  _name->SetText(practiceStoreName);
  // These part the pieces of an account's id.
  _name->AddValidator(
      [](const std::string&, int, char32_t letter) { return letter == '_' || letter == '@' ? U'\0' : letter; });
}

void PanelPracticeStore::AskForPayment(const std::string& orderId) {
  // From here on IsPaying is true and all three buttons change their meaning. An empty id would
  // leave the box in its sign-in mode.
  _orderId = orderId;
  const GemItemBean& item = PayManager::ToBuy_gemItemBean();
  _question->SetText(Format(Localization::Get("PRACTICE_STORE_PAY"), item.name.Get(), PayManager::PriceText(item)));
  _name->GetObject().SetActive(false);
  UIManager::EndWaiting(PayManager::Instance());  // a real store pauses the game, and no time runs out meanwhile
}

void PanelPracticeStore::OnConfirm() {
  if (IsPaying()) {
    // The exchange sets the flag and returns its old value, so a second click does not start a
    // second request.
    if (!std::exchange(_isBusy, true)) Run(TellPayCentre());
    return;
  }
  const std::string name(Trim(_name->Text()));
  if (name.empty()) return _name->SetFocus(true);
  practiceStoreName = name;
  GetObject().Destroy();
  // The id has the underscore at which ChannelSDK splits it: bob becomes practice_bob and comes
  // out as bob again. The token is derived from the name alone, so the same name gives the same
  // account each time.
  StoreSdk::Answer("onLoginSuccess", {{"userId", "practice_" + name}, {"userName", name}, {"userToken", Md5(name)}});
}

void PanelPracticeStore::OnCancel() {
  // There is no entry point for a cancelled sign-in, so it is reported as a failed one with its
  // own reason.
  if (!_isBusy) Answer(IsPaying() ? "onPayCancel" : "onLoginFailed", "cancelled");
}

void PanelPracticeStore::OnFail() {
  if (!_isBusy) Answer(IsPaying() ? "onPayFailed" : "onLoginFailed", "failed on request");
}

Task PanelPracticeStore::TellPayCentre() {
  using namespace payCenter::protocol;
  UIManager::BeginWaiting(PayManager::Instance());
  // No store has given the payment an id of its own, so the game's order id fills both fields.
  const web::Fields form = {{"protocol", PayTransactionValidateReq{_orderId, _orderId}.ToJson()},
                            {"roleId", std::to_string(GameLobbyManager::EnterBattleData.roleId)}};
  const auto query = Downloads::Client().PostForm(PayManager::Instance()->ValidateUrl(), form);
  co_await Until([&] { return query->IsDone(); });
  const auto reply = PayTransactionValidateRes::Read(query->Text());
  // A reply that cannot be read counts as a failure, like each state code other than SUCCESS.
  Answer(reply && reply->state_code == PayTransactionValidateRes::SUCCESS ? "onPaySuccess" : "onPayFailed");
}

void PanelPracticeStore::Answer(std::string_view entryPoint, const std::string& reason) {
  // The listener takes arg0 as the game's order id and msg as the error text; for a sign-in, arg0
  // is empty.
  StoreSdk::Answer(entryPoint, {{"arg0", _orderId}, {"msg", reason}});
  GetObject().Destroy();
}

}  // namespace kx
