/*
 * Shows one bookmark in a popup and sends what the player does with it to the server. SetData
 * stores the bookmark, or a proposal at the middle of the view, in _point and fills both the
 * labels and the inputs. The buttons read the inputs and send requests through Ask; the listeners
 * that Start adds take the answers, close the window on success and pass the confirmed values on
 * to the drawer. _point stays as it was on opening, which lets a change be told from an untouched
 * field.
 */
#include "battlefield/hud/marks/PanelMarkPointDetail.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "base/utf.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "chat/ChatManager.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace ls::protocol::globallist;

// A UTF-16 unit has two bytes, so a name gets 10 units and a description 75.
constexpr size_t MAX_NAME_INPUT_LIMIT = 20, MAX_DESC_INPUT_LIMIT = 150;  // bytes of UTF-16

/// Limits what is typed; a text that the program sets may be longer.
void LimitTyping(TextInput& input, size_t bytes) {
  // For a name, 9 units count 18 bytes and one more character passes; 10 units count 20, and the
  // character is replaced by U'\0'.
  input.AddValidator([bytes](const std::string& text, int, char32_t character) {
    return ToUtf16(text).size() * 2 < bytes ? character : U'\0';
  });
}

std::string CleanTextOf(const TextInput& input) {
  return ForbidenPhaseManager::ReplaceForbidenPhase(std::string(Trim(input.Text())));
}

void BeginEditing(Object& shown, TextInput& input) {
  shown.SetActive(false);
  input.GetObject().SetActive(true);
  input.SetFocus(true);
}

Vector2D MiddleOfView() {
  const Vec3& target = TerrainCamera::Instance()->TargetLogicPos();
  return {target.x, target.z};
}

/// The window's listeners take the answer. Until then the mask keeps a second tap from doing it twice. Without an
/// answer it may have been done all the same, as the list will tell; only a change can be sent once more.
template <class Req, class Rep>
void Ask(PanelMarkPointDetail* window, typename Req::Data data) {
  Request<Req, Rep>(window, std::move(data)).Always([](const typename Rep::Data&) {}).Else([window](int32_t code) {
    if (code != NO_ANSWER) return;
    PanelMarkPoints::Instance()->Refresh();
    // Sending the same change twice ends in the same bookmark, so its window may stay open; a
    // second add could make another bookmark.
    if (!std::is_same_v<Req, PointMarkReviseReq>) ClosePopup(window);
  });
}

/// What the player has left as it was in the alliance's bookmark `former` stays as it is by now.
PointMarkReviseReq::Data WithOthersChanges(PointMarkReviseReq::Data own, const PointMark& former,
                                           const List<PointMark>& marks) {
  // A merge of three states, field by field: if the former name was A and the tag 1, a player who
  // typed B and left the tag alone sends B and tag 3 when another member has set 3 meanwhile.
  // Where both have changed a field, the player's value wins. If the bookmark is gone from the
  // list, his data goes out unaltered.
  for (const PointMark& now : marks) {
    if (!now.isGangMark || now.id != former.id) continue;
    if (own.name == former.name) own.name = now.name;
    if (own.label == former.label) own.label = now.label;
    if (own.description == former.description) own.description = now.description;
  }
  return own;
}

PointMark ProposedMark() {
  const Vector2D pos = MiddleOfView();
  return {.name = Format("X {0}, Y {1}", UIManager::LogicPosToUIPos(pos.x), UIManager::LogicPosToUIPos(pos.y)),
          .label = PointMark::Other,
          .pos = pos};
}

}  // namespace

COMPONENT(PanelMarkPointDetail) {
  Bind<&Self::_nameShown, &Self::_descShown, &Self::_nameLabel, &Self::_descLabel, &Self::_pointXLabel,
       &Self::_pointYLabel, &Self::_nameInput, &Self::_descInput, &Self::_tagToggles, &Self::_viewButtons,
       &Self::_modifyBtn, &Self::_addBtn, &Self::_shareToGangBtn, &Self::_shareChannelPanel,
       &Self::_shareToAllianceLabel, &Self::OnNameChange, &Self::OnModifyNameBtnClick, &Self::OnModifyDescBtnClick,
       &Self::OnAddPointBtnClick, &Self::OnModifyBtnClick, &Self::OnDeleteBtnClick, &Self::OnSharePointBtnClick,
       &Self::OnShareMaskClick, &Self::OnShareToGangBtnClick, &Self::OnShareToBattleBtnClick, &Self::OnClose>(type);
  type.Handler("OnShareToAllianceBtnClick", &Self::OnShareToGangBtnClick);  // both talk on one channel
}

