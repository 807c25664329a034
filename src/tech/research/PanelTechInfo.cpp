/*
 * Shows one technology with its prerequisites and study state, and starts or stops its study.
 * `Init` hides the tree and asks the server for a check; `OnCheckStudyTechRes` stores the state it
 * gets and redraws the page from it. `OnConfirm` and `CancelProject` send their command and ask
 * for a check right after, so the outcome shows only when the server tells it. While a study runs,
 * the end of its countdown schedules another check.
 */
#include "tech/research/PanelTechInfo.hpp"

#include "app/session/SocketWorker.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "engine/ui/meaning.hpp"
#include "tech/research/PanelTechLevelInfoItem.hpp"
#include "tech/research/PanelTechTree.hpp"
#include "tech/research/research_texts.hpp"
#include "ui/Request.hpp"

namespace kx {

/// Null for a state that clients don't know.
static const char* StatusKeyOf(TechState state) {
  using enum TechState;
  if (state == eOrangeOne || state == eOrangeAll) return "TechInfoview_Studied";
  if (state == eBlue) return "TechInfoview_Studying";
  return state == eGray || state == eGreen || state == eRed ? "TechInfoview_UnStudy" : nullptr;
}

COMPONENT(PanelTechInfo) {
  Bind<&Self::_ptliPre, &Self::_objContent, &Self::_lbNoNext, &Self::_objStart, &Self::_lbStart, &Self::_lbTimeLeft,
       &Self::_lbStatus, &Self::_objKnown, &Self::_lbStudy, &Self::_lbPreTechName, &Self::_lbMoney, &Self::_spTechIcon,
       &Self::OnStartClick, &Self::OnBack>(type);
}

void PanelTechInfo::Wake() {
  // Registered here and not in `Init`, which runs for each technology opened and would add the
  // listener again.
  SocketWorker::AddProtListener<ls::protocol::army::CheckStudyTechRes>(this, &Self::OnCheckStudyTechRes);
}

void PanelTechInfo::Init(Ref<PanelTechTree> tree, int32_t techId) {
  _contentTree = tree;
  _currTechId = techId;
  tree->GetObject().SetActive(false);
  GetObject().SetActive(true);
  // Hidden until the answer comes, so that the page doesn't show the technology opened before.
  _objContent->SetActive(false);
  _spTechIcon->SetSprite(TechnologyManager::IconOf(techId));
  SendCheckCurrStudyTechReq();
}

const TechInfo* PanelTechInfo::GetTechInfoByLevel(int32_t nodeId, int32_t level, bool isNext) {
  for (const auto& [id, row] : TechnologyManager::TechnologyConfig().techInfos) {
    // For level 3 this finds the row of level 4 or of level 2 in the same node; past either end of
    // the node the result is null.
    if (row.secondType == nodeId && row.level == level + (isNext ? 1 : -1)) return &row;
  }
  return nullptr;
}

void PanelTechInfo::SendCheckCurrStudyTechReq() {
  const TechInfo* row = TechnologyManager::FindLevel(_currTechId);
  if (!row) return;
  // Asks by node, and the answer names the level. If the check fails, the button is turned on
  // again, as `OnConfirm` and `CancelProject` had turned it off.
  Request<ls::protocol::army::CheckStudyTechReq, ls::protocol::army::CheckStudyTechRes>(
      this, {row->secondType}, {.isMasked = false, .isRepeated = true})
      .Else([this](int32_t) { _objStart->SetEnabled(true); });
}

void PanelTechInfo::CheckSoon() { CallLater(&Self::SendCheckCurrStudyTechReq, 1); }

void PanelTechInfo::OnCheckStudyTechRes(const Check& check) {
  const auto& study = check.curTechStudyState;
  const TechInfo *row = TechnologyManager::FindLevel(study.id), *asked = TechnologyManager::FindLevel(_currTechId);
  // Compares nodes and not ids, since the answer may name another level of the node than the one
  // asked for.
  if (row && asked && row->secondType != asked->secondType) return;  // of the page that he has left
  _objContent->SetActive(true);
  // The commands send this id, so it has to be the level that the server named last.
  _currTechId = study.id;
  if (!row) return;
  // Set before the calls below, which read it.
  _state = TechState(study.state);
  _ptliPre->SetData(*row, study.timeCost);
  _ptliPre->SetLabelsColor(*row, check);
  _lbMoney->SetText(std::to_string(PlayerManager::Instance()->MainPlayer()._money));
  ShowPrerequisites(*row);
  ShowStart(study);
  ShowStatus(*row);

  // This answer makes a check still waiting from `CheckSoon` needless, and the old countdown would
  // ask for one more at its end. Only a running study gets a new countdown.
  CancelCalls(&Self::SendCheckCurrStudyTechReq);
  Countdown::Stop(_lbTimeLeft);
  _lbTimeLeft->SetText("");
  if (_state != TechState::eBlue) return;
  Countdown::Start(_lbTimeLeft, study.timeLeft, {this, &Self::CheckSoon}, TimeLeftIn("TechInfoview_TimeLeft"));
}

void PanelTechInfo::ShowPrerequisites(const TechInfo& row) {
  std::string names;
  // The ids stand for levels, separated by "|". Unknown ones are skipped, and if no name is left
  // the whole block is hidden.
  for (const int32_t id : ParseNumbers(row.preRequisites.Stored(), "|")) {
    if (const TechInfo* needed = TechnologyManager::FindLevel(id)) names += needed->name.Get() + "\n";
  }
  _lbPreTechName->GetObject().Parent()->SetActive(!names.empty());
  _lbPreTechName->SetText(names);
  // Gray alone doesn't turn the names red; the tree must also show a prerequisite as unfinished.
  const bool isLacking = _state == TechState::eGray && LacksPrerequisite(row);
  _lbPreTechName->SetColor(isLacking ? UIManager::ColorRed() : UIManager::ColorWhite());
}

bool PanelTechInfo::LacksPrerequisite(const TechInfo& row) const {
  const TechSecondType* node = TechnologyManager::FindNode(row.secondType);
  if (!node || !_contentTree) return false;
  // Goes by the nodes in `preSecondType`, not by the level ids whose names are shown, because the
  // tree is asked about nodes. The first unfinished one settles it.
  for (const int32_t id : ParseNumbers(node->preSecondType.Stored(), "|")) {
    if (_contentTree->IsSecondNodeFinished(id)) continue;
    Log::Info("this tech {} has one or more preTech(id={}) that does't finish", row.name.Get(), id);
    return true;
  }
  return false;
}

void PanelTechInfo::ShowStart(const protocol::common::TechStudyState& study) {
  using enum TechState;
  // A study could start here but another is running: with `studyingId` 7, a green page gets a
  // disabled button and the text "TechInfoview_NoSequence". A blue page never waits, so its button
  // stays on to stop the study.
  const bool isOpen = _state == eGreen || _state == eRed, hasToWait = isOpen && study.studyingId > 0;
  _lbNoNext->SetActive(_state == eOrangeAll);
  _objStart->GetObject().SetActive(_state != eOrangeAll);
  _objStart->SetEnabled(_state != eGray && !hasToWait);
  StandFor(_objStart->GetObject(), study.id, study.state);  // at its end the next study takes its place
  _objStart->SetSkin(isOpen && !hasToWait ? "button.primary" : "button");
  _lbStart->SetKey(_state == eBlue ? "TechInfoview_StopStudying"
                   : hasToWait     ? "TechInfoview_NoSequence"
                                   : "TechInfoview_StartStudy");
}

void PanelTechInfo::ShowStatus(const TechInfo& row) {
  // A state without a key leaves the label as it was.
  if (const char* key = StatusKeyOf(_state)) WriteText(_lbStatus, "TechInfoview_Status", Localization::Get(key));
  // From the second level on the page begins with what the player has, and names the study below it.
  const bool isOwned = _state == TechState::eOrangeOne || _state == TechState::eOrangeAll;
  // With level 3 still to be studied, the page shows level 2 and `_lbStudy` names level 3. If no
  // lower level exists, the page stays with the row itself and both extra parts are hidden.
  const TechInfo* below = isOwned ? nullptr : GetTechInfoByLevel(row.secondType, row.level, false);
  if (below) _ptliPre->ShowLevel(*below);
  _objKnown->SetActive(below != nullptr);
  _lbStudy->GetObject().SetActive(below != nullptr);
  WriteText(_lbStudy, "RESEARCH_NEXT", row.name.Get(), row.description.Get());
}

void PanelTechInfo::OnStartClick() {
  // The same button starts and stops; the state from the last check decides which.
  if (_state != TechState::eBlue) return OnConfirm();
  AskToStopStudy({this, &Self::CancelProject});
}

void PanelTechInfo::OnConfirm() {
  SocketWorker::Send<ls::protocol::army::StudyTechReq>({_currTechId});
  _lbStart->SetKey("TechInfoview_StopStudying");
  _objStart->SetSkin("button");
  _objStart->SetEnabled(false);  // until the check says how it went
  SendCheckCurrStudyTechReq();
}

void PanelTechInfo::CancelProject() {
  SocketWorker::Send<ls::protocol::army::CancelCurTechReq>({_currTechId});
  // Off until `ShowStart` or a failed check turns it on again, so that the command isn't sent
  // twice.
  _objStart->SetEnabled(false);
  SendCheckCurrStudyTechReq();
}

void PanelTechInfo::OnBack() {
  // A check may still be answered after this. If another node is open by then,
  // `OnCheckStudyTechRes` drops the answer.
  GetObject().SetActive(false);
  _contentTree->GetObject().SetActive(true);
}

}  // namespace kx
