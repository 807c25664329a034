/*
 * Puts the practice panel behind the StoreSdk interface, so signing in and paying each open it.
 * Answers take the way back through Answer, as JSON text sent to the account manager's object.
 */
#include "account/store/StoreSdk.hpp"

#include "account/AccountManager.hpp"
#include "account/store/PanelPracticeStore.hpp"

namespace kx {
namespace {

struct PracticeStoreSdk : StoreSdk {
  void Login() override { PanelPracticeStore::Open()->AskForAccount(); }
  // Only the order id reaches the panel.
  void Pay(const std::string&, const std::string& orderId, const std::string&, const std::string&) override {
    PanelPracticeStore::Open()->AskForPayment(orderId);
  }
};

}  // namespace

void StoreSdk::Answer(std::string_view entryPoint, const Json& message) {
  AccountManager::Instance()->GetObject().Send(entryPoint, {.value = WriteJson(message)});
}

PlatformStore::PlatformStore(World&) : sdk(std::make_unique<PracticeStoreSdk>()) {}

}  // namespace kx
