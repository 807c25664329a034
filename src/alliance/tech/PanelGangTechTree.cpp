/*
 * Shows the alliance's technologies as a grid of cards with connecting lines and keeps it in step
 * with the server. RefreshTree asks for the state, and OnLobbyGangTechInfoTreeRep stores the reply
 * in _data, arranges _nodes anew and has the scroll view fill its cells through SetCardContent.
 * The start, an upgrade of the centre, the end of a study and a change made in a technology's
 * window lead back to RefreshTree. While that window is open, refreshing is put off. The nodes
 * point into the configuration table and own nothing.
 */
#include "alliance/tech/PanelGangTechTree.hpp"

#include "alliance/GangSceneManager.hpp"
#include "alliance/tech/PanelGangTechInfo.hpp"
#include "app/Preference.hpp"
#include "base/clock.hpp"
#include "engine/draw/canvas.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

using namespace lobby::protocol::gang;

namespace {

constexpr int32_t TREE_ROWS = 3;
const Preference<float> TreePosition{"GANGTECH_TREE_POS"};

const auto& GangTechs() { return ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangTechinfo>(); }

/// Row 0 is the lowest.
std::vector<const GangTech*> ArrangeGangTechs() {
  // With three rows, a technology at posX 1 and posY 0 has columnEnd 6 and goes to index 5, the
  // bottom of the second column; posY 2 puts it at index 3, the top.
  std::vector<const GangTech*> places;
  for (const GangTech& tech : GangTechs()) {
    // A negative posX or a row outside the grid would give an index outside the column or the
    // vector.
    if (tech.posX < 0 || tech.posY < 0 || tech.posY >= TREE_ROWS) continue;
    const auto columnEnd = static_cast<size_t>((tech.posX + 1) * TREE_ROWS);
    // The table need not be sorted by column, so the vector grows when needed and does not shrink.
    // Places that no technology takes stay null.
    places.resize(std::max(places.size(), columnEnd));
    places[columnEnd - 1 - tech.posY] = &tech;
  }
  return places;
}

const char* BorderOfTech(const GangTechTree& tree, const GangTech& tech) {
  // The study under way is tested first, so its border wins over the others.
  if (IsUnderStudy(tree, tech)) return "tech_card_wait";
  if (tree.studiedTechs.Contains(tech.id)) return "tech_card_research";
  return HasPrerequisites(tree, tech) ? "tech_card_normal" : "tech_card_bg";
}

}  // namespace

COMPONENT(GangTechLinks) {}

void GangTechLinks::Draw(Canvas& canvas) const {
  constexpr float THICKNESS = 4, BEND = 34, APART = 20, HEAD = 9;
  constexpr Color OPEN{0.9f, 0.77f, 0.5f, 1}, CLOSED{0.36f, 0.43f, 0.46f, 1};
  // Coordinates start at the card's middle, so this is its left edge. For a card 200 wide it is
  // -100; a card whose middle is at x -300 then has its right edge at -200, where the line starts,
  // and the bend is at -134.
  const float edge = -GetObject().Parent()->Get<Widget>()->Width() / 2;  // of the card
  for (const Link& link : links) {
    const Color color = link.isStudied ? OPEN : CLOSED;
    // Lines from other rows arrive 20 above or below the middle, which keeps them apart from the
    // one that comes straight from the same row.
    const Vec2 tip{edge, link.from.y == 0 ? 0 : std::copysign(APART, link.from.y)};
    const float bend = edge - BEND;
    // Half a thickness beyond the bend fills the corner that the upright line would leave open.
    canvas.Line({link.from.x - edge, link.from.y}, {bend + THICKNESS / 2, link.from.y}, THICKNESS, color);
    if (link.from.y != 0) canvas.Line({bend, link.from.y}, {bend, tip.y}, THICKNESS, color);
    canvas.Line({bend - THICKNESS / 2, tip.y}, tip, THICKNESS, color);
    for (const float side : {-HEAD, HEAD}) canvas.Line(tip + Vec2{-HEAD, side}, tip, THICKNESS, color);
  }
}

COMPONENT(PanelGangTechTree) {
  Bind<&Self::_treeRoot, &Self::_lbTechPoint, &Self::_lbGold, &Self::OnCardClick, &Self::OnHelp, &Self::OnClose>(type);
}

void PanelGangTechTree::Wake() {
  SocketWorker::AddProtListener<LobbyGangTechInfoTreeRep>(this, &Self::OnLobbyGangTechInfoTreeRep);
  GangSceneManager::OnBuildingUpgrade.Add(this, &Self::OnBuildingUpgrade);
}

void PanelGangTechTree::Start() {
  RefreshTree();
  Tell<LobbySelfGangInfoReq>({});  // another member may just have brought the centre up
}

void PanelGangTechTree::OnBuildingUpgrade(const GangBuildingInfo& building) {
  if (building.type == LobbyGangBuild::TechCenter) RefreshTree();
}

void PanelGangTechTree::RefreshTree() {
  // The flag also tells OnInfoClosed that a refresh is waiting, so it need not wait for the next
  // try a second later.
  _delayRefresh = static_cast<bool>(_info);
  if (_delayRefresh) return CallLater(&Self::RefreshTree, 1);  // the back key closes that window without calling back
  Request<LobbyGangTechInfoTreeReq, LobbyGangTechInfoTreeRep>(
      this, {.gangId = GameLobbyManager::EnterBattleData.gangId}, {.isRepeated = true})
      .Else(FollowGangRefusal);
}

