/*
 * Keeps the last situation the server sent and shows it as three lists of alliances, one for each
 * relation, and a list of proposals and notices. RefreshPanel asks for the situation at the start,
 * on news and after each answer; OnSituation stores it, and ShowTab fills the view of the selected
 * tab from it. A click on an alliance leads through a menu and a confirmation to a request.
 * Answering a proposal changes the stored lists at once and then asks the server again, with
 * `_answered` keeping out replies that are older than the answer.
 */
#include "diplomacy/PanelWarNewsDiplomacy.hpp"

#include "alliance/widgets/PanelGangFlag.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "battlefield/hud/PanelOtherFunc.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/Localization.hpp"
#include "resources/client_settings.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/relation_colors.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using namespace ls::protocol::battlearrange;

constexpr auto HOSTILE = static_cast<int32_t>(DiplomacyType::Enemy),
               ALLIED = static_cast<int32_t>(DiplomacyType::Friend),
               NEUTRAL = static_cast<int32_t>(DiplomacyType::Neutral);
/// The tabs before it are those of the relations, in the order of their numbers.
constexpr int PROPOSALS_TAB = 3;

/// The keys of their names, by relation from 1.
constexpr const char* RELATION_TITLES[] = {"WarNews_Relationship_hostile", "WarNews_Relationship_alliance",
                                           "WarNews_Relationship_neutrality"};

/// Those that wait for an answer have no id.
auto IdentityOfProposal(const ForeignApplyBean& each) {
  // As the id can't tell waiting proposals apart, the type, alliance and relation do: one
  // alliance's proposals for two different relations remain two entries.
  return std::tuple(each.type, each.id, each.gangId, each.relationType);
}

int64_t OwnGangId() { return PlayerManager::Instance()->MainPlayer()._ganId; }

std::string LocalTimeText(int64_t time, std::string_view picture) {
  return FormatDate(Clock::ToLocal(FromUnixMilliseconds(time)), picture);
}

Ref<Label> LabelAt(const Ref<Object>& row, std::string_view path) { return row->Find(path)->Get<Label>(); }

}  // namespace

COMPONENT(PanelWarNewsDiplomacy) {
  Bind<&Self::_tabs, &Self::_scrollview, &Self::_scrollview_approve, &Self::_relationView, &Self::_approveView,
       &Self::_noRelations, &Self::_noProposals, &Self::_tip, &Self::_head, &Self::OnDiplomacyItemClick,
       &Self::OnBtnApproveHandle, &Self::OnBtnClose>(type);
}

void PanelWarNewsDiplomacy::Start() {
  if (!PlayerManager::Instance()) return;  // outside of battles there is nobody to ask
  _gangs.Bind(_scrollview, [this](const Ref<Object>& row, const Situation& gang) { FillRelation(row, gang); });
  _proposals.Bind(_scrollview_approve,
                  [this](const Ref<Object>& row, const Proposal& item) { FillProposal(row, item); });
  _tabs->onSelect.Add(this, &Self::OnTabClick);
  _head->SetKey(GameLobbyManager::IsInGangBattle() ? "WarNews_GangBadge" : "WarNews_Head");
  // Until the first reply arrives, the mark follows what the battle's HUD already knows;
  // ShowWhetherNew then sets it from the list itself.
  UpdateTip(PanelOtherFunc::Instance() && PanelOtherFunc::Instance()->HaveNewDip);
  SocketWorker::AddProtListener<LogicDipHaveNew>(this, &Self::OnNews);
  RefreshPanel();
}

/// What was asked before he last answered a proposal would bring it back.
void PanelWarNewsDiplomacy::RefreshPanel() {
  Request<LogicDipSituationReq, LogicDipSituationRep>(this, {}, {.isMasked = false, .isRepeated = true})
      .Then([this, answered = _answered](const Reply& reply) {
        // A request sent while `_answered` was 0 is dropped if a click has made it 1 in the
        // meantime. Nothing is lost, since that click sent a request of its own.
        if (answered == _answered) OnSituation(reply);
      });
}

void PanelWarNewsDiplomacy::OnSituation(const Reply& reply) {
  // The panel needs lists of its own, because OnBtnApproveHandle changes a relation in one and
  // removes entries from the other.
  _data = Reply{reply.right, reply.dipSituationList.Copy(), reply.foreignApplyList.Copy()};
  // Called here as well because ShowTab reaches it only on the proposals tab, and the mark must be
  // right on the others too.
  ShowWhetherNew();
  ShowTab();
}

void PanelWarNewsDiplomacy::OnTabClick(int) {
  _gangs.Show({});  // so that it begins at the top
  _proposals.Show({});
  ShowTab();
}

void PanelWarNewsDiplomacy::ShowTab() {
  if (!_data) return;
  // With no tab selected the first one counts. Tabs start at 0 and relations at 1, so tab 0 lists
  // relation 1, the hostile alliances.
  const int tab = std::max(0, _tabs->Selected());
  _relationView->SetActive(tab != PROPOSALS_TAB);
  _approveView->SetActive(tab == PROPOSALS_TAB);
  tab == PROPOSALS_TAB ? UpdateDiplomacyApprovePanel() : ShowRelations(tab + 1);
}

