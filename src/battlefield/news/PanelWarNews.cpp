/*
 * Opens the war news window, switches its tabs and colours the bars of victory points. Wake hands
 * SetTabs to the situation page, which calls it when an alliance's log opens or closes. SetTabs
 * flips the current state, so those calls must come in pairs.
 */
#include "battlefield/news/PanelWarNews.hpp"

#include "battlefield/news/PanelWarNewsSituation.hpp"
#include "engine/draw/color.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

COMPONENT(PanelWarNews) { Bind<&Self::_tab, &Self::_tip, &Self::_situation, &Self::OnBtnClose>(type); }

Ref<PanelWarNews> PanelWarNews::Open() { return OpenPopup<PanelWarNews>({.panel = "panelWarNews"}); }

void PanelWarNews::Wake() { _situation->Init({this, &Self::SetTabs}); }

void PanelWarNews::JumpToTab(TabName tabName) { _tab->Select(tabName); }

void PanelWarNews::SetTabs() { _tab->GetObject().SetActive(!_tab->GetObject().IsActiveSelf()); }

void PanelWarNews::OnBtnClose() { ClosePopup(this); }

void PanelWarNews::SetProgressColor(const Ref<Slider>& progress, bool isMainUI) {
  SetProgressColor(progress->foreground, progress->Value(), isMainUI);
}

void PanelWarNews::SetProgressColor(const Ref<SpriteWidget>& spr_f, float value, bool isMainUI) {
  struct Look {
    float below;
    uint32_t tint;
    const char* sprite;
  };
  // The first limit above the value wins, so the limits must rise: 0.4 isn't below 0.4 and takes
  // the second look. From 1.0 on none matches, and either screen gets the gold sprite.
  constexpr Look LOOKS[] = {{0.4f, 0x33CC00, "process_green"},
                            {0.7f, 0xFFC509, "progress_front"},
                            {0.9f, 0xF8281B, "process_red"},
                            {1.0f, 0xDB0116, "process_darkred"}};
  if (!spr_f) return;
  for (const Look& look : LOOKS) {
    if (value < look.below) return isMainUI ? spr_f->SetColor(Rgb(look.tint)) : spr_f->SetSprite(look.sprite);
  }
  spr_f->SetSprite("process_gold");
}

}  // namespace kx
