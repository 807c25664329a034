#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "ui/boxes/KXCostBox.hpp"
#include "ui/boxes/KXMessageBox.hpp"
#include "ui/depths.hpp"

namespace kx {

namespace client::protocol {
struct CityAttr;
}
using client::protocol::CityAttr;

class PanelCommonPopupMenu;
enum class CrystalPriceType : int32_t;
enum class DiplomacyType : int32_t;
enum class StoreTab : int32_t;

/// What happens when a server gives no answer for too long.
enum class UIWaitingEndType {
  Never,  ///< nothing
  Login,  ///< the client starts anew
  Close   ///< a box tells it, and the player decides
};

/// The one way to everything that the player sees: it opens panels, boxes, menus and messages, puts them over each
/// other and closes them. Each scene has one, on "UI Root (2D)". All of this can be called without a reference to it.
///
/// Panels come in three kinds. Popups lie over each other in a stack, which the manager keeps in order. Flat panels
/// stand beside it, at the depth that they have. Scene panels belong to the world.
///
/// `OpenPopup` (ui/OpenPopup.hpp) is the short way to open a popup together with its class.
class UIManager : public SceneSingleton<UIManager> {
  COMPONENT_CLASS(UIManager);

 public:
  static constexpr float NORMAL_WIDTH = 1024;  ///< units; that of the narrowest screens

  // Depths of what lies over the popups.
  static constexpr int MENU_DEPTH = PanelDepths::DP_POPUP_MENU, TIP_DEPTH = MENU_DEPTH - 1;
  static constexpr int WAITING_DEPTH = PanelDepths::DP_WAITING, BOX_DEPTH = PanelDepths::DP_MSG_BOX;
  static constexpr int TOAST_DEPTH = PanelDepths::DP_MSG_ZONE;

  /// Makes "UI Root (2D)" with the camera, the anchors and the manager. A scene begins with it.
  static Ref<UIManager> Create();

  // Where panels stand. Nearly all of them use the middle.
  Ref<Object> _anchorCenter, _anchorRight, _anchorLeftTop, _anchorLeft, _anchorBottom, _anchorLeftBottom,
      _anchorRightTop, _anchorRightBottom, _anchorTop;
  Ref<Object> _panelScene;      ///< for what belongs to the world; its place is the bottom left corner of the screen
  Ref<Object> _sceneCameraObj;  ///< holds the cameras of the scene

  static inline auto& DiamondPos = PerWorld<Vec3>();  ///< where diamonds that the player gains fly to

  // Popups. `isShowBkg` darkens all behind the panel. With `popup` false it comes to lie under all others.
  static Ref<Object> GetPanelTemplate(std::string_view bundleName, std::string_view assetName);
  static Ref<Object> AddPopupPanel(Ref<Object> anchor, std::string_view bundleName, std::string_view assetName,
                                   bool isShowBkg, bool popup = true);
  static Ref<Object> AddPopPanelInner(Ref<Object> anchor, Ref<Object> panelTemplate, bool isShowBkg, bool popup = true);
  static void RemovePopupPanel(Ref<Object> panel, bool tween = false);
  static void RemovePopupPanel();  ///< the topmost one
  /// The popup that an object is part of, if any.
  static Ref<Object> PopupAround(const Object& object);
  /// The one that the player sees over all others.
  static Ref<Object> TopPopup();
  /// Hides it without closing it.
  static void CollapsPopupPanel(Ref<Object> panel, bool tween = false);
  static void RestorePopupPanel(Ref<Object> panel, bool tween = false);
  /// Whether any is open.
  static bool Popuping();
  static int PopupNum();

  // Flat panels, and panels of the scene.
  static Ref<Object> AddFlatPanel(Ref<Object> anchor, std::string_view bundleName, std::string_view assetName);
  static void RemoveFlatPanel(Ref<Object> panel);
  static void CollapsFlatPanel(Ref<Object> panel);
  static void RestoreFlatPanel(Ref<Object> panel);
  static Ref<Object> AddSceneUI(std::string_view bundleName, std::string_view assetName);
  static void RemoveSceneUI(Ref<Object> panel);
  static void TweenPanel(Ref<Object>, bool) {}

