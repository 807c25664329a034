/*
 * Runs the chat window: which channel it shows, the input line with its history and links, the
 * faces and the sharing of a place. A change of channel, by a tab or by ChatManager, ends in
 * SetCurChatChannelId, which passes it on to the list, the input, the manager and the tabs. Start
 * sets `_hasStarted`; before it, the Init methods can leave a text for the input, and without it
 * Gone has nothing to undo. Parts bound as optional may be missing, so they are checked before
 * use.
 */
#include "chat/window/PanelNewChat.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "chat/ChatManager.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "chat/text/PanelNewChat_FaceMap.hpp"
#include "chat/window/ChatTabs.hpp"
#include "chat/window/PanelChatList.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

TextInput::Validator ShorterThan(int limit) {
  return [limit](const std::string& text, int, char32_t added) {
    // The length is taken before the new character: at limit - 1 one more goes in, at the limit it
    // is answered with 0. LenStr does the counting, not the number of bytes.
    return ForbidenPhaseManager::LenStr(text) < limit ? added : 0;
  };
}

}  // namespace

COMPONENT(PanelNewChat) {
  Bind<&Self::_chatList, &Self::_input, &Self::_facePanel, &Self::_faceItem, &Self::_faceGrid, &Self::_otherFuncPanel,
       &Self::_shareIcon, &Self::_horns, &Self::_hornLabel, &Self::_connectingTips>(type);
  // `_tabs` answers for the label and the buttons too: UpdateBtns uses them unchecked, and
  // SetCurChatChannelId and UpdateTab call it only when `_tabs` is there.
  BindOptional<&Self::_tabs, &Self::_groupNameLable, &Self::_channelBtns, &Self::_inviteBtn, &Self::_memberBtn,
               &Self::_renameBtn, &Self::_leaveBtn, &Self::groupNameObj, &Self::_groupNameInput>(type);
  Bind<&Self::OnClose, &Self::OnInputChanged, &Self::OnSendBtnClick, &Self::OnFaceBtnClick, &Self::OnFaceMaskClick,
       &Self::OnFaceClick, &Self::OnOtherFuncBtnClick, &Self::OnOtherFuncMaskClick, &Self::OnHistoryClick,
       &Self::OnSharePositionClick, &Self::AddGroupClick, &Self::ChangeGroupNameClick, &Self::CloseAddGroup,
       &Self::ConfirmAddGroup, &Self::DeleteGroupClick, &Self::GroupOptionClick, &Self::InviteJoinGroup,
       &Self::OnBBSClick, &Self::OnFAQClick, &Self::OnContactUsClick, &Self::OnFBClick, &Self::OnTwitterClick>(type);
}

void PanelNewChat::Reset() {
  _inputHistorys.clear();
  _indexHistory = -1;
  _savedInputTexts.clear();
}

void PanelNewChat::Wake() {
  if (GameUtils::IsInLobby()) GameLobbyManager::RequestSynRoleInfo();
  _shareIcon->SetSprite(GameUtils::IsInBattle() ? "chat_share_position" : "chat_share_position_hui");
}

void PanelNewChat::Start() {
  ChatManager& chat = *ChatManager::Instance();
  _hasStarted = true;
  chat.OnUIOpen();
  chat.onHasNewChanged.Add(this, &Self::OnHasNewChanged);
  if (_groupNameInput) _groupNameInput->AddValidator(ShorterThan(PRIVATE_NAME_INPUT_LIMIT));
  _input->AddValidator(ShorterThan(INPUT_NUM_LIMIT));
  if (IsFullScreen()) {  // a room's window shows the room's talk, whatever else the player is told meanwhile
    chat.onCurChannelChanged.Add(this, &Self::OnChatManagerChangedChannel);
    // This also puts a text left by SaveForStart into the input, as it is the first channel that
    // the window gets.
    SetCurChatChannelId(chat.CurChannelID());
  }
  FillRows(_faceGrid, _faceItem, PanelNewChat_FaceMap::SpriteNames(),
           [](const Ref<Object>& face, std::string_view name) {
             face->Find("Sprite")->Get<SpriteWidget>()->SetSprite(std::string(name));
           });
}

void PanelNewChat::Frame() {
  _horns->SetActive(_curChatChannelId == LOBBY_CHANNEL_ID);
  _hornLabel->SetText(std::to_string(std::max(GameLobbyManager::hornCnt, 0)));
}

