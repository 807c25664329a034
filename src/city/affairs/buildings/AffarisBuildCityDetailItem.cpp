/*
 * Shows one centre as a line with its level, marks and free queue places, and passes taps on to
 * the page. ShowQueues is static because the area header uses it too, for its sums.
 */
#include "city/affairs/buildings/AffarisBuildCityDetailItem.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/affairs/PanelPart_Outputs.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"

namespace kx {

COMPONENT(AffarisBuildCityDetailItem) {
  Bind<&Self::_name, &Self::_centerObj, &Self::_maxLevelObj, &Self::_selectBg, &Self::_padObj, &Self::_grid,
       &Self::OnItemClicked, &Self::OnFindClicked>(type);
}

void AffarisBuildCityDetailItem::ShowQueues(const Ref<Object>& indicators, const Queues& queues) {
  // The children are matched to the queues by position, so there must be at least three, in the
  // order of QueuesOf.
  const auto shown = indicators->Children();
  for (size_t i = 0; i < queues.size(); ++i) {
    const bool hasRoom = queues[i].idleNum >= 1;
    // A queue whose state isn't 0 is hidden, whatever its idleNum.
    shown[i]->SetActive(queues[i].state == 0);
    listed::SpriteIn(*shown[i], "icon").SetAlpha(hasRoom ? 1 : 0.5f);
    listed::LabelIn(*shown[i], "num").SetText(Format(hasRoom ? "[18D80E]{0}" : "{0}", queues[i].idleNum));
  }
}

void AffarisBuildCityDetailItem::SetData(const CityAreaCenter& info, bool isSelected) {
  // The click handlers work from this copy.
  _info = info;
  _name->SetText(Format("{0}    Lv.{1}", NameToShow(info.name), info.level));
  listed::ShowPicture(GetObject(), info.weapType);
  ShowQueues(_grid, QueuesOf(info));
  _centerObj->SetActive(info.isCapital);
  _maxLevelObj->SetActive(info.isMaxLevel == 1);
  _selectBg->SetActive(isSelected);
  _padObj->SetActive(CommonInfoManager::GetInternalAffarisBuildPads().Contains(info.id));
}

void AffarisBuildCityDetailItem::OnItemClicked() { PanelInternalAffarisBuild::Instance()->ChooseCentre(_info.id); }

void AffarisBuildCityDetailItem::OnFindClicked() {
  const CityAreaCenter centre = _info;
  // Set before the jump that closes the panel, since GetAutoSaveInfo prefers it to the chosen
  // centre.
  PanelInternalAffarisBuild::Instance()->_nextOpenMapObj = centre.id;
  JumpToMap(centre.pos, listed::PickOf(centre), {this, [] { PanelInternalAffaris::ClosePanel(); }});
}

}  // namespace kx
