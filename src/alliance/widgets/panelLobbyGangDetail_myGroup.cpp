/*
 * Shows one alliance's record in a summary panel. `SetData` is the way in: it decides which parts
 * are visible, fills the head of the panel and passes the same record on to `ShowFacts` and
 * `ShowHonours`, and its notice to `SetNoticeData`. The last can also be called alone, which
 * changes the notice and its length and leaves the rest as it was.
 */
#include "alliance/widgets/panelLobbyGangDetail_myGroup.hpp"

#include "alliance/UIGangFlag.hpp"
#include "alliance/widgets/GangFacts.hpp"
#include "alliance/widgets/PanelGangMessageBox.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "resources/Localization.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

// Places count from 1, so 0 and negative ones become "--", while 7 becomes "7".
std::string PlaceOrDashes(int32_t place) { return place < 1 ? "--" : std::to_string(place); }

}  // namespace

COMPONENT(panelLobbyGangDetail_myGroup) {
  Bind<&Self::_flag, &Self::_static_1, &Self::_static_2, &Self::_static_3, &Self::_noHonours, &Self::_facts,
       &Self::_noticeObj, &Self::_editNotice, &Self::_editBadge, &Self::_goldlabel, &Self::_silverlabel,
       &Self::_copperlabel, &Self::_lbGangName, &Self::_lbGangId, &Self::_gangPoints, &Self::_GangLevel, &Self::_lbExp,
       &Self::_lbChampionNum, &Self::_lbTopNum, &Self::_lbJoinNum, &Self::_lbBestRanking, &Self::_lbTotalJoinNum,
       &Self::_lbBackRanking, &Self::_lbGangNoticeWordNum, &Self::_lbGangNoticeContext, &Self::_gangSilder,
       &Self::WriteNotice, &Self::modificationGangInfo>(type);
}

void panelLobbyGangDetail_myGroup::SetData(const GangRecord& data) {
  _noticeObj->SetActive(data.myGang);
  // Besides membership, each edit button needs its callback at this moment; one set later shows no
  // button until the next `SetData`. The handlers call their callbacks without checking, so the
  // hidden button is what keeps an empty one from being called.
  _editNotice->SetActive(data.myGang && OnClickWriteNotice);
  _editBadge->SetActive(data.myGang && OnClickmodificationGangInfo);
  _flag->UpdateView(data.gangFlagBean, false);
  _lbGangName->SetText(data.name.Verbatim());
  _lbGangId->SetText(std::to_string(data.seqId));
  _gangPoints->SetText(fmt::format("{}/{}", data.accountGangScore, data.upLevelGangScore));
  _GangLevel->SetText(std::to_string(data.level));
  _lbExp->SetText(fmt::format("{}/{}", data.gangLevelCurExp, data.gangLevelMaxExp));
  _gangSilder->SetValue(ShareOf(data.gangLevelCurExp, data.gangLevelMaxExp));
  ShowFacts(data);
  ShowHonours(data);
  SetNoticeData(data.notice.Stored());
}

void panelLobbyGangDetail_myGroup::ShowFacts(const GangRecord& data) {
  _facts->Show(
      {{"panelLobbyGangDetail_juntuanzhang", data.leaderName.Verbatim()},
       {"panelLobbyGangDetail_juntuanpaiming", PlaceOrDashes(data.ranking)},
       {"panelLobbyGangDetail_juntuanchengyuan", MemberCountText(data.memberCnt, data.memberLimit)},
       {"panelLobbyGangDetail_chenglishijian", FormatDate(UtilityTools::UtcToServerTime(data.buildTime), "yyyy-MM-dd")},
       {"panelLobbyGangDetail_conquerNum", Format(Localization::Get("Count"), data.conquerNum)}});
}

void panelLobbyGangDetail_myGroup::ShowHonours(const GangRecord& data) {
  _goldlabel->SetText(fmt::format("x{}", data.championNum));
  _silverlabel->SetText(fmt::format("x{}", data.senondPlaceNum));
  _copperlabel->SetText(fmt::format("x{}", data.thirdPlaceNum));
  _lbTotalJoinNum->SetText(std::to_string(data.enterBattleCount));
  _lbBestRanking->SetText(PlaceOrDashes(data.historyRank));
  _lbBackRanking->SetText(PlaceOrDashes(data.lastRank));
  _lbChampionNum->SetText(std::to_string(data.winNum));
  _lbTopNum->SetText(std::to_string(data.top6Num));
  _lbJoinNum->SetText(std::to_string(data.leagueNum));
  // The three marks go by their own counts, not by the medals above. With 0 wins, 2 for `top6Num`
  // and 5 for `leagueNum`, the first is hidden and the other two are shown.
  _static_1->SetActive(data.winNum > 0);
  _static_2->SetActive(data.top6Num > 0);
  _static_3->SetActive(data.leagueNum > 0);
  // The exact opposite of the three conditions above, so this appears just when none of the marks
  // does.
  _noHonours->SetActive(data.winNum <= 0 && data.top6Num <= 0 && data.leagueNum <= 0);
}

void panelLobbyGangDetail_myGroup::SetNoticeData(const std::string& sNotice) {
  // The length is that of the notice itself, so an empty one counts as 0 although a placeholder is
  // shown for it.
  _lbGangNoticeWordNum->SetText(
      fmt::format("{}/{}", ForbidenPhaseManager::LenStr(sNotice), PanelGangMessageBox::LONGEST_NOTICE));
  _lbGangNoticeContext->SetText(sNotice.empty() ? Localization::Get("GANG_NO_NOTICE") : Verbatim(sNotice));
  // Set in both cases, so that a notice written after an empty one loses the half transparency of
  // the placeholder.
  _lbGangNoticeContext->SetAlpha(sNotice.empty() ? 0.5f : 1);
}

}  // namespace kx
