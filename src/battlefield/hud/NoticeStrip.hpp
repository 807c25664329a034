#pragma once

#include <vector>

#include "app/kx.hpp"

namespace kx {

/// One line on which notices take turns.
class NoticeStrip : public Component {
  COMPONENT_CLASS(NoticeStrip);

 public:
  /// False when it is there already.
  bool Add(const Ref<Object>& notice);
  void Remove(const Ref<Object>& notice);

 private:
  void LateUpateNotice();

  std::vector<Ref<Object>> _noticeObjs;  ///< in the order in which they came
};

}  // namespace kx