void PanelNewChat::Gone() {
  const auto chat = ChatManager::Existing();
  // The manager may be gone before the window. A window that never started hasn't called OnUIOpen,
  // so it must not call OnUIClose.
  if (!chat || !_hasStarted) return;
  chat->OnUIClose();
  if (IsFullScreen() && chat->RoomID > 0) chat->SetCurChannelID(ROOM_CHANNEL_ID + chat->RoomID);  // it stood over it
  // -1 means that no channel was put aside, and RoomID then stays. Otherwise the player goes back
  // to the saved channel, but only if he is still in a room's, and the room is forgotten.
  if (savedChannel == -1) return;
  if (chat->CheckCurrentChannel(ChatChannel::CHAT_CHANNEL_ROOM)) chat->SetCurChannelID(savedChannel);
  chat->RoomID = -1;
}

void PanelNewChat::OnClose() {
  if (IsFullScreen()) ClosePopup(this);
}

Task PanelNewChat::ShowTips() {
  constexpr float TIP_SECONDS = 2;
  _connectingTips->SetActive(true);
  co_await Seconds(TIP_SECONDS);
  _connectingTips->SetActive(false);
}

// Channels.

void PanelNewChat::SetCurChatChannelId(int64_t channelId) {
  // The new id is stored before the manager hears of it. If that raises onCurChannelChanged, the
  // call that comes back finds the same id and only refreshes the tabs. An id of -1 changes
  // nothing but refreshes them as well.
  if (channelId != -1 && channelId != std::exchange(_curChatChannelId, channelId)) {
    _chatList->SetCurChannelId(channelId);
    // A channel without a saved text gets an empty one here, which clears what was written for the
    // last channel.
    _input->SetText(_savedInputTexts[channelId]);
    ChatManager::Instance()->SetCurChannelID(channelId);
    StandFor(*_input->GetObject().Parent(), channelId);  // "Send" means that one's forgotten half line now
    // What he was choosing would go to others.
    if (groupNameObj && !_isAddGroup) CloseAddGroup();
    OnFaceMaskClick();
    OnOtherFuncMaskClick();
  }
  if (!_tabs) return;
  _tabs->Refresh();
  UpdateBtns();
}

/// What the player is writing stays with its channel. He may not have noticed where the next words would go.
void PanelNewChat::OnChatManagerChangedChannel(int64_t channelId) {
  if (channelId != _curChatChannelId) _input->SetFocus(false);
  SetCurChatChannelId(channelId);
}

void PanelNewChat::UpdateTab() {
  if (!_tabs) return;
  _tabs->Refresh();
  UpdateBtns();
}

void PanelNewChat::OnHasNewChanged(int64_t, bool) {
  if (_tabs) _tabs->Refresh();
}

void PanelNewChat::UpdateBtns() {
  const ChannelInfoBean* channel = ChatManager::Instance()->FindChannel(_curChatChannelId);
  // For a channel that the manager doesn't know, title and buttons stay as they were.
  if (!channel) return;
  const bool isGroup = channel->chanelType == ChatChannel::CHAT_CHANNEL_SMALL_GROUP;
  const bool isPrivate = channel->chanelType == ChatChannel::CHAT_CHANNEL_PRIVATE;
  _groupNameLable->SetText(channel->GetTitle());
  _channelBtns->SetActive(isGroup || isPrivate);
  StandFor(*_channelBtns, _curChatChannelId);
  _inviteBtn->SetActive(isGroup);
  _memberBtn->SetActive(isGroup);
  _renameBtn->SetActive(isGroup && channel->manageID == ChatManager::RoleId());
  _leaveBtn->SetActive(isPrivate);
}

void PanelNewChat::OnChooseChannelClick(int64_t channelId) {
  // Each alliance's tab keeps its placeholder for as long as the player is in none.
  if (channelId == GANG_CHANNEL_ID || channelId == GANG2_CHANNEL_ID) return PanelJoinGangMessageBox::Open();
  Monitor::ChooseChatTab(channelId);
  SetCurChatChannelId(channelId);
}

// The input.

void PanelNewChat::InitForMedal(int32_t medalId) {
  // The input shows the medal's name in brackets. The link is remembered so that OnSendBtnClick
  // can put "[m:12]" in its place for medal 12.
  _embedGoodList.push_back({EmbedGoodType::Medal, medalId});
  SaveForStart(_embedGoodList.back().ToShowString());
}

void PanelNewChat::InitForSharePosition(float x, float y) {
  SaveForStart(Format("[Battle{0}:{1},{2}]", GameLobbyManager::EnterBattleData.id, UIManager::LogicPosToUIPos(x),
                      UIManager::LogicPosToUIPos(y)));
}

void PanelNewChat::SaveForStart(const std::string& text) {
  // Once the window has started this does nothing, so it can't overwrite what the player is
  // writing. The text waits under the manager's current channel, which is the one that a
  // full-screen window opens with.
  if (!_hasStarted) _savedInputTexts[ChatManager::Instance()->CurChannelID()] = text;
}

