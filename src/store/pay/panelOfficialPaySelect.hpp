#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets the player choose how he pays the game directly, and confirm what he buys.
class panelOfficialPaySelect : public Component {
  COMPONENT_CLASS(panelOfficialPaySelect);

 public:
  enum class OfficialPayType { none, weixin, zhifubao };
  using Choice = Callback<const std::string&>;

  /// `func` gets "weixin" or "zhifubao" when he confirms, and nothing when he leaves.
  static void Open(Choice func, const std::string& itemname, const std::string& money, const std::string& useId);
  void Init(Choice func, const std::string& itemname, const std::string& money, const std::string& useId);

  void OnWechatClicked() { ShowDetail(OfficialPayType::weixin); }
  void OnAliClicked() { ShowDetail(OfficialPayType::zhifubao); }
  void OnMoreCliced();
  void OnDetailSureClicked();
  void CloseDetail();
  void ClosePanel();

 private:
  void ShowDetail(OfficialPayType choice);

  Ref<Object> _rootObj, _detailObj, _detailWechatObj, _detailAliObj;
  Ref<Label> _detailName, _detailMoney, _detailUser;
  OfficialPayType _curSelectType = OfficialPayType::none;
  Choice _callback;
};

}  // namespace kx
