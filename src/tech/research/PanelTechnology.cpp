/*
 * Shows the research overview and leads from it to the trees. Shown hides the content and asks the
 * server; OnTechOverViewRes fills in aspects, era and project and makes the content visible. The
 * countdowns of the era and the project both end in RequestSoon, which asks anew. A tree is
 * reached through a tab or as a popup of its own, and both ways must set PanelTechTree's aspect
 * before the tree appears.
 */
#include "tech/research/PanelTechnology.hpp"

#include "app/session/SocketWorker.hpp"
#include "tech/research/PanelTechTree.hpp"
#include "tech/research/TechnologyManager.hpp"
#include "tech/research/research_texts.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelTechnology) {
  Bind<&Self::_content, &Self::_contentTree, &Self::_contentInfo, &Self::_aspectPrototype, &Self::_aspectBtPrototype,
       &Self::_projectNow, &Self::_projectNone, &Self::_lbStart, &Self::_lbEnd, &Self::_lbProgress, &Self::_lbLevel,
       &Self::_lbFunds, &Self::_lbMan, &Self::_lbEfficiency, &Self::_projectName, &Self::_projectPoints,
       &Self::_projectTotalPoints, &Self::_projectAge, &Self::_projectTimeLeft, &Self::_projectDiff,
       &Self::_projectIcon, &Self::OnToggleCatalog, &Self::OnAspect, &Self::OnCancelProject, &Self::OnClose>(type);
}

void PanelTechnology::Open() { OpenPopup<PanelTechnology>(); }

void PanelTechnology::Close() {
  if (_panel) _panel->OnClose();
}

void PanelTechnology::Restore() {
  if (_panel) UIManager::RestorePopupPanel(&_panel->GetObject());
}

void PanelTechnology::Wake() {
  // Lets the static Close and Restore reach the window; before the first Wake they do nothing.
  _panel = this;
  SocketWorker::AddProtListener<ls::protocol::army::TechOverViewRes>(this, &Self::OnTechOverViewRes);
}

void PanelTechnology::Shown() {
  _content->SetActive(false);
  RequestOverview();
}

void PanelTechnology::RequestOverview() {
  // Two countdowns can lead here, so a call that still waits is dropped in favour of this request.
  CancelCalls(&Self::RequestOverview);
  Request<ls::protocol::army::TechOverViewReq, ls::protocol::army::TechOverViewRes>(
      this, {}, {.isMasked = false, .isRepeated = true});
}

// The delay gives the server time to move on; asked at the very end, it could still answer with
// the old state.
void PanelTechnology::RequestSoon() { CallLater(&Self::RequestOverview, 1); }

void PanelTechnology::OnTechOverViewRes(const Overview& overview) {
  // An answer that arrives while a tree's tab is open must not bring the overview back beside it.
  if (!IsEnabled()) return;
  _content->SetActive(true);
  ShowAspects(overview.techPoints);
  ShowEra(overview.techStudyBean);
  ShowProject(overview.curTechStudyState);
}

void PanelTechnology::ShowAspects(const Map<int32_t, int32_t>& techPoints) {
  const auto& rows = TechnologyManager::TechnologyConfig().firstTechTypes;
  int32_t total = 0;
  _aspects.clear();
  for (const auto& [id, points] : techPoints) {
    if (!rows.Contains(id)) {
      Log::Error("No first tech of id {}!", id);
      // An unknown aspect is left out of the total as well as of the rows.
      continue;
    }
    _aspects.push_back(id);
    total += points;
  }
  // Rows and tabs are filled in this order, so the index of a clicked one finds its aspect: with
  // aspects 1, 2 and 4, index 2 means aspect 4.
  std::ranges::sort(_aspects);
  WriteText(_projectTotalPoints, "TechInfoview_Total_Point", total);
  FillRows(_aspectPrototype->Parent(), _aspectPrototype, _aspects, [&](const Ref<Object>& line, int32_t id) {
    line->Find("Name")->Get<Label>()->SetText(rows.At(id).name);
    WriteText(line->Find("Points")->Get<Label>(), "TechOverview_ProjectPt", techPoints.At(id));
  });
  FillRows(_aspectBtPrototype->Parent(), _aspectBtPrototype, _aspects,
           [&](const Ref<Object>& tab, int32_t id) { tab->Find("Label")->Get<Label>()->SetText(rows.At(id).name); });
}

void PanelTechnology::ShowEra(const protocol::common::TechStudyBean& era) {
  WriteText(_lbStart, "TechOverview_Year", era.curYear);
  WriteText(_lbEnd, "TechOverview_Year", era.nextYear);
  WriteText(_lbLevel, "TechOverview_Age", era.curYear);
  WriteText(_lbFunds, "TechOverview_Funds", era.consumeMoney);
  WriteText(_lbMan, "TechOverview_Man", era.peopleUsed, era.peopleNeed);
  // A share turned into percent: 0.85 becomes 85.
  WriteText(_lbEfficiency, "TechOverview_Efficiency", era.efficiency * 100);
  Countdown::Start(_lbProgress, era.timeLeft, {this, &Self::RequestSoon}, TimeLeftIn("TechOverview_TimeLeft"));
}

void PanelTechnology::ShowProject(const protocol::common::TechStudyState& project) {
  const TechInfo* row = TechnologyManager::FindLevel(project.id);
  _projectId = project.id;
  // Comes before the early return, so that a project that is gone doesn't leave its countdown
  // running.
  Countdown::Stop(_projectTimeLeft);
  _projectNow->SetActive(row != nullptr);
  _projectNone->SetActive(!row);
  if (!row) return;
  _projectName->SetText(row->name);
  _projectIcon->SetSprite(TechnologyManager::IconOf(row->id));
  WriteText(_projectPoints, "TechOverview_ProjectPt", row->techScore);
  WriteText(_projectAge, "TechInfoview_Age", row->historicalYear);
  WriteText(_projectDiff, "TechInfoview_Diff", row->difficulty);
  Countdown::Start(_projectTimeLeft, project.timeLeft, {this, &Self::RequestSoon},
                   TimeLeftIn("TechOverview_ProjectTimeleft"));
}

void PanelTechnology::OnToggleCatalog() {
  const Ref<Toggle> tab = Toggle::Current();
  // A tab that is off is passed over; the one switched on does the work.
  if (!tab || !tab->IsOn()) return;
  // Empty for the overview's own tab, which enables the component again and opens no tree.
  const std::optional<size_t> aspect = RowOf(&tab->GetObject());
  _contentInfo->SetActive(false);
  _contentTree->SetActive(false);
  SetEnabled(!aspect);
  if (!aspect) return;
  _content->SetActive(false);
  // Set before the tree is activated, since its Shown reads the aspect.
  PanelTechTree::CurrentAspectId(_aspects.at(*aspect));
  _contentTree->SetActive(true);
}

void PanelTechnology::OnAspect(Ref<Object> button) {
  PanelTechTree::CurrentAspectId(_aspects.at(RowOf(button).value()));
  UIManager::CollapsPopupPanel(&GetObject());
  OpenPopup("panelTechTree");
}

void PanelTechnology::OnCancelProject() { AskToStopStudy({this, &Self::OnConfirm}); }

void PanelTechnology::OnConfirm() {
  // The id goes out first, since ShowProject overwrites _projectId. The project is replaced at
  // once, without waiting, and the new request then brings what the server holds.
  SocketWorker::Send<ls::protocol::army::CancelCurTechReq>({_projectId});
  ShowProject({});
  RequestOverview();
}

void PanelTechnology::OnClose() { ClosePopup(this); }

}  // namespace kx
