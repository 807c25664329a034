/*
 * Draws the members of the record held by FieldGangPage as a list in order of rank, under a header
 * with the alliance's name, leader and strength. UpdateView feeds the list, whose row filler takes
 * the alliance's name from the same record. A tap on another member opens the shared menu, and a
 * kick made from there closes the popup. The reward column and its heading are filled only in
 * alliance battles.
 */
#include "alliance/field/manage/FieldGangPage.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The page that ranks the members of the player's alliance by what they have done in this battle.
class PanelGangMember : public FieldGangPage {
  COMPONENT_CLASS(PanelGangMember);

  void Wake() override;
  void Shown() override { ShowOrRequest(); }
  void UpdateView() override;
  void OnItemClick(Ref<Object> row);
  void OnShowDetail() { ExplainRanks(); }
  void OnLeaveGangClick() { ConfirmLeaving(); }

  Ref<PanelScrollView> _view;
  Ref<Object> _header;
  Ref<Label> _rewardHeading;
  ShownList<FieldMember> _members;
};

COMPONENT(PanelGangMember) {
  Bind<&Self::_view, &Self::_header, &Self::_rewardHeading, &Self::OnItemClick, &Self::OnShowDetail,
       &Self::OnLeaveGangClick>(type);
}

/// Only alliance battles pay their members.
static void FillRankedMember(const Ref<Object>& row, const FieldMember& member, const Text& gangName) {
  // A `rankChange` of -2 is a marker and not a movement. It is turned into the widget's own value
  // for a new entry; other values pass unchanged.
  constexpr int32_t NEW_ENTRY = -2;
  // A colour tag put before each text of a member who has quit; for the others it is empty and
  // changes nothing.
  const std::string grey = member.isQuit ? "[808080]" : "";
  ShowFieldMember(row, member, member.rankChange == NEW_ENTRY ? PanelPart_Rank::New : member.rankChange);
  WriteIn(row, "lb1", grey + member.name.Verbatim());
  const std::string state = Localization::Get(member.isQuit ? "GANG_MENBER_OUT_BATTLE" : "GANG_MENBER_IN_BATTLE");
  WriteIn(row, "lb5", fmt::format("{}{} · {}", grey, gangName.Verbatim(), state));
  WriteIn(row, "lb8", grey + std::to_string(member.battleLevel));
  WriteIn(row, "lb4", grey + std::to_string(member.battleScore));
  WriteIn(row, "kills", fmt::format("{}{}/{}", grey, member.kill, member.dead));
  WriteIn(row, "lb6", GameLobbyManager::IsInGangBattle() ? grey + std::to_string(member.rewardGold) : "");
}

void PanelGangMember::Wake() {
  // The override hides the base's Wake, so that has to be called by name.
  FieldGangPage::Wake();
  _members.Bind(_view, [this](const Ref<Object>& row, const FieldMember& member) {
    // Reading `_data` here is sound because the list gets its members only in UpdateView, when
    // there is a record.
    FillRankedMember(row, member, _data->gangName);
  });
  _rewardHeading->SetText(GameLobbyManager::IsInGangBattle() ? Localization::Get("FIELD_GANG_REWARD") : "");
}

void PanelGangMember::UpdateView() {
  _members.Update(_data->gangMemberList, [](const FieldMember& member) { return member.rank; });
  _header->SetActive(!_members.Items().IsEmpty());
  WriteIn(_header, "gangName", _data->gangName.Verbatim());
  WriteIn(_header, "leader", _data->gangLeaderName.Verbatim());
  const auto portrait = _header->FindDeep("badge")->Get<TextureWidget>();
  portrait->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, _data->gangLeaderIcon.Stored()));
  WriteIn(
      _header, "gangMember",
      fmt::format("{}  {}/{}", Localization::Get("BATTLE_GANG_MEMBERS"), _data->gangMembers, _data->gangMembersTop));
}

void PanelGangMember::OnItemClick(Ref<Object> row) {
  const FieldMember& member = _members.Of(row);
  if (IsMainPlayer(member)) return;
  // The id is copied, since `member` refers into the list and a new record may replace that before
  // the menu is answered.
  const auto kick = [this, id = member.roleId] { SendKick(id, {this, [this] { ClosePopup(this); }}); };
  ShowMemberMenu(member, row, {this, kick});
}

}  // namespace kx
