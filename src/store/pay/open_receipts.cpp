/*
 * Keeps a role's open receipts as one JSON text in a preference: each call parses the whole text
 * anew, and Add and Remove write it back.
 */
#include "store/pay/open_receipts.hpp"

#include "engine/data/json.hpp"

namespace kx {
namespace {

/// {"order": {"receipt": …, "userData": …}}
engine::Json ReadReceipts(const std::string& text) {
  const auto json = engine::Json::parse(text, nullptr, false);
  return json.is_object() ? json : engine::Json::object();
}

}  // namespace

std::vector<OpenReceipt> OpenReceipts::All() const {
  // Held in a variable because items() only refers to it.
  const engine::Json json = ReadReceipts(_kept);
  std::vector<OpenReceipt> all;
  for (const auto& [orderId, entry] : json.items()) {
    all.push_back({{orderId, engine::FindJson<std::string>(entry, "receipt").value_or("")},
                   engine::FindJson<std::string>(entry, "userData").value_or("")});
  }
  return all;
}

void OpenReceipts::Add(const OpenReceipt& open) const {
  engine::Json json = ReadReceipts(_kept);
  json[open.receipt.orderId] = {{"receipt", open.receipt.verify_data}, {"userData", open.userData}};
  _kept = engine::WriteJson(json);
}

void OpenReceipts::Remove(const std::string& orderId) const {
  engine::Json json = ReadReceipts(_kept);
  json.erase(orderId);
  // The last receipt takes the preference with it; an unknown order erases nothing.
  if (json.empty()) return _kept.Remove();
  _kept = engine::WriteJson(json);
}

}  // namespace kx
