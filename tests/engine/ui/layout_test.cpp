/*
 * Checks where widgets end up when rows, columns, grids, tables and scroll areas arrange them. A
 * test shows a panel from a template, which also runs a frame, and reads places, or changes
 * something first and reads them afterwards. In rows and columns a change reaches the neighbours
 * with the next frame, so Frame() stands between change and check; a grid waits for Reposition().
 * Numbers are units of a screen 768 high, with y growing upwards, and in rows and columns they
 * count from the parent's middle.
 */
#include "engine/motion/tween.hpp"
#include "tests/engine/ui/fixture.hpp"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

struct LayoutTest : UiTest {
  /// Place and size along x, or y, of each child: "10+80".
  std::vector<std::string> Along(const Object& parent, bool isVertical = false) {
    std::vector<std::string> all;
    parent.EachChild([&](Object& child) {
      if (!child.IsActiveSelf()) return;
      const Rect box = child.Get<Widget>()->Box();
      // A box is relative to the child's position, so their sum is the left or lower edge: a child
      // of 80 centred at -160 gives "-200+80".
      const Vec3& at = child.Position();
      all.push_back(isVertical ? fmt::format("{:.0f}+{:.0f}", at.y + box.y, box.height)
                               : fmt::format("{:.0f}+{:.0f}", at.x + box.x, box.width));
    });
    return all;
  }
  std::vector<std::string> Places(const Object& parent) {
    std::vector<std::string> all;
    parent.EachChild([&](Object& child) {
      const Vec3& at = child.Position();
      if (child.IsActiveSelf()) all.push_back(fmt::format("{} {:.0f},{:.0f}", child.name, at.x, at.y));
    });
    return all;
  }
};

TEST_F(LayoutTest, PanelsFollowAScreenOfAnotherShape) {
  // The right edge is at 512 here, so the drawer's place is 492 and 592 lies 100 beyond it. That
  // distance has to survive: at 1536 the edge is at 768, the button at 748 and the drawer at 848.
  // The tween's goal has to move along, or it would still name a place on the old screen.
  screen.SetSize(1024, 768);
  const auto panel = Show(R"(
    <Object width="100%" height="100%">
      <Object name="button" size="40" place="right"/>
      <Object name="drawer" size="40" place="right" class="TweenPosition" disabled="TweenPosition"/>
    </Object>)");
  const auto drawer = panel->Find("drawer");
  drawer->SetPosition({592, 0, 0});  // slid out of sight
  drawer->Get<TweenPosition>()->to = {592, 0, 0};
  screen.SetSize(1536, 768);
  panel->Get<Widget>()->FitScreen(Pass::Shape);
  EXPECT_THAT(Places(*panel), ElementsAre("button 748,0", "drawer 848,0"));
  EXPECT_EQ(drawer->Get<TweenPosition>()->to, (Vec3{848, 0, 0}));
}

TEST_F(LayoutTest, RowsShareTheirWidth) {
  // The row runs from -200 to 200. With grow, 400 less 80 and two gaps of 10 leaves 300, shared as
  // 100 and 200. Spread between, three children of 120 in all leave 280, two gaps of 140. A width
  // of 50% is half of what the gap leaves, 390 / 2 = 195. A hidden child takes neither room nor
  // gap, and a free one stands at its own place, 200 - 50 = 150.
  const std::tuple<const char*, const char*, std::vector<std::string>> cases[] = {
      {"", "<Object size='80'/><Object size='20'/>", {"-200+80", "-110+20"}},
      {"padding='30,0'", "<Object size='80'/><Object size='20'/>", {"-170+80", "-80+20"}},
      {"spread='end'", "<Object size='80'/><Object size='20'/>", {"90+80", "180+20"}},
      {"spread='center'", "<Object size='80'/><Object size='20'/>", {"-55+80", "35+20"}},
      {"spread='between'", "<Object size='80'/><Object size='20'/><Object size='20'/>", {"-200+80", "20+20", "180+20"}},
      {"",
       "<Object size='80'/><Object size='0' grow='1'/><Object size='0' grow='2'/>",
       {"-200+80", "-110+100", "0+200"}},
      {"", "<Object size='80'/><Space/><Object size='20'/>", {"-200+80", "-110+280", "180+20"}},
      {"", "<Object size='80'/><Object width='50%' height='10'/>", {"-200+80", "-110+195"}},
      {"", "<Object size='80'/><Object size='50' active='false'/><Object size='20'/>", {"-200+80", "-110+20"}},
      {"", "<Object size='80'/><Object size='50' free='true' place='right'/>", {"-200+80", "150+50"}},
  };
  for (auto& [attributes, children, expected] : cases) {
    auto row = Show(fmt::format("<Row width='400' height='100' gap='10' {}>{}</Row>", attributes, children));
    EXPECT_THAT(Along(*row), ElementsAreArray(expected)) << attributes << children;
  }
  // A column fills from its top at 200: the first child covers 120 to 200, the next, a gap lower,
  // 90 to 110.
  auto column = Show("<Column width='100' height='400' gap='10'><Object size='80'/><Object size='20'/></Column>");
  EXPECT_THAT(Along(*column, true), ElementsAre("120+80", "90+20"));
}

