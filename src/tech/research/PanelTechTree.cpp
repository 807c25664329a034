/*
 * Draws a technology tree from the config tables and the states that the server reports. Shown
 * asks for the tree, OnTechTreeRes rebuilds it from nothing with an answer it accepts, and a
 * running study schedules the next request for its end. Pieces are copies of prototypes placed
 * around _origin, which must therefore be set before the first is drawn. A node's object name
 * carries its level id to the click handler, and _secondStateMap keeps the drawn states for
 * IsSecondNodeFinished.
 */
#include "tech/research/PanelTechTree.hpp"

#include "app/session/SocketWorker.hpp"
#include "tech/research/PanelTechInfo.hpp"
#include "tech/research/PanelTechnology.hpp"
#include "tech/research/research_texts.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

constexpr float GRID_WIDTH = 300, GRID_HEIGHT = 120;
constexpr float NODE_WIDTH = 120;  ///< from its middle to its side
constexpr float END_LEN = 30;      ///< of a link's last stretch

Vec3 CellOf(const TechSecondType& node) { return {node.posX * GRID_WIDTH, node.posY * GRID_HEIGHT, 0}; }

// The middle between the outermost cells, not the mean of the nodes: columns 0, 1 and 4 give (0 +
// 1200) / 2 = 600.
Vec3 MiddleOf(const std::vector<const TechSecondType*>& nodes) {
  if (nodes.empty()) return {};
  const auto [left, right] = std::ranges::minmax(nodes, {}, &TechSecondType::posX);
  const auto [bottom, top] = std::ranges::minmax(nodes, {}, &TechSecondType::posY);
  return {(CellOf(*left).x + CellOf(*right).x) / 2, (CellOf(*bottom).y + CellOf(*top).y) / 2, 0};
}

/// The level that the server names; for a node that it left out, the first. Null when the tables lack it.
const TechInfo* LevelToShow(const TechSecondType& node, const protocol::common::TechStudyState* told) {
  // The told id is that of a level, not of the node. One that the table lacks gives null rather
  // than the first level.
  if (told) {
    const TechInfo* row = TechnologyManager::FindLevel(told->id);
    if (!row) Log::Error("Tech tree Cant found current project of SecondType {}", told->id);
    return row;
  }
  const auto& firstLevels = TechnologyManager::DefaultNodes();
  if (firstLevels.contains(node.id)) return &firstLevels.at(node.id);
  Log::Error("Tech tree Cant found default project of SecondType {}", node.id);
  return nullptr;
}

int32_t CountLevels(const TechSecondType& node) {
  int32_t count = 0;
  for (const auto& [id, row] : TechnologyManager::TechnologyConfig().techInfos) count += row.secondType == node.id;
  return count;
}

}  // namespace

COMPONENT(PanelTechTree) {
  Bind<&Self::_content, &Self::_treePanel, &Self::_treeLF, &Self::_protoNode, &Self::_protoLine, &Self::_protoArrow,
       &Self::OnTreeNodeClick, &Self::OnBack, &Self::_title>(type);
}

void PanelTechTree::Wake() {
  SocketWorker::AddProtListener<ls::protocol::army::TechTreeRes>(this, &Self::OnTechTreeRes);
}

void PanelTechTree::Shown() {
  const auto* aspect = TechnologyManager::TechnologyConfig().firstTechTypes.Find(_aspectId);
  if (aspect) _title->SetText(aspect->name);
  // Stays hidden until an answer comes; OnTechTreeRes takes the hidden state as the sign of a
  // first drawing.
  _content->SetActive(false);
  RequestTree();
}

void PanelTechTree::RequestTree() {
  // Drops the call that DrawNode may have left waiting, so that asking earlier doesn't lead to a
  // second request later.
  CancelCalls(&Self::RequestTree);
  Request<ls::protocol::army::TechTreeReq, ls::protocol::army::TechTreeRes>(this, {_aspectId},
                                                                            {.isMasked = false, .isRepeated = true});
}

void PanelTechTree::OnTechTreeRes(const Tree& tree) {
  // A node that the tables lack doesn't count as another field's, and an empty answer passes too.
  const auto isOfOther = [this](const auto& entry) {
    const TechSecondType* node = TechnologyManager::FindNode(entry.first);
    return node && node->firstType != _aspectId;
  };
  if (std::ranges::any_of(tree.owedTechTree, isOfOther)) return;  // the player has gone on to another field
  const bool isFirst = !_content->IsActiveSelf();
  _content->SetActive(true);
  for (const auto& piece : _treeLF->Children()) piece->Destroy();
  std::vector<const TechSecondType*> nodes;
  for (const auto& [id, node] : TechnologyManager::TechnologyConfig().secondTechTypes) {
    if (node.firstType == _aspectId) nodes.push_back(&node);
  }
  // Shifts the middle to 0,0: a middle at 600,120 makes the origin -600,-120.
  _origin = Vec3() - MiddleOf(nodes);
  for (const TechSecondType* node : nodes) {
    DrawNode(*node, tree.owedTechTree.Find(node->id));
    DrawLinks(*node);
  }
  if (isFirst) _treePanel->ResetPosition();  // the end of a study brings the next ones
}

