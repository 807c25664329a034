/*
 * Loads the texts before a test's first frame, and opens panels from template text under the panel
 * manager's centre anchor.
 */
#include "tests/ui/fixture.hpp"

#include "app/testers/PanelPreview.hpp"
#include "tests/driver/phrasebook.hpp"

namespace kx {

PanelTest::PanelTest() {
  PanelPreview::LoadTexts(Phrasebook::Language());
  Frame();
}

void PanelTest::LoadTables() { PanelPreview::LoadTables(); }

Ref<Object> PanelTest::OpenText(const std::string& xml, bool isDimming, bool popup) {
  const auto panel = world.Service<Templates>().Read(xml, "panel");
  return UIManager::AddPopPanelInner(ui->_anchorCenter, panel, isDimming, popup);
}

}  // namespace kx
