#pragma once

#include "app/Callback.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

namespace path {
struct DailySign;
}

/// One day of the check-in. A tap on the day that is due checks in; on any other it tells of the goods.
class PanelDailyCheckIn_Item : public Component {
  COMPONENT_CLASS(PanelDailyCheckIn_Item);

 public:
  enum DailySignState { Signed = 1, CanSign, CannotSign };

  void InitItem(const path::DailySign& info, Callback<> callBack);
  void UpdateItem(DailySignState state);

 private:
  void OnClick();

  Ref<PanelPart_Good> _goods;
  Ref<Label> _lblDay, _lblVip;
  Ref<Object> _objCover, _go_effect;
  int32_t _goodsId = 0;
  DailySignState _state = CannotSign;
  Callback<> _callBack;
};

}  // namespace kx