  static void ToggleSceneCamera(bool show);
  /// Puts an open panel at a depth of its own, with all panels inside it over each other as before.
  static void SetDepth(Ref<Object> panel, int depth);
  static void ResetBkgDepth(bool isExistBkg, int depth);
  /// The panel of each object that stands on an anchor.
  static std::vector<Ref<Panel>> FindAllPanelRoot();
  /// Puts texts over the pictures of their panel, bold ones over the others.
  static void OptimizeLabelDepth(Ref<Object> root, int depth);

  // The heads over the battlefield's units.
  static Ref<Object> AllocateNamePanel();
  static void RecycleNamePane(Ref<Object> head);
  static void ResetNamePanelDepth();

  // The picture behind everything while a scene is loaded.
  static void ShowLoadingBkg(int depth, bool showTitle);
  static void HideLoadingBkg();
  static void SetNeedRestVisible(bool visible);
  static bool IsLoadingBkg();

  // The waiting mask keeps the player from pressing anything. Each who waits has a share of it, which ends with him at
  // the latest, and the mask goes with the last one. `Request` takes care of its own.
  static constexpr float WAITING_SECONDS = 30;  ///< how long anybody waits
  /// `code` is the key of the text for when nothing comes. Who waits already goes on as he does.
  static void BeginWaiting(const Ref<Component>& owner, UIWaitingEndType endType = UIWaitingEndType::Close,
                           const std::string& code = "ConnectError_WaitingTimeOut");
  static void EndWaiting(Ref<Component> owner);
  static bool IsWaiting();
  /// Says so, and is done when the player has read it.
  static Task TellOfNoAnswer(std::string code);
  /// Starts the client anew and tells why. `code` is the key of a text.
  static void ShowConnectionError(const std::string& code);
  /// The same with texts as people read them; `cause` is for analytics. Only the first one in a scene counts.
  static void Restart(const std::string& cause, const std::string& title, const std::string& text);

  // Boxes. Texts come as people read them, and a button without a name is left out.
  /// `onClose` gets the number of the pressed button, from 0, or −1 for the close button.
  ///
  ///     UIManager::ShowMessageBox({.title = title, .text = text, .buttons = {yes, no}}, {this, [this](int button) {
  ///       if (button == 0) Sell();
  ///     }});
  static Ref<Object> ShowMessageBox(const MessageBoxText& box, Callback<int> onClose = {});
  /// A question that can be declined; only a yes is told, which is the first button. Without names they are "Yes" and
  /// "No".
  ///
  ///     UIManager::Confirm(text, {this, [this] { Sell(); }});
  static Ref<Object> Confirm(const std::string& text, Callback<> onYes, const std::string& title = {});
  static Ref<Object> Confirm(MessageBoxText box, Callback<> onYes);
  /// None while a connection error is shown.
  static Ref<Object> ShowMessageBox(KXMessageBoxDelegate onClose, bool showClose, Any userData,
                                    const std::string& title, const std::string& msg, const std::string& btName1,
                                    const std::string& btName2 = {}, bool autoClose = true);
  Ref<Object> panelMessageBox;  ///< the latest one
  /// Asks before an attack that ends the player's own protection, unless he doesn't want to be asked any more.
  static void ShowAttackRemoveProtectMsgBox(Callback<> attackFunc);
  /// Asks whether to protect a city again whose protection has ended, as soon as no popup is open.
  static void ShowLoseProtectMsgBox(std::shared_ptr<CityAttr> city);

  // Boxes that tell a price first. The close button calls nobody.
  static Ref<KXCostBox> ShowCostBox(KXCostBoxDelegate onClose, bool showClose,
                                    const std::vector<KXCostBox::BuildingCostItem>& costItems, const std::string& title,
                                    const std::string& msg, const std::string& btName1, const std::string& btName2);
  static void ShowMoneyCostBox(const std::string& title, const std::string& content, double cost,
                               const std::string& currency, Callback<> aConfirm, Callback<> aCancel = {});
  static void ShowDiamondCostBox(const std::string& content, int32_t cost, Callback<> aConfirm,
                                 Callback<> aCancel = {});
  static void ShowCrystalCostBox(const std::string& content, int32_t cost, Callback<> aConfirm,
                                 Callback<> aCancel = {});
  /// Its price falls with the milliseconds that are left, `endtime`; it closes when they are over.
  static void ShowCrystalCostBoxWithLeftTime(const std::string& content, int32_t cost, Callback<> aConfirm,
                                             Callback<> aCancel, int64_t endtime, CrystalPriceType type);
  /// Goods for goods, each by their id.
  static void ShowCostAndGetBox(Callback<> callback, const std::string& title, const std::string& msg, int32_t getId,
                                int32_t getNum, int32_t costId, int32_t costNum, const std::string& btnName);