TEST_F(LayoutTest, TextsGiveWayBeforeAnythingElse) {
  auto row = Show(R"(<Row width="400" height="60">
                     <Label literal="A name that is much too long for such a short row" grow="1"/>
                     <Object size="100,20"/><Button literal="Dispatch" least="0,0"/></Row>)");
  // The button has a least size of nothing and could shrink as well, yet the label alone gives
  // way; the button still ends at the row's right edge, 400 / 2 = 200.
  const auto label = row->Below<Label>();
  EXPECT_TRUE(label->PrintedSize().x <= label->Width() + 0.1f);
  EXPECT_EQ(row->Child(1)->Get<Widget>()->Width(), 100);
  EXPECT_GT(row->Child(2)->Get<Widget>()->Width(), 100);
  const Object& last = *row->Child(2);
  EXPECT_NEAR(last.Position().x + last.Get<Widget>()->Width() / 2, 200, 0.1f);
}

TEST_F(LayoutTest, TheLongTextGivesWayAndLeavesThoseBesideAndBelowAsTheyAre) {
  auto row = Show(R"(<Row width="400" height="50"><Column gap="0" grow="1">
                     <Label name="title" literal="A title that is much too long for such a short row"/>
                     <Label name="sender" literal="Headquarters" fontSize="17"/></Column>
                     <Label name="time" literal="3 days ago"/></Row>)");
  // Compares the printed width with what the same text measures when nothing limits it; a
  // shortened one falls below 95 percent.
  const auto isWhole = [&](const char* name) {
    const auto label = row->FindDeep(name)->Get<Label>();
    return label->PrintedSize().x >= label->SizeOf(label->Text()).x * 0.95f;
  };
  EXPECT_FALSE(isWhole("title"));
  EXPECT_TRUE(isWhole("sender"));
  EXPECT_TRUE(isWhole("time"));
}

TEST_F(LayoutTest, FollowsWhatChangesByItself) {
  auto panel = Show(R"(<Column gap="10">
                       <Row name="row" gap="10"><Label name="a" literal="a"/><Object name="b" size="20"/>
                       <Object name="c" size="20"/></Row>
                       <Text name="text" literal="one line" width="300"/></Column>)");
  auto row = panel->Find("row");
  const float before = row->Find("b")->Position().x;
  auto label = row->Find("a")->Get<Label>();
  label->SetText("a much longer text");
  EXPECT_GT(label->Width(), 100) << "printed sizes are known at once";
  Frame();
  EXPECT_NEAR(row->Find("b")->Position().x - before, label->Width() - label->SizeOf("a").x, 0.1f);

  const float shown = row->Find("c")->Position().x;
  // b takes its 20 and one gap of 10 with it, so c moves by 30.
  row->Find("b")->SetActive(false);
  Frame();
  EXPECT_NEAR(row->Find("c")->Position().x, shown - 30, 0.1f);

  auto text = panel->Find("text")->Get<Label>();
  const float height = panel->Get<Widget>()->Height();
  text->SetText("A text that needs more than one line when there are only three hundred units for it.");
  Frame();
  EXPECT_NEAR(panel->Get<Widget>()->Height() - height, text->Height() - text->SizeOf("x").y, 0.5f);
}