Ref<PanelMarkPointDetail> PanelMarkPointDetail::Open() {
  return OpenPopup<PanelMarkPointDetail>({.panel = "panelMarkPointDetail", .isDimming = false});
}

void PanelMarkPointDetail::Start() {
  SocketWorker::AddProtListener<PointMarkAddRes>(this, &Self::OnAddPointRes);
  SocketWorker::AddProtListener<PointMarkReviseRes>(this, &Self::OnUpdatePointRes);
  SocketWorker::AddProtListener<PointMarkDeleteRes>(this, &Self::OnDeletePointRes);
  LimitTyping(*_nameInput, MAX_NAME_INPUT_LIMIT);
  LimitTyping(*_descInput, MAX_DESC_INPUT_LIMIT);
  _shareToGangBtn->SetEnabled(GameLobbyManager::EnterBattleData.gangId > 0);
  _shareToAllianceLabel->SetKey(GameLobbyManager::IsInPersonalBattle() ? "MARK_POINT_DETAIL_SHARE_TO_CAMP"
                                                                       : "MARK_POINT_DETAIL_SHARE_TO_ALLIANCE");
}

void PanelMarkPointDetail::SetData(const Ref<PanelMarkPoints>& markPointsPanel, bool isGang,
                                   const std::optional<PointMark>& point) {
  _markPointsPanel = markPointsPanel;
  _isGang = isGang;
  _point = point ? *point : ProposedMark();
  ShowPoint(_point);

  // A new bookmark starts with its inputs open and the add button; an existing one starts with
  // labels, and an input replaces its label once that field is to be edited.
  const bool isNew = !point;
  for (const auto& object : _viewButtons) object->SetActive(!isNew);
  for (const auto& object : {_nameShown, _descShown}) object->SetActive(!isNew);
  for (const auto& input : {_nameInput, _descInput}) input->GetObject().SetActive(isNew);
  _modifyBtn->GetObject().SetActive(!isNew);
  _addBtn->GetObject().SetActive(isNew);
}

// The inputs are filled even while they are hidden, because OnModifyBtnClick also reads them for
// fields that the player never opened.
void PanelMarkPointDetail::ShowPoint(const PointMark& point) {
  _nameLabel->SetText(point.name.Verbatim());
  _nameInput->SetText(point.name.Stored());
  // The placeholder for an empty description goes to the label only, so it doesn't get into the
  // text that is sent.
  _descLabel->SetText(point.description.IsEmpty() ? Localization::Get("WU") : point.description.Verbatim());
  _descInput->SetText(point.description.Stored());
  _pointXLabel->SetText(std::to_string(UIManager::LogicPosToUIPos(point.pos.x)));
  _pointYLabel->SetText(std::to_string(UIManager::LogicPosToUIPos(point.pos.y)));
  // A tag beyond the toggles leaves the choice as it is; the check keeps the index inside the
  // vector.
  if (point.label >= 0 && point.label < std::ssize(_tagToggles)) _tagToggles[point.label]->Set(true);
}

// Slot 0 isn't looked at, since 0 is the result when no toggle from 1 on is set.
int32_t PanelMarkPointDetail::ChosenTag() const {
  for (int32_t tag = 1; tag < std::ssize(_tagToggles); ++tag) {
    if (_tagToggles[tag]->IsOn()) return tag;
  }
  return 0;
}

// A name of mere spaces counts as empty. Both buttons are set, whichever of them SetData has made
// visible.
void PanelMarkPointDetail::OnNameChange() {
  for (const auto& button : {_addBtn, _modifyBtn}) button->SetEnabled(!Trim(_nameInput->Text()).empty());
}

void PanelMarkPointDetail::OnModifyNameBtnClick() { BeginEditing(*_nameShown, *_nameInput); }
void PanelMarkPointDetail::OnModifyDescBtnClick() { BeginEditing(*_descShown, *_descInput); }

