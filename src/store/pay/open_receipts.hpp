#pragma once

#include <vector>

#include "app/Preference.hpp"
#include "store/pay/pay_centre.hpp"

namespace kx {

struct OpenReceipt {
  payCenter::protocol::PayTransactionValidateReq receipt;
  std::string userData;  ///< what its channel knows it by
};

/// A role's receipts that the pay centre has not answered. They outlive the program, so that what was paid arrives even
/// when the client or the connection fails at that moment.
class OpenReceipts {
 public:
  explicit OpenReceipts(int64_t roleId) : _kept(Preference<std::string>("PayReceipts_{0}").For(roleId)) {}

  std::vector<OpenReceipt> All() const;
  /// In place of an earlier one of its order.
  void Add(const OpenReceipt& open) const;
  void Remove(const std::string& orderId) const;

 private:
  Preference<std::string> _kept;
};

}  // namespace kx
