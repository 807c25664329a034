#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

/// Sells gold for diamonds, a few times a day.
class PanelExchangeGold : public Component {
  COMPONENT_CLASS(PanelExchangeGold);

 public:
  /// The callback gets the diamonds and the gold after an exchange.
  void Init(Callback<int32_t, int32_t> onExchangeSuccess) { _OnExchangeSucc = std::move(onExchangeSuccess); }

  void OnClickExchange();
  void OnClickVip();
  void OnClickClose();

 private:
  using Allowance = lobby::protocol::login::LobbySelectGoldRes::Data;
  using Exchanged = lobby::protocol::login::LobbyBuyGoldRes::Data;

  void Start() override;
  void RequestAllowance();
  void OnRecvExchangeData(const Allowance& reply);
  void OnRecvExchangeResult(const Exchanged& reply);
  void RefreshUI();
  void AddRecord(const Exchanged& reply);

  Ref<Object> _objExchangeRoot, _objWarningRoot, _records, _objRecordTemplate;
  std::vector<Ref<Object>> _vipHints;
  Ref<Label> _lblExchangedTimes, _lblCostNum, _lblGetNum, _lblWarningTimes;
  std::optional<Allowance> _data;
  Callback<int32_t, int32_t> _OnExchangeSucc;
};

}  // namespace kx
