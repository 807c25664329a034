/*
 * Declares the window that offers badges by alliance level and hands the saved one to its opener
 * through a callback.
 */
#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "net/record.hpp"

namespace kx {

class BadgeRow;

/// Gives the alliance another badge.
class PanelChangeBadge : public Component {
  COMPONENT_CLASS(PanelChangeBadge);

 public:
  using BadgeChanged = Callback<const std::string&>;

  void Init(int32_t gangLevel, const std::string& selectBadge, BadgeChanged callback, const List<Text>& extraGangBadge);

 private:
  void OnSaveChange();
  void OnCloseBtnClick();

  Ref<BadgeRow> _badges;
  // Runs only after the server has accepted the badge.
  BadgeChanged _badgeChanged;
};

}  // namespace kx
