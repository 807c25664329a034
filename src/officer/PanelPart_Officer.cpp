/*
 * Fills a troop's portrait slot from the officer table, or shows the sketch and frame 0 when there
 * is no row, and shifts the slot vertically.
 */
#include "officer/PanelPart_Officer.hpp"

#include "base/format.hpp"
#include "officer/officer_looks.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelPart_Officer) {
  Bind<&Self::_officerBorder, &Self::_officerSketch, &Self::_officerTex>(type);
  BindOptional<&Self::_officerValueLabel>(type);
}

void PanelPart_Officer::SetData(int32_t officerId) {
  const path::Officer* officer = officerId > 0 ? FindOfficerRow(officerId) : nullptr;
  _officerBorder->SetSprite(Format("quality_{0}_s", officer ? officer->quality : 0));
  _officerSketch->SetActive(!officer);
  _officerTex->GetObject().SetActive(officer);
  if (officer) _officerTex->SetTexture(OfficerPortrait(*officer));
  // The name label is bound as optional, so a template may leave it out.
  if (!_officerValueLabel) return;
  _officerValueLabel->SetText(officer ? officer->name.Get() : Localization::Get("WU"));
  _officerValueLabel->SetColor(UIManager::GetQualityColorRGB(officer ? officer->quality : 1));
}

void PanelPart_Officer::SetPosYOffset(float yOffset) {
  if (!GetObject().IsActiveSelf()) return;
  // The base is stored once, at the first move while visible, so offsets don't add up: 10 and then
  // 20 ends at 20.
  if (!_initPos) _initPos = GetObject().Position();
  GetObject().SetPosition(*_initPos + Vec3{0, yOffset, 0});
}

}  // namespace kx
