#pragma once

#include <map>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "chat/ChatChannel.hpp"
#include "chat/text/chat_markup.hpp"
#include "engine/ui.hpp"

namespace kx {

class ChatTabs;
class PanelChatList;

/// Where the player reads and writes. `ChatManager::PopChatPanel` opens it as a window with a tab for each channel.
/// The panel of a room holds it without tabs ("panelRoomChat"), and sets `_parent`, `savedChannel` and the channel.
class PanelNewChat : public Component {
  COMPONENT_CLASS(PanelNewChat);

 public:
  static constexpr int INPUT_NUM_LIMIT = 254, PRIVATE_NAME_INPUT_LIMIT = 16;
  static constexpr size_t MAX_INPUT_HISTORY = 10;

  /// Forgets what was typed.
  static void Reset();

  /// Asks, by the keys of the texts. Only an "OK" is told.
  static void Confirm(const char* title, const char* question, Callback<> onOk);

  /// Puts a link to the medal into the input of a window that has just been opened.
  void InitForMedal(int32_t medalId);
  /// The same with a place of this battle, in logic units, as plain text.
  void InitForSharePosition(float x, float y);
  /// Puts a link to goods into the input.
  void OnGoodClick();
  /// Step through what was sent, and stop at either end. Empty when nothing was.
  static std::string GetHistoryUp() { return BrowseHistory(-1); }
  static std::string GetHistoryDown() { return BrowseHistory(1); }
  /// Says for a moment that the service doesn't answer.
  Task ShowTips();
  bool IsFullScreen() const { return !_parent; }
  int64_t CurChatChannelId() const { return _curChatChannelId; }
  void SetCurChatChannelId(int64_t channelId);
  /// Channels, their names or their order have changed.
  void UpdateTab();
  /// A room's stays, with its room.
  void OnClose();

  // From its tabs and rows.
  void OnChooseChannelClick(int64_t channelId);
  /// Offers what can be done with the sender, at a place of the world.
  void OnMsgClick(const RecvMessageBean& msg, Vec3 place);

  Ref<Object> _parent;        ///< the panel of the room
  int64_t savedChannel = -1;  ///< becomes the current one when the room closes

 private:
  void Wake() override;
  void Start() override;
  void Frame() override;
  void Gone() override;
  void OnChatManagerChangedChannel(int64_t channelId);
  void OnHasNewChanged(int64_t, bool);
  void UpdateBtns();

  // The input.
  void OnInputChanged() { _savedInputTexts[_curChatChannelId] = _input->Text(); }
  /// What the input is to begin with. A window that is open already keeps its own.
  void SaveForStart(const std::string& text);
  void OnSendBtnClick();
  static void AddHistorys(const std::string& text);
  static std::string BrowseHistory(int step);
  void OnFaceBtnClick() { _facePanel->SetActive(true); }
  void OnFaceMaskClick() { _facePanel->SetActive(false); }
  void OnFaceClick(Ref<Object> face);
  void OnOtherFuncBtnClick() { _otherFuncPanel->SetActive(true); }
  void OnOtherFuncMaskClick() { _otherFuncPanel->SetActive(false); }
  void OnHistoryClick();
  void OnSharePositionClick();

  // Senders, groups and links: chat_menus.cpp.
  void OnInviteGangBtnClick(int64_t roleId);
  void OnJoinGangPopupMenuClick(int64_t gangId);
  void OnLookAtCapitalClick(const RecvMessageBean& msg);
  std::string DefaultGroupName() const;
  void AddGroupClick();
  void ChangeGroupNameClick();
  void CloseAddGroup();
  void ConfirmAddGroup();
  bool CheckGroupName(const std::string& name);
  void DeleteGroupClick();
  void GroupOptionClick();
  void InviteJoinGroup();
  void OnBBSClick();
  void OnFAQClick();
  void OnContactUsClick();
  void OnFBClick();
  void OnTwitterClick();

  static inline auto& _savedInputTexts = PerWorld<std::map<int64_t, std::string>>();  ///< half-typed, by channel
  static inline auto& _inputHistorys = PerWorld<std::vector<std::string>>();  ///< what was sent, the latest last
  static inline auto& _indexHistory = PerWorld<int>(-1);

  Ref<PanelChatList> _chatList;
  Ref<TextInput> _input;
  Ref<Object> _facePanel, _faceItem, _otherFuncPanel, _horns, _connectingTips;
  Ref<Grid> _faceGrid;
  Ref<SpriteWidget> _shareIcon;
  Ref<Label> _hornLabel;

  // Only the window has these.
  Ref<ChatTabs> _tabs;
  Ref<Label> _groupNameLable;
  Ref<Object> _channelBtns, _inviteBtn, _memberBtn, _renameBtn, _leaveBtn, groupNameObj;
  Ref<TextInput> _groupNameInput;

  int64_t _curChatChannelId = -1;
  std::vector<EmbedGood> _embedGoodList;  ///< put into the input since the last message
  int _groupIndex = 1;
  bool _isAddGroup = false;  ///< the name is for a new group
  bool _hasStarted = false;
};

}  // namespace kx
