/*
 * Draws one kind of bookmark as a list that can be folded, and passes taps on to the camera, the
 * drawer or the detail window. Refresh copies points into _shown in display order and fills the
 * rows from it; the number of a tapped row is then an index into _shown.
 */
#include "battlefield/hud/marks/PanelMarkPoints_Section.hpp"

#include <algorithm>

#include "base/format.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/hud/marks/PanelMarkPointDetail.hpp"
#include "battlefield/hud/marks/PanelMarkPoints.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

void ShowMark(const Ref<Object>& line, const PointMark& point) {
  const char* sprite = point.label == PointMark::Friendly  ? "coordinate_friend"
                       : point.label == PointMark::Hostile ? "coordinate_enemy"
                       : point.label == PointMark::Other   ? "coordinate_other"
                                                           : "";
  line->Find("tag")->Get<SpriteWidget>()->SetSprite(sprite);
  line->Find("name")->Get<Label>()->SetText(point.name.Verbatim());
}

}  // namespace

COMPONENT(PanelMarkPoints_Section) {
  Bind<&Self::_toggle, &Self::_arrow, &Self::_addLine, &Self::_lines, &Self::_line, &Self::_countLabel,
       &Self::OnToggleChange, &Self::OnAddClick, &Self::OnPointClick, &Self::OnOptionBtnClick>(type);
  BindOptional<&Self::_isGang>(type);
}

void PanelMarkPoints_Section::Refresh() {
  _arrow->Get<SpriteWidget>()->SetSprite(_isOpen ? "arrow-down" : "arrow-right");
  // The line that adds a bookmark disappears when the section is folded or holds 20; the count is
  // shown either way.
  _addLine->SetActive(_isOpen && points.size() < MAX_COUNT);
  _countLabel->SetText(Format("{0}/{1}", points.size(), MAX_COUNT));

  _shown.clear();
  if (_isOpen) {
    for (const auto& [id, point] : points) _shown.push_back(point);
  }
  // The map yields rising ids and the sort is stable: ids 4, 7 and 9 with tags 3, 1 and 1 come out
  // as 7, 9, 4.
  std::ranges::stable_sort(_shown, {}, &PointMark::label);
  FillRows(_lines, _line, _shown, ShowMark);
}

/// Others change the alliance's bookmarks, so these are asked for whenever they are unfolded.
void PanelMarkPoints_Section::OnToggleChange() {
  const bool wasOpen = std::exchange(_isOpen, _toggle->IsOn());
  // The drawer's Refresh draws this section too, so nothing is left to do here.
  if (_isGang && _isOpen && !wasOpen) return PanelMarkPoints::Instance()->Refresh();
  Refresh();
}

void PanelMarkPoints_Section::OnAddClick() { PanelMarkPoints::Instance()->OnAddPointBtnClick(_isGang); }

void PanelMarkPoints_Section::OnPointClick(Ref<Object> line) {
  const Vector2D& pos = _shown.at(RowOf(line).value()).pos;
  TerrainCamera::Instance()->LookAtLogicPos(pos);
}

void PanelMarkPoints_Section::OnOptionBtnClick(Ref<Object> button) {
  PanelMarkPointDetail::Open()->SetData(PanelMarkPoints::Instance(), _isGang, _shown.at(RowOf(button).value()));
}

}  // namespace kx