TEST_F(LayoutTest, RowsCloseGapsAndTakeUpNewcomers) {
  auto row = Show(R"(<Row width="400" height="50" gap="10"><Object name="a" size="20"/><Object name="b" size="30"/>
                     <Object name="c" size="40"/></Row>)");
  // Centres once b is gone: a at -200 + 10 = -190, c at -180 + 10 + 20 = -150. The copy of a joins
  // at the end, at -130 + 10 + 10 = -110.
  row->Find("b")->Destroy();
  Frame();
  EXPECT_THAT(Places(*row), ElementsAre("a -190,0", "c -150,0"));
  Object::Copy(row->Find("a"), row)->name = "d";
  Frame();
  EXPECT_THAT(Places(*row), ElementsAre("a -190,0", "c -150,0", "d -110,0"));
  row->Find("d")->SetSiblingIndex(0);
  row->Find("a")->SetParent({});
  Frame();
  EXPECT_THAT(Places(*row), ElementsAre("d -190,0", "c -150,0"));
}

TEST_F(LayoutTest, LeavesAloneWhatCodeHasMoved) {
  auto panel = Show(R"(<Object size="400"><Label name="a" literal="a"/><Object name="b" size="20"/></Object>)");
  // A plain object arranges nothing, so a new text beside them mustn't put b or the added widget
  // back. Where the label itself stands doesn't matter, hence the superset.
  panel->Find("b")->SetPosition({70, 10, 0});
  auto added = Object::Create("added", panel);
  added->Add<Widget>();
  added->SetPosition({-50, 0, 0});
  panel->Find("a")->Get<Label>()->SetText("longer");
  Frame();
  EXPECT_THAT(Places(*panel), testing::IsSupersetOf({"b 70,10", "added -50,0"}));
}

TEST_F(LayoutTest, WhatWasHiddenKeepsItsPlaceInTheRowWhenItsTextChanges) {
  auto panel = Show(R"(<Row width="400"><Object size="40"/>
                       <Object name="b" size="40" active="false"><Label name="count" literal="1"/></Object></Row>)");
  const auto b = panel->Find("b");
  b->SetActive(true);
  Frame();
  const float place = b->Position().x;
  b->Find("count")->Get<Label>()->SetText("200");
  Frame();
  EXPECT_EQ(b->Position().x, place);
}

TEST_F(LayoutTest, GridsAndTablesArrangeWhenTold) {
  auto panel = Show(R"(<Object size="400"><Grid cellWidth="100" cellHeight="50" perLine="2">
    <Object name="c" size="10"/><Object name="a" size="10"/><Object name="b" size="10"/></Grid></Object>)");
  auto grid = panel->Below<Grid>();
  EXPECT_THAT(Places(grid->GetObject()), ElementsAre("c 0,0", "a 100,0", "b 0,-50"));
  grid->GetObject().Find("c")->SetActive(false);
  // A frame doesn't close the gap in a grid; Reposition() does.
  Frame();
  EXPECT_THAT(Places(grid->GetObject()), ElementsAre("a 100,0", "b 0,-50"));
  grid->Reposition();
  EXPECT_THAT(Places(grid->GetObject()), ElementsAre("a 0,0", "b 100,0"));
  grid->GetObject().Find("c")->SetActive(true);
  // Without a limit per line this is one column, sorted by name from the top. Places() still tells
  // c first, as sorting leaves the order of the siblings alone.
  grid->arrangement = Grid::Arrangement::Vertical;
  grid->perLine = 0;
  grid->isSorted = true;
  grid->Reposition();
  EXPECT_THAT(Places(grid->GetObject()), ElementsAre("c 0,-100", "a 0,0", "b 0,-50"));

  auto second = Show(R"(<Object size="400"><Table perLine="2" space="5,5">
    <Sprite name="a" sprite="steel" size="40,20"/><Sprite name="b" sprite="steel" size="10,30"/>
    <Sprite name="c" sprite="steel" size="20,20"/></Table></Object>)");
  // A column is as wide as its widest child, a line as high as its highest, with 5 on either side.
  // The first column takes 5 + 40 + 5 = 50, so b is at 50 + 5 + 5 = 60; the first line takes 40,
  // so c is at -(40 + 5 + 10) = -55.
  EXPECT_THAT(Places(second->Below<Table>()->GetObject()), ElementsAre("a 25,-15", "b 60,-20", "c 15,-55"));
}

