/*
 * Fills one row of a tab column with its caption, badge and chosen look; `PanelEvents::ShowTabs`
 * calls this for every row at each redraw, so a call must set the full state.
 */
#include "events/EventTab.hpp"

#include "events/DeadlineMissionManager.hpp"

namespace kx {

COMPONENT(EventTab) { Bind<&Self::_label, &Self::_labelTitle, &Self::_spriteTitle, &Self::_red>(type); }

void EventTab::Show(const std::string& caption, PanelEvents::TabSuperscript superscript) {
  _label->SetText(caption);
  // Without a badge the sprite is hidden, so the fallback name set below isn't seen.
  _spriteTitle->GetObject().SetActive(superscript != PanelEvents::TabSuperscript::None);
  _spriteTitle->SetSprite(DeadlineMissionManager::GetSuperscriptSpriteName(superscript));
  _labelTitle->SetText(DeadlineMissionManager::GetSuperscriptLabelName(superscript));
}

void EventTab::SetChosen(bool isChosen) { GetObject().Get<Button>()->SetSkin(isChosen ? "tab.side.on" : "tab.side"); }

}  // namespace kx
