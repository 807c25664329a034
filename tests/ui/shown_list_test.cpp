/*
 * Drives a sorted list, its rank cells and the greying of a card through panels built from inline
 * markup. The recruit window gives its list a row filler and a sort key, and finds the record
 * behind a pressed button through the sender. After opening, scrolling or tapping, the checks on
 * shown text wait for a Frame.
 */
#include "tests/ui/fixture.hpp"
#include "ui/lists/ShownList.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {
namespace {

struct Recruit {
  std::string name;
  int rank = 0;
};

/// A window that lists recruits and dismisses them.
class PanelRecruits : public Component {
  COMPONENT_CLASS(PanelRecruits);

 public:
  void Open(const List<Recruit>& recruits) {
    _recruits.Bind(_list, [](const Ref<Object>& row, const Recruit& recruit) {
      row->Find("Name")->Get<Label>()->SetText(recruit.name);
      row->Below<PanelPart_Rank>()->Show(recruit.rank);
    });
    // Ranks of 0 or less go last, as false sorts before true: 1 gives (false, 1), 300 gives
    // (false, 300), -1 gives (true, -1).
    _recruits.Show(recruits, [](const Recruit& recruit) { return std::tuple(recruit.rank <= 0, recruit.rank); });
  }
  void OnDismiss(Ref<Object> sender) {
    // Copied, so that the comparison doesn't lean on the record being removed. Recruits are told
    // apart by name alone.
    const std::string name = _recruits.Of(sender).name;
    _recruits.Remove([&](const Recruit& recruit) { return recruit.name == name; });
  }

  Ref<PanelScrollView> _list;
  ShownList<Recruit> _recruits;
};

COMPONENT(PanelRecruits) { Bind<&Self::_list, &Self::OnDismiss>(type); }

struct ShownLists : PanelTest {
  Ref<Object> panel = OpenText(
      R"(<Window class="PanelRecruits" titleLiteral="Recruits" height="500"><List class="PanelScrollView" field="_list" grow="1">
      <ListRow><Rank/><Label name="Name" literal=" " grow="1"/><Button name="Dismiss" literal="Dismiss" click="OnDismiss"/></ListRow></List></Window>)",
      true);
};

TEST_F(ShownLists, SortRecordsAndKnowWhoseButtonWasPressed) {
  const auto recruits = panel->Get<PanelRecruits>();
  List<Recruit> all;
  for (int i = 0; i < 300; ++i) all.Add({"recruit " + std::to_string(i), 300 - i});
  all.Add({"nobody", -1});
  recruits->Open(all);
  Frame();
  EXPECT_EQ(all[0].rank, 300) << "the reply stays as it is";
  EXPECT_TRUE(Shows("recruit 299"));
  recruits->_list->MoveToItem(200);
  Frame();
  // Ranks ascend from 1, so index 203 holds rank 204, which belongs to recruit 300 - 204 = 96.
  const auto row = recruits->_list->Find(203);
  EXPECT_EQ(row->Find("Name")->Get<Label>()->Text(), "recruit 96");
  Tap(row->Find("Dismiss"));
  Frame();
  EXPECT_FALSE(Shows("recruit 96"));
  EXPECT_TRUE(Shows("recruit 97") && Shows("recruit 95")) << "the list stays where it is";
  recruits->_list->MoveToItem(0);
  Picture("recruits");
  // One of 301 records is gone, so the last index is 299. Asking for 300 must still show the end.
  recruits->_list->MoveToItem(300);
  Frame();
  EXPECT_TRUE(Shows("nobody") && Shows("--"));
}

TEST_F(ShownLists, HaveMedalsAndNumbers) {
  const auto rank = OpenText("<Object><Rank/></Object>", false)->Below<PanelPart_Rank>();
  // Each sprite name is followed by a space, then come the label texts, so medal, arrow and number
  // are compared in one string.
  const auto seen = [&] {
    std::string all;
    for (auto& sprite : rank->GetObject().AllBelow<SpriteWidget>()) all += sprite->SpriteName() + " ";
    for (auto& label : rank->GetObject().AllBelow<Label>()) all += label->Text();
    return all;
  };
  rank->Show(2, PanelPart_Rank::Risen);
  EXPECT_EQ(seen(), " rank_second arrow_up ");
  rank->Show(17);
  EXPECT_EQ(seen(), " 17");
}

TEST_F(ShownLists, CanBeGreyed) {
  const auto card = OpenText("<Card><Sprite sprite=\"steel\"/><Goods/><Button literal=\"Buy\"/></Card>", false);
  const auto button = card->Below<Button>();
  SetGreyed(card, true);
  EXPECT_TRUE(card->Child(0)->Get<SpriteWidget>()->isGrey && !button->IsEnabled());
  // Pictures drawn by a texture turn grey by their shader, sprites by a flag.
  EXPECT_EQ(card->Below<TextureWidget>()->shader, "QRB/Gray");
  SetGreyed(card, false);
  EXPECT_TRUE(!card->Child(0)->Get<SpriteWidget>()->isGrey && button->IsEnabled());
}

}  // namespace
}  // namespace kx