// The server.

void PanelMarkPointDetail::OnAddPointBtnClick() {
  // The place is the one stored on opening, even if the camera has moved since.
  Ask<PointMarkAddReq, PointMarkAddRes>(
      this, {_isGang, CleanTextOf(*_nameInput), ChosenTag(), _point.pos, CleanTextOf(*_descInput)});
  (_isGang ? Monitor::AddGangCoords : Monitor::AddCoords)(static_cast<MarkPointTag>(ChosenTag()));
}

void PanelMarkPointDetail::OnModifyBtnClick() {
  const std::string name = CleanTextOf(*_nameInput), description = CleanTextOf(*_descInput);
  // The texts are compared after trimming and filtering, so spaces added at the ends count as no
  // change, and the window closes without a request.
  if (name == _point.name.Stored() && ChosenTag() == _point.label && description == _point.description.Stored()) {
    return OnClose();
  }
  const PointMarkReviseReq::Data changed{_point.id, _point.isGangMark, name, ChosenTag(), description};
  if (!_point.isGangMark) return Ask<PointMarkReviseReq, PointMarkReviseRes>(this, changed);
  // All of it is sent, and other members may have changed the rest meanwhile.
  Request<PointMarkReq, PointMarkRes>(this, {}).Then([this, changed](const PointMarkRes::Data& now) {
    Ask<PointMarkReviseReq, PointMarkReviseRes>(this, WithOthersChanges(changed, _point, now.marks));
  });
}

void PanelMarkPointDetail::OnDeleteBtnClick() {
  Ask<PointMarkDeleteReq, PointMarkDeleteRes>(this, {_point.id, _point.isGangMark});
  (_isGang ? Monitor::DeleteGangCoords : Monitor::DeleteCoords)(static_cast<MarkPointTag>(_point.label));
}

// On a refusal the window stays open with what was typed, so the player can alter it and try
// again. The result tells the listeners whether to touch the drawer.
bool PanelMarkPointDetail::CloseOnSuccess(int32_t retCode) {
  ErrCodeManager::ShowServerError(retCode);
  if (retCode == 0) OnClose();
  return retCode == 0;
}

void PanelMarkPointDetail::OnAddPointRes(const PointMarkAddRes::Data& reply) {
  if (!CloseOnSuccess(reply.retCode)) return;
  // The request carried no id; the reply brings it, along with the values that the server
  // confirms.
  _markPointsPanel->AddPoint({reply.id, reply.name, reply.label, reply.pos, reply.description, reply.isGangMark});
}

void PanelMarkPointDetail::OnUpdatePointRes(const PointMarkReviseRes::Data& reply) {
  if (!CloseOnSuccess(reply.retCode)) return;
  // No place is passed on, as the request for a change doesn't contain one; UpdatePoint keeps the
  // old place.
  _markPointsPanel->UpdatePoint(reply.id, reply.name, reply.label, reply.description, _isGang);
}

void PanelMarkPointDetail::OnDeletePointRes(const PointMarkDeleteRes::Data& reply) {
  if (CloseOnSuccess(reply.retCode)) _markPointsPanel->DeletePoint(reply.id, reply.isGangMark);
}

// Sharing.

void PanelMarkPointDetail::OnShareToGangBtnClick() { ShareTo(ChatChannel::CHAT_CHANNEL_GANG2); }

void PanelMarkPointDetail::OnShareToBattleBtnClick() { ShareTo(ChatChannel::CHAT_CHANNEL_BATTLE); }

void PanelMarkPointDetail::ShareTo(ChatChannel kind) {
  ChatManager& chat = *ChatManager::Instance();
  const int64_t channel = chat.GetChannelId(kind, true);
  // Getting GANG2_CHANNEL_ID itself back is treated as having no channel to share on: the error is
  // shown and the window stays open.
  if (channel == GANG2_CHANNEL_ID) return UIManager::ShowErrorMessage(Localization::Get("GANG_CITY_MIRACLE_BACK"));
  OnClose();
  chat.SetCurChannelID(channel);
  chat.PopChatPanel();
  chat.SharePosition(channel, UIManager::LogicPosToUIPos(_point.pos.x), UIManager::LogicPosToUIPos(_point.pos.y), "");
}

void PanelMarkPointDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
