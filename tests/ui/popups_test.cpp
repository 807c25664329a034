#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

constexpr const char* Three = R"(<Object size="600"><Panel size="10"/><Panel size="10"/></Object>)";
constexpr const char* Two = R"(<Object size="300"><Panel size="10"/></Object>)";

struct Popups : PanelTest {
  Ref<Object> Shade() { return ui->_anchorCenter->Find("popBackground(Clone)"); }
};

TEST_F(Popups, LieOverEachOtherWithTheShadeBelowTheTopmostThatWantsIt) {
  const auto a = OpenText(Three, true), b = OpenText(Two, false);
  EXPECT_THAT(Depths(a), ElementsAre(21, 22, 23));
  EXPECT_THAT(Depths(b), ElementsAre(25, 26));
  EXPECT_TRUE(Shade()->IsActive());
  EXPECT_EQ(Shade()->Get<Panel>()->depth, 20);

  const auto under = OpenText(Two, false, false);
  EXPECT_THAT(Depths(under), ElementsAre(21, 22));
  EXPECT_EQ(Shade()->Get<Panel>()->depth, 23);

  UIManager::RemovePopupPanel(a);
  EXPECT_FALSE(Shade()->IsActive());
  EXPECT_EQ(UIManager::PopupNum(), 2);
  UIManager::RemovePopupPanel();
  UIManager::RemovePopupPanel();
  UIManager::RemovePopupPanel();
  EXPECT_FALSE(UIManager::Popuping());
}

}  // namespace
}  // namespace kx