Ref<Object> PanelTechTree::AddPiece(const Ref<Object>& original, const Vec3& place) {
  const auto piece = Object::Copy(original, _treeLF);
  piece->SetActive(true);
  piece->SetPosition(_origin + place);
  return piece;
}

void PanelTechTree::DrawNode(const TechSecondType& node, const protocol::common::TechStudyState* told) {
  using enum TechState;
  const auto view = AddPiece(_protoNode, CellOf(node));
  const TechInfo* row = LevelToShow(node, told);
  if (!row) return;
  // States are written over, not cleared, so nodes of trees drawn earlier stay in the map. A node
  // without a row has returned above and keeps its former entry, if it had one.
  const TechState state = _secondStateMap[node.id] = told ? TechState(told->state) : eGray;
  // Asks again just after the study's end; without the extra 1 the server might still count it as
  // running.
  if (state == eBlue) CallLater(&Self::RequestTree, static_cast<float>(told->timeLeft) + 1);
  // OnTreeNodeClick reads this back: level id 4012 in a state numbered 2 becomes "4012.2".
  view->name = Format("{0}.{1}", row->id, static_cast<int32_t>(state));
  const auto label = [&](const char* name) { return view->FindDeep(name)->Get<Label>(); };
  label("lbName")->SetText(row->name);
  // Counts finished levels: a node standing at level 3 of 5 shows 2/5, and at level 5 it shows 5/5
  // once the state is eOrangeAll.
  label("lbPage")->SetText(Format("{0}/{1}", row->level - (state == eOrangeAll ? 0 : 1), CountLevels(node)));
  WriteText(label("lbAge"), "TechInfoview_Age", row->historicalYear);
  WriteText(label("lbDiff"), "TechInfoview_Diff", row->difficulty);
  WriteText(label("lbLv"), "TechOverview_ProjectLv", node.name.Get(), row->level);
  WriteText(label("lbPt"), "TechOverview_ProjectPt", row->techScore);
  view->FindDeep("icon")->Get<SpriteWidget>()->SetSprite(TechnologyManager::IconOf(row->id));
  view->FindDeep("spOwned")->SetActive(state == eOrangeOne || state == eOrangeAll);
  view->FindDeep("spResearching")->SetActive(state == eBlue);
  view->FindDeep("spLock")->SetActive(state == eGray || state == eRed);
}

/// Each further link bends a little earlier, so that they can be told apart.
void PanelTechTree::DrawLinks(const TechSecondType& node) {
  constexpr float STAGGER = 2;
  // Links run from the needed node's far side to this one's near side. For a node in cell 2,1 that
  // needs the one in 0,0, entry is 480,120, the bend 450 and exit 120,0: 330 across, 120 upright,
  // then 32 across from 448.
  const Vec3 entry = CellOf(node) - Vec3{NODE_WIDTH, 0, 0};
  float bend = entry.x - END_LEN;
  for (const int32_t id : ParseNumbers(node.preSecondType.Stored(), "|")) {
    const TechSecondType* needed = TechnologyManager::FindNode(id);
    if (!needed) continue;
    const Vec3 exit = CellOf(*needed) + Vec3{NODE_WIDTH, 0, 0};
    DrawLine(exit, bend - exit.x, 0);
    // Nodes of one row need no upright. Otherwise it turns by 90 degrees towards a larger y and by
    // -90 towards a smaller one.
    if (needed->posY != node.posY) {
      DrawLine({bend, exit.y, 0}, std::abs(entry.y - exit.y), exit.y < entry.y ? 90.0f : -90.0f);
    }
    // Moved before the last stretch is drawn, which thus starts 2 before this upright, where the
    // next link's upright will stand.
    bend -= STAGGER;
    DrawLine({bend, entry.y, 0}, entry.x - bend, 0);
    AddPiece(_protoArrow, entry);
  }
}

void PanelTechTree::DrawLine(const Vec3& from, float length, float degrees) {
  const auto line = AddPiece(_protoLine, from);
  line->Get<SpriteWidget>()->SetWidth(length);
  line->SetEulerAngles({0, 0, degrees});
}

bool PanelTechTree::IsSecondNodeFinished(int32_t nodeId) const {
  const auto drawn = _secondStateMap.find(nodeId);
  // A node that hasn't been drawn counts as unfinished.
  return drawn != _secondStateMap.end() && drawn->second == TechState::eOrangeAll;
}

void PanelTechTree::OnTreeNodeClick(Ref<Object> node) {
  const std::vector<int32_t> levelAndState = ParseNumbers(node->name, ".");
  // Both parts must be there, though just the level id is passed on.
  if (levelAndState.size() == 2) GetObject().Parent()->Below<PanelTechInfo>(true)->Init(this, levelAndState[0]);
}

void PanelTechTree::OnBack() {
  ClosePopup(this);
  PanelTechnology::Restore();
}

}  // namespace kx