TEST_F(LayoutTest, KnowsTheBoundsOfWhatIsSeen) {
  auto panel = Show(R"(<Object size="400"><Object name="group" offset="10,0">
                       <Sprite sprite="steel" size="40,20" offset="50,0"/>
                       <Sprite name="hidden" sprite="steel" size="20" offset="-100,0"/></Object></Object>)");
  panel->SetScale({2, 2, 2});
  panel->Find("group/hidden")->SetActive(false);
  // The panel's own scale of 2 doesn't count: the left edge is 10 + 50 - 20 = 40. The second call
  // includes the hidden sprite and reaches from -110 to 70, a width of 180.
  EXPECT_EQ(BoundsOf(*panel, *panel, false), (Rect{40, -10, 40, 20}));
  EXPECT_EQ(BoundsOf(*panel->Find("group"), *panel->Find("group")), (Rect{-110, -10, 180, 20}));
  EXPECT_FALSE(BoundsOf(*Object::Create("empty"), *panel));
}

TEST_F(LayoutTest, APivotChangesWithoutMovingTheWidget) {
  auto panel = Show(R"(<Object size="400"><Label name="a" literal="some text"/></Object>)");
  auto label = panel->Find("a")->Get<Label>();
  const Rect before = label->Box();
  const float left = label->GetObject().Position().x + before.x;
  label->SetPivot(Pivot::Right);
  EXPECT_NEAR(label->GetObject().Position().x + label->Box().x, left, 0.01f);
  EXPECT_NEAR(label->GetObject().Position().x, left + label->Width(), 0.01f);
}

TEST_F(LayoutTest, PanelsFitEveryScreen) {
  for (auto [width, height] : {std::pair{1280, 720}, {1024, 768}, {1520, 720}}) {
    screen.SetSize(width, height);
    auto panel = Show(R"(<Row width="100%" height="100%" least="1300,0"><Object size="800,10"/>
                         <Object name="rest" grow="1"/></Row>)");
    // At 1024 by 768 the panel keeps its least width of 1300 and shrinks by 1024 / 1300, about
    // 0.79. Its height has to grow by as much, or it would no longer cover the screen.
    const Vec3& scale = panel->Scale();
    const Vec2 size = panel->Get<Widget>()->Size();
    EXPECT_NEAR(size.x * scale.x, screen.Width(), 0.5f);
    EXPECT_NEAR(size.y * scale.y, 768, 0.5f);
    EXPECT_GE(panel->Find("rest")->Get<Widget>()->Width(), 490);
  }
}

TEST_F(LayoutTest, BringsTheNearestChildToTheMiddle) {
  auto panel = Show(R"(<Object size="300"><Scroll axes="1,0" size="300"><Grid cellWidth="100" cellHeight="100">
    <Component class="CenterOnChild"/>
    <Sprite name="0" sprite="steel" size="90"/><Sprite name="1" sprite="steel" size="90"/>
    <Sprite name="2" sprite="steel" size="90"/><Sprite name="3" sprite="steel" size="90"/>
    <Sprite name="4" sprite="steel" size="90"/></Grid></Scroll></Object>)");
  auto center = panel->Below<CenterOnChild>();
  EXPECT_EQ(center->Centered()->name, "1");
  const Vec2 middle = PixelsOf(*panel);
  Down(middle);
  // 120 pixels are 128 units here, which puts 1 at -128, 2 at -28 and 3 at 72, so 2 is nearest.
  // The frames of rest keep momentum out of it.
  Move(middle + Vec2{-120, 0});
  Frame(4);
  Up(middle + Vec2{-120, 0});
  EXPECT_TRUE(center->IsMoving());
  Down(middle);
  Frame(2);
  Up(middle);  // a tap only holds it up
  EXPECT_TRUE(center->IsMoving());
  Frame(60);
  EXPECT_FALSE(center->IsMoving());
  EXPECT_EQ(center->Centered()->name, "2");
  EXPECT_NEAR(center->Centered()->WorldPosition().x, 0, 0.6f);
}

}  // namespace
}  // namespace engine
