/*
 * Gathers the places of the controls that the guide steps point at and wait for. A GuidePath is
 * mere text: Full turns it into the path of a control, Find looks that path up in the current
 * world, and Get takes a component from what was found. The steps use the same constants to show
 * the player a button and to learn from its coming or going that a window has opened or closed. A
 * path has to agree letter for letter with the names in the templates, odd spellings and spaces
 * included.
 */
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "app/kx.hpp"

namespace kx {

/// Where a guide finds a control of another panel.
struct GuidePath {
  // The panel is named without "(Clone)", which Full adds.
  std::string_view anchor, panel;
  std::string_view inside;  ///< empty for the panel itself

  /// With `row`, the path of that child: lists name their rows after what these show.
  std::string Full(std::string_view row = {}) const;
  /// None while it isn't shown.
  Ref<Object> Find(std::string_view row = {}) const { return World::Current().FindShown(Full(row)); }
  // Looks the control up anew on each call, so a caller who polls it gets null once the panel has
  // gone.
  template <class T>
  Ref<T> Get() const {
    const auto object = Find();
    return object ? object->Get<T>() : nullptr;
  }
};

/// The entry of a policy in one of the lists. The last three digits of an id are those of the policy.
Ref<Object> FindPolicyEntry(const GuidePath& list, int32_t id);

namespace guide_paths {

// Takes only the anchor and the name from `panel` and drops its `inside`. Nested calls therefore
// don't add up: the path has to lead all the way down from the panel.
constexpr GuidePath Inside(GuidePath panel, std::string_view path) { return {panel.anchor, panel.panel, path}; }
// Window("panelConstruct") stands for "UI Root (2D)/UI Camera/AnchorCenter/panelConstruct(Clone)".
constexpr GuidePath Window(std::string_view panel) { return {"AnchorCenter", panel, {}}; }

constexpr GuidePath COMMAND_BAR{"AnchorBottom", "panelCommands", {}};
constexpr GuidePath COMMAND_STRIP = Inside(COMMAND_BAR, "panelBtns/panelBtn");
// A command's row is found by its id as text: step type 2 passes its first parameter to Full as
// the row.
constexpr GuidePath COMMANDS = Inside(COMMAND_BAR, "panelBtns/panelBtn/grid btn");

constexpr GuidePath HUD = Window("panelCharacterHead");
constexpr GuidePath SELECT_ALL = Inside(HUD, "Bottom/btns/grid/btSelectAll");
constexpr GuidePath LEADERSHIP_FIGURE = Inside(HUD, "TopLeft/info/4LabelLeadPoint");
constexpr GuidePath SIDE_MENU_SWITCH = Inside(HUD, "BottomRight/root/panelOtherFunc/ButtonMore");
constexpr GuidePath POLICIES_BUTTON =
    Inside(HUD, "BottomRight/root/panelOtherFunc/butttons/2apanelPolicies/btnShowHide");
// The bar's component is read here to learn whether the list is open. The switch and the list
// below lie inside this same object.
constexpr GuidePath POLICY_BAR = Inside(HUD, "BottomRight/root/panelOtherFunc/butttons/0apanelPolicies");
constexpr GuidePath POLICY_BAR_SWITCH =
    Inside(HUD, "BottomRight/root/panelOtherFunc/butttons/0apanelPolicies/btnShowHide");
constexpr GuidePath POLICY_BAR_LIST = Inside(HUD, "BottomRight/root/panelOtherFunc/butttons/0apanelPolicies/root/grid");

// Guides look for these two in a panel that they are given.
constexpr GuidePath SITUATION_BUTTON{{}, "panelBattleProgress", "rank/fastbattle"};
// With the anchor left empty, Full would give a doubled slash after the camera, so these two serve
// by their panel and inner path.
constexpr GuidePath MISSION_TIP{{}, "panelMissionFlag", "offset/Tip"};
constexpr GuidePath SITUATION_CLOSE = Inside(Window("panelSituation"), "Window/btnClose");

constexpr GuidePath POLICIES{"AnchorRight", "panelpolicy",
                             "root/Center/Frame/Contents/content/scrollView/policypanel/policy_grid"};
// Choosing a policy leads either to this question or to the aiming panel below. Step type 5 ends
// when one of them shows, and step type 6 then presses the button that belongs to it.
constexpr GuidePath POLICY_QUESTION = Window("panelPolicyReleaseConfirm");
constexpr GuidePath POLICY_CONFIRM = Inside(POLICY_QUESTION, "confirmBtn");
constexpr GuidePath POLICY_AIMING{"AnchorBottom", "panelSelectToReleasePolicy", {}};
constexpr GuidePath POLICY_COMMIT = Inside(POLICY_AIMING, "panelCancel/ButtonCommit");

constexpr GuidePath CONSTRUCTION = Window("panelConstruct");
constexpr GuidePath BUILDING_CARDS = Inside(CONSTRUCTION, "ScrollView/Grid");
constexpr GuidePath CONSTRUCTION_COMMIT = Inside(CONSTRUCTION, "window/RightBottom/bt1");
constexpr GuidePath UPGRADE_COMMIT = Inside(Window("panelUpgradeBuilding"), "window/RB/bt2");
// Shared by the steps that finish a queue at once and by the one that only pays.
constexpr GuidePath PAY_CRYSTALS = Inside(Window("panelCostCrystalBox"), "bt1");

constexpr GuidePath ARSENAL = Window("panelManufacture");
constexpr GuidePath AIR_FORCE_TAB = Inside(ARSENAL, "content/Tab/InfoSpecialGrid/tgAirForce");
constexpr GuidePath NAVY_TAB = Inside(ARSENAL, "content/Tab/InfoSpecialGrid/tgNavy");
constexpr GuidePath WEAPON_CARDS = Inside(ARSENAL, "content/typeList/Panel/Anchor_Left/grid");
// The arsenal step takes an active child of this grid as the sign that something is being made,
// and none as the sign that the queue has run out.
constexpr GuidePath ARSENAL_QUEUE = Inside(ARSENAL, "content/Top/Queue/Panel/Anchor_Right/Grid");
constexpr GuidePath ARSENAL_FINISH = Inside(ARSENAL, "content/Top/QueueInfo/AllQuick");
constexpr GuidePath ORDER_WEAPONS = Inside(Window("panelWeaponCountBox"), "Buttons/btnProduce");
constexpr GuidePath SUPPLY_CARDS = Inside(Window("panelMakeSupply"), "content/typeList/Panel/Anchor - Left/grid");

constexpr GuidePath FORMING = Window("panelFormTroop");
constexpr GuidePath FORM_TROOP = Inside(FORMING, "content/Res/bt1");
constexpr GuidePath BASE = Window("panelTroopsInHouse");
constexpr GuidePath BASE_QUEUE = Inside(BASE, "ListNew/LeftTop/Top/Queue/Panel/Anchor_Right/Grid");
constexpr GuidePath BASE_FINISH = Inside(BASE, "ListNew/LeftTop/Top/QueueInfo/AllQuick");
constexpr GuidePath BASE_CLOSE = Inside(BASE, "RightTop/btClose");
// Step type 10 points here until the item says that it is selected, and at LAUNCH from then on.
constexpr GuidePath FIRST_TROOP = Inside(BASE, "ListNew/ListPanel/Clipping Panel/Grid/proto");
constexpr GuidePath LAUNCH = Inside(BASE, "ListNew/Btns/LanchOut");
constexpr GuidePath SELECT_ALL_IN_BASE = Inside(BASE, "ListNew/Anchor - BottomLeft/2-btSelectAll");
constexpr GuidePath COMBINE = Inside(BASE, "ListNew/Btns/Conbine");

constexpr GuidePath OFFICERS = Window("panelDistributOfficer");
constexpr GuidePath OFFICERS_AUTO = Inside(OFFICERS, "window/RightBottom/btnSelectAuto");
// Step type 13 points here only once the window is set to distribute automatically, and at
// OFFICERS_AUTO before that.
constexpr GuidePath OFFICERS_COMMIT = Inside(OFFICERS, "window/RightBottom/btnSelectCommit");

constexpr GuidePath RESULT = Window("panelNewBattlefieldResult");
constexpr GuidePath RESULT_REWARD = Inside(RESULT, "Pages/Scroll/Pages/Page1/Cards/Reward/ReceiveState/ReceiveBtn");
constexpr GuidePath RESULT_CLOSE = Inside(RESULT, "Title/Close");

/// A test holds them against the templates.
inline constexpr std::array ALL = {
    COMMAND_STRIP,       COMMANDS,        SELECT_ALL,        SIDE_MENU_SWITCH, POLICIES_BUTTON, POLICY_BAR,
    POLICY_BAR_SWITCH,   POLICY_BAR_LIST, POLICIES,          POLICY_CONFIRM,   POLICY_COMMIT,   BUILDING_CARDS,
    CONSTRUCTION_COMMIT, UPGRADE_COMMIT,  PAY_CRYSTALS,      AIR_FORCE_TAB,    NAVY_TAB,        WEAPON_CARDS,
    ARSENAL_QUEUE,       ARSENAL_FINISH,  ORDER_WEAPONS,     SUPPLY_CARDS,     FORM_TROOP,      BASE_QUEUE,
    BASE_FINISH,         BASE_CLOSE,      FIRST_TROOP,       LAUNCH,           OFFICERS_AUTO,   OFFICERS_COMMIT,
    RESULT_REWARD,       RESULT_CLOSE,    LEADERSHIP_FIGURE, SITUATION_BUTTON, MISSION_TIP,     SITUATION_CLOSE,
    SELECT_ALL_IN_BASE,  COMBINE};

}  // namespace guide_paths
}  // namespace kx