void PanelNewChat::OnGoodClick() {
  _embedGoodList.push_back({EmbedGoodType::Good, 1});
  _input->SetText(_input->Text() + _embedGoodList.back().ToShowString());
  OnInputChanged();
  _input->SetFocus(true);
}

void PanelNewChat::OnSendBtnClick() {
  ChatManager& chat = *ChatManager::Instance();
  std::string text = _input->Text();
  if (text.empty()) return;
  // These two commands are neither sent nor put in the history; the input is just cleared.
  if (!text.starts_with("/debug") && !text.starts_with("/dl")) {
    if (!chat.CanSendMsgNow(text)) return UIManager::ShowErrorMessage(Localization::Get("CHAT_SEND_INTERVAL_ERR"));
    // The list follows new messages only from its bottom, so the player will see his own line
    // arrive.
    _chatList->ScrollViewToBottom();
    // Before the links are replaced, so that the history holds the text as the player saw it.
    AddHistorys(text);
    for (const EmbedGood& link : _embedGoodList) text = Replace(text, link.ToShowString(), link.ToRealString());
    // The links are kept too, or a second try would send their names as plain text.
    if (!chat.SendChatMsg(_curChatChannelId, "", ChatContentType::Normal, text, true)) return;  // he keeps his text
    _embedGoodList.clear();
  }
  _input->SetText("");
  OnInputChanged();
  _input->SetFocus(false);
}

void PanelNewChat::AddHistorys(const std::string& text) {
  // A line sent again moves to the end instead of standing there twice. The oldest is at the front
  // and goes first when the history is full.
  std::erase(_inputHistorys, text);
  if (_inputHistorys.size() >= MAX_INPUT_HISTORY) _inputHistorys.erase(_inputHistorys.begin());
  _inputHistorys.push_back(text);
  // One past the newest, so that the first step back with BrowseHistory(-1) gives the newest: with
  // 3 lines the index goes from 3 to 2.
  _indexHistory = static_cast<int>(_inputHistorys.size());
}

std::string PanelNewChat::BrowseHistory(int step) {
  // Needed for the clamp as well, whose upper bound would be -1 and below the lower one.
  if (_inputHistorys.empty()) return {};
  _indexHistory = std::clamp(_indexHistory + step, 0, static_cast<int>(_inputHistorys.size()) - 1);
  return _inputHistorys[static_cast<size_t>(_indexHistory)];
}

void PanelNewChat::OnFaceClick(Ref<Object> face) {
  // A cell of the grid knows its face only by the sprite that Start gave it, so the word is found
  // from the sprite's name.
  const std::string word(PanelNewChat_FaceMap::GetDesc(face->Find("Sprite")->Get<SpriteWidget>()->SpriteName()));
  // When the input is full the face is left out, but the panel still closes and the input gets the
  // focus.
  if (ForbidenPhaseManager::LenStr(_input->Text()) < INPUT_NUM_LIMIT) {
    _input->SetText(Format("{0}[{1}]", _input->Text(), word));
    OnInputChanged();
  }
  OnFaceMaskClick();
  _input->SetFocus(true);  // he writes on
  Monitor::UseChatEmotion(word);
}

void PanelNewChat::OnHistoryClick() {
  OnOtherFuncMaskClick();
  if (_inputHistorys.empty()) return UIManager::ShowErrorMessage(Localization::Get("CHAT_NO_HISTORY"));
  // The newest line takes the place of what stands in the input; it isn't added to it.
  _input->SetText(_inputHistorys.back());
  OnInputChanged();
  _input->SetFocus(true);
}

void PanelNewChat::OnSharePositionClick() {
  // Outside a battle there is no place to share, and a tap does nothing. Wake has chosen another
  // icon for that case.
  if (!GameUtils::IsInBattle()) return;
  OnOtherFuncMaskClick();
  if (_curChatChannelId == LOBBY_CHANNEL_ID) {
    return UIManager::ShowErrorMessage(Localization::Get("CHAT_SHARE_POSITION_ERR_1"));
  }
  ChatManager& chat = *ChatManager::Instance();
  const Vec3 target = TerrainCamera::Instance()->TargetLogicPos();
  // The ground is the plane of x and z, so z becomes the y that players read. A name goes along
  // only for a private channel.
  chat.SharePosition(_curChatChannelId, UIManager::LogicPosToUIPos(target.x), UIManager::LogicPosToUIPos(target.z),
                     chat.CheckIsPrivateChannel(_curChatChannelId) ? chat.GetTabName(_curChatChannelId) : "");
}

}  // namespace kx
