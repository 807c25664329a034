/*
 * Shows one alliance's record with its members, for the player's own alliance or another one. The
 * longer SetData also takes the callbacks for taps and for editing the notice, then hands over to
 * the shorter one, which does the drawing. The record is kept as a copy because the row filler
 * needs more than the member: whose alliance it is and how long members have been offline.
 */
#include "alliance/field/panelGangDetail_battle.hpp"

#include "alliance/UIGangFlag.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(panelGangDetail_battle) {
  Bind<&Self::_leftObj, &Self::_noticeObj, &Self::_editButton, &Self::_flag, &Self::_badge, &Self::_lbGangName,
       &Self::_lbmyName, &Self::_lbmember, &Self::_lbGangMember, &Self::_lbrank, &Self::_lbNotice, &Self::_grid,
       &Self::OnItemClick, &Self::OnEditNotice>(type);
}

void panelGangDetail_battle::Wake() {
  _members.Bind(_grid, [this](const Ref<Object>& row, const FieldMember& member) { FillMember(row, member); });
}

// The callbacks are stored before drawing. The shorter SetData leaves them, the left part and the
// edit button as they are.
void panelGangDetail_battle::SetData(const FieldGangRecord& data, MemberAction clickItem, Callback<> editNotice) {
  SetLeftVisible(true);
  ClickItem = std::move(clickItem);
  _editNotice = std::move(editNotice);
  _editButton->SetActive(true);
  SetData(data);
}

void panelGangDetail_battle::SetData(const FieldGangRecord& data) {
  // Must come before the members are updated, since FillMember reads `_data` and would otherwise
  // judge presence by the previous record.
  _data = data;
  _noticeObj->SetActive(data.myGang);
  _flag->UpdateView({.gangIcon = data.gangIcon, .scoreLevel = data.gangScoreLevevl}, false);
  _lbGangName->SetText(data.gangName.Verbatim());
  _lbmyName->SetText(data.gangLeaderName.Verbatim());
  _badge->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, data.gangLeaderIcon.Stored()));
  _lbNotice->SetText(data.announcement.IsEmpty() ? Localization::Get("FIELD_GANG_NO_NOTICE")
                                                 : data.announcement.Verbatim());
  _lbmember->SetText(MemberCountText(data.gangMembers, data.gangMembersTop));
  _lbGangMember->SetText(MemberCountText(data.lobbyGangMembers, data.lobbyGangMembersTop));
  _lbrank->SetText(data.ranking < 0 ? "--" : std::to_string(data.ranking));
  _members.Update(data.gangMemberList, [](const FieldMember& member) {
    // False sorts before true, so members with cities come first, then those without, then those
    // who quit, each group by rank. Rank 9 with two cities stands above rank 1 with none, and a
    // member who quit stands below both.
    return std::tuple(member.isQuit, member.cityNum == 0, member.rank);
  });
}

void panelGangDetail_battle::FillMember(const Ref<Object>& row, const FieldMember& member) const {
  const std::string grey = member.isQuit ? "[CCCCCC]" : "";
  // Presence is told only for the player's own alliance; for others the column shows dashes in
  // grey.
  const std::string presence =
      _data.myGang ? PresenceText(member.isOnline, _data.offLineTimes.Find(member.roleId)) : "--";
  ShowFieldMember(row, member);
  WriteIn(row, "lb1", grey + member.name.Verbatim());
  WriteIn(row, "lb5", grey + Localization::Get(fmt::format("BATTLE_POSITION_{}", member.position)));
  WriteIn(row, "lb8", grey + std::to_string(member.battleLevel));
  WriteIn(row, "lb4", grey + std::to_string(member.battleScore));
  WriteIn(row, "lb6", grey + presence)
      ->SetColor(_data.myGang && member.isOnline ? UIManager::ColorGreen() : Color{0.6f, 0.6f, 0.6f, 1});
  const auto state = row->FindDeep("spr_state");
  // The icon appears for either condition, and having quit takes precedence over having no city.
  state->SetActive(member.isQuit || member.cityNum == 0);
  state->Get<SpriteWidget>()->SetSprite(member.isQuit ? "icon_surrend" : "icon_no_city");
}

}  // namespace kx