void PanelWarNewsDiplomacy::OnBtnClose() { UIManager::RemovePopupPanel(&GetObject()); }

// The other alliances.

void PanelWarNewsDiplomacy::ShowRelations(int32_t relation) {
  // Filtering works on a copy; otherwise the first tab shown would remove the alliances of the
  // other relations from `_data`.
  List<Situation> gangs = _data->dipSituationList.Copy();
  gangs.RemoveIf([&](const Situation& gang) { return gang.relationType != relation; });
  _gangs.Update(gangs, [](const Situation& gang) { return ToLower(gang.name.Stored()); });
  _noRelations->SetActive(gangs.IsEmpty());
}

void PanelWarNewsDiplomacy::FillRelation(const Ref<Object>& row, const Situation& gang) const {
  LabelAt(row, "lbl_id")->SetText(std::to_string(*RowOf(row) + 1));
  row->Find("spr_head_gang")->Get<TextureWidget>()->SetTexture(PanelGangFlag::BadgePicture(gang.gangIcon.Stored()));
  LabelAt(row, "lbl_gangName")->SetText(gang.name.Verbatim());
  LabelAt(row, "lbl_leaderName")->SetText(gang.leader.Verbatim());
  LabelAt(row, "lbl_member")->SetText(Format("{0}/{1}", gang.num, gang.limitNum));
  LabelAt(row, "lbl_diplomacy")->SetText(Localization::Get(RELATION_TITLES[gang.relationType - 1]));
  LabelAt(row, "lbl_diplomacy")->SetColor(relation_colors::TEXT[static_cast<DiplomacyType>(gang.relationType)]);
}

void PanelWarNewsDiplomacy::OnDiplomacyItemClick(Ref<Object> row) {
  if (!_data->right) return;
  // The copy goes through the menu and the confirmation, so RequestChangeDiplomacy can compare
  // what the player saw at his click with what holds by then.
  const Situation gang = _gangs.Of(row);
  std::vector<int32_t> relations = {HOSTILE, ALLIED, NEUTRAL};
  // The menu offers the two relations that don't hold yet. `keys` is built in the order of
  // `relations`, so the chosen index fits both: for an ally (2) they are {1, 3}, and index 1 means
  // neutral.
  std::erase(relations, gang.relationType);
  std::vector<std::string> keys;
  for (const int32_t relation : relations) keys.push_back("WarNews_ChangeDiplomacy_" + std::to_string(relation));
  UIManager::ShowCommonPopUpMenu(
      row->ToWorld({}), keys, {this, [this, gang, relations](int index) { OnMenuCallback(gang, relations[index]); }});
}

