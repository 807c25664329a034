/*
 * Lays the technologies out as a grid, keeps it up to date with the lobby's tree and follows a
 * running unlock up to its confirmation. Start builds _nodes once and then asks for the tree; each
 * tree event refills the cells from those nodes. A cell's index in the scroll view is its index in
 * _nodes, so row and column follow from _columns. An unlock goes from OnUnlockBegun through a
 * countdown to OpenDeblockingSucceed.
 */
#include "tech/tree/panelTechnologyTree.hpp"

#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "config/kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/CardFace.hpp"
#include "tech/tree/panelTechDeblock.hpp"
#include "tech/tree/panelTechOpenConfirm.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

/// Less has no room for a weapon's name.
constexpr float LEAST_COLUMN_WIDTH = 200;

COMPONENT(panelTechnologyTree) {
  Bind<&Self::_clipView, &Self::_indexArea, &Self::_indexObj, &Self::_deblockingTechObj, &Self::_lbtechname,
       &Self::_lbtime, &Self::OnCardClick, &Self::OnClickPanel, &Self::OnClickUnlockingIcon, &Self::OnHelp,
       &Self::OnClose>(type);
}

void panelTechnologyTree::Start() {
  LayOutNodes();
  TechAndPolicyManager::OnTechChange.Add(this, &Self::OnTree);
  TechAndPolicyManager::OnTechLevelUpChange.Add(this, &Self::OnTree);
  TechAndPolicyManager::RequestTree(CardKind::Tech);
}

void panelTechnologyTree::LayOutNodes() {
  std::vector<Card> cards = AllCards(ResourceLoader::ConfigSets(), CardKind::Tech);
  // A phase is used as a column number counted from 1, so a card below 1 has no place, and phase -
  // 1 would wrap when made unsigned.
  std::erase_if(cards, [](const Card& card) { return card.phase < 1; });
  // Brings the cards of one type together, which the row search below relies on. Within a type,
  // sortNum decides which card stands higher in a column.
  std::ranges::stable_sort(cards, {}, [](const Card& card) { return std::pair(card.type, card.sortNum); });
  for (const Card& card : cards) _columns = std::max(_columns, card.phase);

  const auto columns = static_cast<size_t>(_columns);
  std::vector<size_t> nextRow;  // of each column
  for (size_t i = 0; i < cards.size(); ++i) {
    // A new type starts below all rows used so far. With 3 columns, a type with phases 1, 1 and 2
    // fills rows 0 and 1 of the first column and row 0 of the second; _nodes then holds 6 places,
    // and the next type starts at row 6 / 3 = 2.
    if (i == 0 || cards[i].type != cards[i - 1].type) nextRow.assign(columns, _nodes.size() / columns);
    const auto column = static_cast<size_t>(cards[i].phase - 1);
    const size_t row = nextRow[column]++;
    // Grows by whole rows, so the size stays a multiple of the columns. Places without a card
    // remain empty.
    _nodes.resize(std::max(_nodes.size(), (row + 1) * columns));
    _nodes[row * columns + column] = cards[i];
  }

  const auto labels = MakeRows(_indexObj->Parent(), _indexObj, columns);
  for (size_t i = 0; i < columns; ++i) WriteIn(labels[i], "phase", toRoman(static_cast<int32_t>(i) + 1));
  const float view = _clipView->ClipPanel()->clipSize.x;
  for (const auto& grid : {_clipView->GetGrid(), _indexObj->Above<Grid>()}) {
    grid->perLine = _columns;
    // The columns share the view unless that makes them too narrow. A view of 900 gives 3 columns
    // 300 each; 5 columns would get 180, so they take 200, need 1000 in all, and the area may then
    // be dragged sideways too.
    grid->cellWidth = std::max(LEAST_COLUMN_WIDTH, view / static_cast<float>(_columns));
    grid->Reposition();
  }
  if (static_cast<float>(_columns) * LEAST_COLUMN_WIDTH > view) _clipView->DragPanel()->axes = {1, 1};
}

/// The headings go sideways with their columns.
void panelTechnologyTree::Late() {
  // The distance between the two clip centres is how far the cards have been scrolled sideways
  // since the headings last followed.
  const float way = _indexArea->GetObject().Get<Panel>()->clipCenter.x - _clipView->ClipPanel()->clipCenter.x;
  if (way != 0) _indexArea->Move({way, 0});
}

