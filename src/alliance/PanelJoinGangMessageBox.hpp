#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Offers to join an alliance or to found one, as soon as the role may after it has left one.
class PanelJoinGangMessageBox : public Component {
  COMPONENT_CLASS(PanelJoinGangMessageBox);

 public:
  static void Open();
  /// Opens it unasked, in a battle, for a player without an alliance; beginners are left alone.
  static void OfferInBattle();

  static inline auto& showJoinGang = PerWorld<bool>(true);  ///< false while the role has to wait after it left one
  /// A label that invites the player to join one stops blinking while he has to wait.
  static void CalmPrompt(const Ref<Label>& prompt);

  /// For when the list of alliances has opened.
  void InitCallback(Callback<> callback) { _callback = std::move(callback); }

 private:
  void Wake() override;
  void Start() override;
  static bool IsHeldBackByGuide();
  /// Opens the window of the player's alliance in place of this box, once he has one.
  bool LeadToOwnGang();
  void ShowCoolDown(int64_t seconds);
  void OpenList(std::string_view tab);
  void OnConfirm() { OpenList("Join"); }
  void OpenCreatGang() { OpenList("Build"); }
  void OnClose();

  Ref<Label> _tip, _lbl_gem;
  Ref<Button> _join, _found;
  Callback<> _callback;
  static inline auto& _clickNum = PerWorld<int32_t>();  ///< how often the guide has held it back
};

}  // namespace kx