  // Short messages that go by themselves.
  static void ShowErrorMessage(const std::string& msg, bool success = false);

  // Menus.
  /// A column of entries at a place of the world, by the keys of their texts. `callback` gets the number of the chosen
  /// one.
  static Ref<PanelCommonPopupMenu> ShowCommonPopUpMenu(Vec3 pos, const std::vector<std::string>& itemIds,
                                                       Callback<int> callback, Pivot pivot = Pivot::Center);

  // The screen, in units.
  static float VexoScale();   ///< units in a pixel
  static float WidthScale();  ///< how much wider than the narrowest screen this one is
  static bool isWideScreen();
  static bool is1366();
  static bool IsMinScreen();
  static float GetWideScaleWidth(float width);
  static void CheckTransWidth(Ref<Object> object);
  static void ResetClipPanelWidth(Ref<Panel> panel);
  static void ResetObjectWidthAndPos(Ref<Object> object, bool isChangeChild);

  // Colours.
  static Color ColorTabSelect();
  static Color ColorTabNormal();
  static Color ColorTab2Normal();
  static Color ColorYellow();
  static Color ColorWhite();
  static Color ColorGreen();
  static Color ColorRed();
  static Color ColorBrown();
  static Color ColorBlue();
  static Color VipNumColor();
  /// As a mark in a text: "[22da0a]".
  static std::string GetQualityColor(int quality);
  static Color GetQualityColorRGB(int quality);
  static Color GetDiplomacyTypeColor(DiplomacyType type);
  /// The part of a weapon's picture that icons show.
  static Rect WeaponZoomUV() { return {0.1f, 0.1f, 0.8f, 0.8f}; }

  /// "1.5M" for numbers of more than six digits.
  static std::string ChangeNumToFormatText(int32_t num);
  static int32_t LogicPosToUIPos(float length);
  static int32_t UIPosToLogicPos(int32_t length);

  // Windows that many others open.
  /// A text by its key.
  static void ShowInfo(const std::string& info);
  static void ShowPayStore(StoreTab tab, bool create);
  static void ShowGang();
  /// Once a day; calls `closeFunc` when the window was closed, or at once.
  static void ShowEvents(Callback<> closeFunc);
  static void ShowWebView(const std::string& url);

 private:
  struct Popup {
    Ref<Object> root;
    bool isDimming = false;  ///< darkens what is behind it
    int groups = 0;          ///< where its groups of toggles begin
  };

  void Wake() override;
  /// For panels without a class of their own: closes the one that the button stands on.
  void OnClose(Ref<Object> button);

  const Popup* TopDimming() const;
  void ForgetClosed();
  void Arrange();
  void DisableSkipped(int firstDepth);
  void EnableAfterRemoval();
  Task ProcessWaiting(Ref<Component> owner, UIWaitingEndType endType, std::string code);
  Task ProcessLoseProtect(std::shared_ptr<CityAttr> city);

  std::vector<Popup> _popupPanels;                          ///< the last one lies on top
  std::vector<std::pair<Ref<Panel>, bool>> _popPanelState;  ///< what was disabled below a popup, and how it was before
  int _openedPopups = 0;
  Ref<Object> _background;

  struct Wait {
    Ref<Component> owner;
    Task task;
  };
  std::vector<Wait> _waits;
  Ref<Object> _waitingMask;
  double _waitingEnd = 0;  ///< when the mask went
  bool _showingConnectionError = false;
  bool _isAskingForProtection = false;

  Ref<Object> _loadingBkg;
  Ref<Object> _panelActorHead;
  std::vector<Ref<Object>> _namePanelPool;
};

}  // namespace kx
