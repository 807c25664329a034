/*
 * Turns pay codes into names and the names into texts: NameOf supplies the key that Text looks up,
 * and ErrorLine and ShowError build on both.
 */
#include "store/pay/PayCode.hpp"

#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

std::string NameOf(PayCode code) {
  using enum PayCode;
  // Each name is also the end of a localization key, so changing one here loses its translation.
  // The numbers 4 to 9 have no entry, nor has anything outside -5 to 17.
  static constexpr std::pair<PayCode, const char*> NAMES[] = {
      {Error_requestOrder_www, "Error_requestOrder_www"},
      {Error_requestOrder_other, "Error_requestOrder_other"},
      {Error_requestOrder_serverClosed, "Error_requestOrder_serverClosed"},
      {Error_requestOrder_tooOften, "Error_requestOrder_tooOften"},
      {Error_requestOrder_param, "Error_requestOrder_param"},
      {Success, "Success"},
      {Products, "Products"},
      {Error_validateFailure, "Error_validateFailure"},
      {Error_validateFailure_www, "Error_validateFailure_www"},
      {Error_purchasedDisable, "Error_purchasedDisable"},
      {Error_invalidProducts, "Error_invalidProducts"},
      {Error_requestProductsFailed, "Error_requestProductsFailed"},
      {Error_userCanceled, "Error_userCanceled"},
      {Error_transactionFailed, "Error_transactionFailed"},
      {Error_storingPurchase, "Error_storingPurchase"},
      {Error_android_connectStoreFailure, "Error_android_connectStoreFailure"},
      {Error_android, "Error_android"}};
  for (const auto& [named, name] : NAMES) {
    if (named == code) return name;
  }
  return std::to_string(static_cast<int32_t>(code));
}

std::string PayFinishedEventArgs::Text() const {
  // A foreign code 42 looks for "PayCode_42", and without such a text the player gets the general
  // one with 42 in it.
  const std::string key = "PayCode_" + NameOf(code);
  return Localization::Has(key) ? Localization::Get(key) : Format(Localization::Get("PayCode_Unknown"), NameOf(code));
}

std::string PayFinishedEventArgs::ErrorLine() const { return Format("{0}\n{1}:{2}", Text(), NameOf(code), msg); }

void PayFinishedEventArgs::ShowError() const {
  Log::Error("{}", ErrorLine());
  // The message of the store or pay centre goes only to the log; the player sees the text alone.
  UIManager::ShowErrorMessage(Text(), false);
}

}  // namespace kx