void panelTechnologyTree::OnTree(const CardTree&) {
  const auto fill = [this](Ref<Object> cell, int index) { SetCardContent(cell, _nodes[static_cast<size_t>(index)]); };
  _clipView->Init({}, static_cast<int>(_nodes.size()), fill, false);
}

void panelTechnologyTree::SetCardContent(const Ref<Object>& cell, const std::optional<Card>& node) const {
  const auto card = cell->Find("card");
  card->SetActive(node.has_value());
  if (!node) return;
  const CardTree& tree = *TechAndPolicyManager::Tree(CardKind::Tech);
  const CardState state = CardState::Of(*node, tree, tree.CountOf(Good::GOLD));
  card->Below<CardFace>()->Show(state.Goods(), state.level);
  card->FindDeep("name")->Get<Label>()->SetText(state.Goods().name);
  card->FindDeep("type")->Get<Label>()->SetText(GetTypeName(*node));
  card->Find("pad")->SetActive(state.IsReady());
  // No card is framed while _highlighted is 0, provided that no weapon has the id 0.
  card->Find("border1")->SetActive(node->id == _highlighted);
}

void panelTechnologyTree::RefreshTree() {
  StorePosition();
  _deblockingTechObj->SetActive(false);
  TechAndPolicyManager::RequestTree(CardKind::Tech);
}

void panelTechnologyTree::MoveToAppointTech(int32_t weaponId) {
  const auto found = std::ranges::find_if(_nodes, [&](auto& node) { return node && node->id == weaponId; });
  if (found == _nodes.end()) return;
  const auto index = static_cast<int>(found - _nodes.begin());
  // The list scrolls by rows: with 3 columns, index 7 lies in row 2.
  _clipView->MoveToItem(index / _columns);
  const Ref<ScrollArea> area = _clipView->DragPanel();
  // The cell is looked up only after the scroll, and the sideways move is left out where the
  // columns all fit in the view.
  if (const auto cell = _clipView->Find(index); cell && area->axes.x > 0) {
    const float middle = area->GetObject().ToLocal(cell->WorldPosition()).x;
    // Brings the cell to the middle: with the centre at 0 and the cell at 400, the area moves by
    // -400. Restrict follows because a card in an outer column could pull the area past its edge.
    area->Move({_clipView->ClipPanel()->clipCenter.x - middle, 0});
    area->Restrict(true);
  }
  Highlight(weaponId);
}

void panelTechnologyTree::Highlight(int32_t weaponId) {
  _highlighted = weaponId;
  _clipView->Refresh();
}

void panelTechnologyTree::OnUnlockBegun(const LobbyRoleTechBean& be) {
  // Kept for the end of the countdown and for a click on the unlocking icon, both of which come
  // later.
  _info = be;
  // No time left means that the unlock is already done, so the countdown is skipped.
  if (be.time <= 0) return OpenDeblockingSucceed(be);
  const path::Goods* weapon = GoodsManager::GetGoods(be.weaponId);
  _deblockingTechObj->SetActive(true);
  _lbtechname->SetText(weapon ? weapon->name.Get() : "");
  Countdown::Start(_lbtime, static_cast<double>(be.time), {this, [this] {
                                                             // Also hides the display of the running unlock,
                                                             // which has served its purpose.
                                                             RefreshTree();
                                                             OpenDeblockingSucceed(_info);
                                                           }});
}

void panelTechnologyTree::OpenDeblockingSucceed(const LobbyRoleTechBean& be) {
  if (_Obj) return;
  const auto window = OpenPopup<panelTechOpenConfirm>({.isDimming = false});
  window->Init(be.weaponId);
  _Obj = window;
}

void panelTechnologyTree::StorePosition() const {
  const Vec3 at = _clipView->DragPanel()->GetObject().Position();
  Preference<float>("GANGTECH_TREE_POS_X") = at.x;
  Preference<float>("GANGTECH_TREE_POS_Y") = at.y;
}

void panelTechnologyTree::OnCardClick(Ref<Object> obj) {
  // Expects a place that holds a card; SetCardContent switches the card object off in empty ones.
  const Card card = _nodes[RowOf(obj).value()].value();
  Highlight(0);
  OpenPopup<panelTechDeblock>()->Init(card, this);
}

void panelTechnologyTree::OnHelp() { UIManager::ShowInfo("TECH_TREE_HELP"); }

void panelTechnologyTree::OnClose() {
  StorePosition();
  GameUtils::SynPlayerGem();
  ClosePopup(this);
}

}  // namespace kx