void PanelGangTechTree::OnLobbyGangTechInfoTreeRep(const GangTechTree& reply) {
  _data = reply;
  _lbTechPoint->SetText(std::to_string(reply.techPoints));
  _lbGold->SetText(GangGoldText(reply.gangGold));
  const auto secondsLeft = static_cast<float>(std::max<int64_t>(reply.studyingTech.leftTime, 0));
  // The end is kept rather than the time left, because cards are also filled later, while
  // scrolling. With 90 seconds left at clock 1000 the end is 1090, and a card filled at 1030
  // counts down from 60.
  _studyEnd = Clock::RealTime() + secondsLeft;
  // Drops calls planned earlier, so that replies in quick succession do not leave several
  // refreshes pending. The new one comes a second after the expected end.
  CancelCalls(&Self::RefreshTree);
  if (reply.studyingTech.valid) CallLater(&Self::RefreshTree, secondsLeft + 1);

  // _nodes must be replaced before Init, whose callback reads it. The old vector is empty just
  // before the first layout, so later replies leave the player's scroll position alone.
  const bool isFirst = std::exchange(_nodes, ArrangeGangTechs()).empty();
  _treeRoot->Init(
      {}, static_cast<int>(_nodes.size()), [this](Ref<Object> cell, int index) { SetCardContent(cell, _nodes[index]); },
      false);
  if (!isFirst || !TreePosition.IsSet()) return;
  const auto view = _treeRoot->DragPanel();
  // Move takes a distance: with -600 saved and the panel at 0, it moves by -600.
  view->Move({TreePosition - view->GetObject().Position().x, 0});
  view->Restrict(true);
}

/// The study may end earlier than by the calls' own time, which stands still while the machine sleeps.
void PanelGangTechTree::RefreshSoon() {
  // Replaces the refresh planned by the last reply, so that the two do not both ask.
  CancelCalls(&Self::RefreshTree);
  CallLater(&Self::RefreshTree, 1);
}

void PanelGangTechTree::SetCardContent(const Ref<Object>& cell, const GangTech* tech) {
  const auto card = cell->Find("Card");
  const auto facts = card->Below<GangTechFacts>(true);
  // A cell may have shown another technology before. Its countdown has to stop even when the place
  // is now empty, or it would go on writing into the label.
  Countdown::Stop(facts->TimeLabel());
  card->SetActive(tech != nullptr);
  if (!tech) return;
  facts->Show(_data, *tech);
  card->Get<SpriteWidget>()->SetSprite(BorderOfTech(_data, *tech));
  if (IsUnderStudy(_data, *tech)) {
    Countdown::Start(facts->TimeLabel(), _studyEnd - Clock::RealTime(), {this, &Self::RefreshSoon});
  }
  if (_data.studiedTechs.Contains(tech->id)) facts->TimeLabel()->SetText("--");
  SetCardLine(card, *tech);
}

void PanelGangTechTree::SetCardLine(const Ref<Object>& card, const GangTech& tech) const {
  const auto grid = _treeRoot->GetGrid();
  auto& links = card->Below<GangTechLinks>(true)->links;
  // The cell is used again, so the links of its former technology must go first.
  links.clear();
  for (const int32_t id : tech.Prerequisites()) {
    const GangTech* before = GangTechs().Get(id);
    if (!before) continue;
    // posY counts upwards but y runs down, hence the swapped terms. With cells of 300 by 120, a
    // card at column 0, row 2 seen from column 1, row 1 lies at (-300, -120): to the left and
    // above.
    const Vec2 from{static_cast<float>(before->posX - tech.posX) * grid->cellWidth,
                    static_cast<float>(tech.posY - before->posY) * grid->cellHeight};
    links.push_back({from, _data.studiedTechs.Contains(id)});
  }
}

void PanelGangTechTree::OnCardClick(Ref<Object> card) {
  // Empty places have their card switched off, so a clicked card has a technology behind it.
  const GangTech& tech = *_nodes.at(RowOf(card).value());
  const bool canStudy = CanStudy(_data, tech, GangSceneManager::GetBuildingLevel(LobbyGangBuild::TechCenter));
  const auto info = OpenPopup<PanelGangTechInfo>();
  info->Init(_data, tech, canStudy, IsUnderStudy(_data, tech), {this, &Self::OnInfoClosed});
  _info = info;
}

void PanelGangTechTree::OnInfoClosed(bool modified) {
  // Must come before RefreshTree, which would otherwise take the window for open and put itself
  // off again.
  _info = {};
  if (modified || _delayRefresh) RefreshTree();
}

void PanelGangTechTree::OnHelp() { UIManager::ShowInfo("HELP_GANG_TECH"); }

void PanelGangTechTree::OnClose() {
  // Before the first reply nothing is laid out, and saving then would overwrite the remembered
  // position with the initial one.
  if (!_nodes.empty()) TreePosition = _treeRoot->DragPanel()->GetObject().Position().x;
  ClosePopup(this);
}

}  // namespace kx