void PanelWarNewsDiplomacy::OnMenuCallback(const Situation& gang, int32_t relation) {
  UIManager::Confirm({.text = Format(GetDipMsg(gang.relationType, relation, "Send"), gang.name.Verbatim()),
                      .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                     {this, [this, gang, relation] { RequestChangeDiplomacy(gang, relation); }});
}

/// Where they stand otherwise by now, the same request would do something else, so he is asked again.
void PanelWarNewsDiplomacy::RequestChangeDiplomacy(const Situation& gang, int32_t relation) {
  const Situation* now = std::ranges::find(_data->dipSituationList, gang.gangId, &Situation::gangId);
  const bool isKnown = now != _data->dipSituationList.end();
  // Say he clicked on an ally (2) to make it neutral (3). If it is hostile (1) by now, he is asked
  // again with the new wording. If it is still 2, already 3 or gone from the list, the request is
  // sent.
  if (isKnown && now->relationType != gang.relationType && now->relationType != relation)
    return OnMenuCallback(*now, relation);
  Request<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(
      this, {.selfGangId = OwnGangId(), .gangId = gang.gangId, .relationType = relation}, {.isMasked = false})
      .Then([former = gang.relationType, relation](const auto&) {
        // The message is chosen by the relation he confirmed, even if the list has changed since.
        ShowMessage_ChangeDiplogmacy(former, relation, true);
      });
}

// Proposals and notices.

void PanelWarNewsDiplomacy::UpdateDiplomacyApprovePanel() {
  ShowWhetherNew();
  _noProposals->SetActive(_data->foreignApplyList.IsEmpty());
  _proposals.UpdateBelow(_data->foreignApplyList, IdentityOfProposal);
}

void PanelWarNewsDiplomacy::ShowWhetherNew() {
  // Notices count as well as proposals, so the mark stays until both kinds are gone from the list.
  const bool hasAny = !_data->foreignApplyList.IsEmpty();
  _haveNewDip(hasAny);
  UpdateTip(hasAny);
}

void PanelWarNewsDiplomacy::FillProposal(const Ref<Object>& row, const Proposal& proposal) const {
  const bool isQuestion = proposal.type == OPERRATIONTYPE, isWar = proposal.relationType == HOSTILE;
  StandFor(*row, proposal.type, proposal.id, proposal.gangId, proposal.relationType);
  // For a war the detail is the local time at which it begins. Both numbers are in milliseconds: a
  // declaration at 14:00 with a delay of 3600000 gives "15:00". Otherwise it is the yes or no of
  // the answer.
  const std::string detail = isWar ? LocalTimeText(proposal.time + proposal.delay, "HH:mm")
                                   : Localization::Get(proposal.result ? "WarNews_MsgBox_Yes" : "WarNews_MsgBox_No");
  const std::string wording = GetDipMsg(proposal.originalType, proposal.relationType, isQuestion ? "Req" : "Res");
  LabelAt(row, "text/lbl_msg")->SetText(Format(wording, proposal.name.Verbatim(), detail));
  LabelAt(row, "text/lbl_time")->SetText(LocalTimeText(proposal.time, "yyyy-MM-dd  HH:mm"));
  LabelAt(row, "btn_yes/Label")->SetKey(proposal.type == READTYPE ? "MsgBox_OK" : "WarNews_MsgBox_Yes");
  // A question has both buttons and a notice only this one, labelled as OK. An entry about war has
  // neither, and nor has any entry when `right` isn't set.
  row->Find("btn_yes")->SetActive(_data->right && !isWar);
  row->Find("btn_no")->SetActive(_data->right && !isWar && isQuestion);
}

void PanelWarNewsDiplomacy::OnBtnApproveHandle(Ref<Object> button) {
  // A copy, since the entry is still needed for comparison while RemoveIf changes the list.
  const Proposal proposal = _proposals.Of(button);
  if (proposal.type == OPERRATIONTYPE) {
    // The two buttons share this handler and are told apart by their object names, so renaming
    // "btn_yes" in the layout would turn every acceptance into a refusal.
    const bool isAccepted = button->name == "btn_yes";
    Tell<LogicDipRelationChangeConfirmReq>({OwnGangId(), proposal.gangId, proposal.relationType, isAccepted});
    Situation* gang = std::ranges::find(_data->dipSituationList, proposal.gangId, &Situation::gangId);
    // Enters the accepted relation at once, so that the relation tabs show it before the server's
    // next reply.
    if (isAccepted && gang != _data->dipSituationList.end()) gang->relationType = proposal.relationType;
  }
  // Questions and notices alike are deleted on the server; for a question this follows the answer.
  RequestRemoveApproveItem(proposal);
  _data->foreignApplyList.RemoveIf(
      [&](const Proposal& each) { return IdentityOfProposal(each) == IdentityOfProposal(proposal); });
  // Has to rise before RefreshPanel captures it. Raised afterwards, it would make the panel drop
  // the very reply it asks for here.
  ++_answered;
  UpdateDiplomacyApprovePanel();
  RefreshPanel();  // another officer may have answered it
}

void PanelWarNewsDiplomacy::RequestRemoveApproveItem(const Proposal& proposal) {
  Tell<LogicDipRelationDel>({OwnGangId(), {{proposal.id, proposal.type, proposal.gangId}}});
}

// Wording.

std::string PanelWarNewsDiplomacy::GetDipMsg(int32_t srcDip, int32_t destDip, std::string_view type) {
  // Changes to hostile or allied share one wording for both possible origins, while a change to
  // neutral has one for each. So 2 to 1 and 3 to 1 both use "Msg_23_1", but 1 to 3 uses "Msg_1_3"
  // and 2 to 3 "Msg_2_3". Each key needs its text for every `type` in use.
  const std::string from = destDip == HOSTILE ? "23" : destDip == ALLIED ? "13" : std::to_string(srcDip);
  return Localization::Get(Format("WarNews_ChangeDiplomacy_Msg_{0}_{1}_{2}", from, destDip, std::string(type)));
}

std::string PanelWarNewsDiplomacy::HostileDelay(bool gangDip) {
  constexpr double USUAL_MINUTES = 60;
  const char* const setting = gangDip ? "eHostileDelay_Gang" : "eHostileDelay_Personal";
  // The setting is in minutes and the parser gets seconds: the usual 60 become 3600.
  return UtilityTools::TimeParseToDayOrHourOrMinute(static_cast<int64_t>(60 * ClientNumber(setting, USUAL_MINUTES)));
}

void PanelWarNewsDiplomacy::ShowMessage_ChangeDiplogmacy(int32_t srcDip, int32_t destDip, bool gangDip) {
  // Any change to allied, and one from hostile to neutral, is reported as sent. From allied to
  // neutral has its own text, and a change to hostile names the delay before the war. From neutral
  // to neutral matches no branch and shows nothing.
  if (destDip == ALLIED || (srcDip == HOSTILE && destDip == NEUTRAL)) {
    UIManager::ShowErrorMessage(Localization::Get("WarNews_ChangeDiplomacy_Tip_Sent"), true);
  } else if (srcDip == ALLIED && destDip == NEUTRAL) {
    UIManager::ShowErrorMessage(Localization::Get("WarNews_ChangeDiplomacy_Tip_Neutrality"), true);
  } else if (destDip == HOSTILE) {
    const std::string words = Localization::Get("WarNews_ChangeDiplomacy_Tip_Hostile");
    UIManager::ShowErrorMessage(Format(words, HostileDelay(gangDip)), true);
  }
}

}  // namespace kx
