/*
 * Lists buildings with their rates and leads from a tapped line to the place on the map. Show
 * keeps the filtered list that the lines are drawn from, so a line's row number finds its source
 * again.
 */
#include "city/affairs/PanelPart_Outputs.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelPart_Outputs) { Bind<&Self::_protoItem, &Self::_nothing, &Self::OnJumpToTargetPos>(type); }

std::string PanelPart_Outputs::RateText(int64_t rate) {
  return rate == 0 ? "--" : Format(Localization::Get("UNITINFO_RATE"), rate);
}

int64_t PanelPart_Outputs::IncomeOf(const Sources& sources) {
  int64_t income = 0;
  // Negative values count as 0: 120, -30 and 50 give 170.
  for (const Source& source : sources) income += std::max(0, source.value);
  return income;
}

/// The same buildings with new figures stay where the player reads them.
void PanelPart_Outputs::Show(Sources sources, Callback<> onCloseAction) {
  std::erase_if(sources, [](const Source& source) { return source.value == 0; });
  // Compared before the old list is replaced, by position and in order: a rate going from 120 to
  // 130 keeps the scroll, while an added or moved building resets it.
  const bool isSame = std::ranges::equal(
      sources, _oinfoList, [](const Source& one, const Source& other) { return Equals(one.pos, other.pos); });
  _oinfoList = std::move(sources);
  _onCloseAction = std::move(onCloseAction);
  _nothing->SetActive(_oinfoList.empty());
  FillRows(_protoItem->Parent(), _protoItem, _oinfoList, [](const Ref<Object>& line, const Source& source) {
    listed::LabelIn(*line, "LabelKey").SetText(source.name);
    listed::LabelIn(*line, "LabelValue").SetText(RateText(source.value));
    // Lines whose layout has no picture are finished here.
    if (!line->FindDeep("picture")) return;
    listed::ShowIn(*line, "picture", source.pick.has_value());
    if (source.pick) listed::ShowPicture(*line, source.pick->_weaponType);
  });
  if (!isSame) _protoItem->Above<ScrollArea>(true)->ResetPosition();
}

void PanelPart_Outputs::OnJumpToTargetPos(Ref<Object> line) {
  // A copy, because closing the window on the way may take the list with it.
  const Source source = _oinfoList.at(*RowOf(line));
  JumpToMap(source.pos, source.pick, _onCloseAction);
}

void JumpToMap(const Vector2D& pos, const std::optional<PickInfo>& pick, Callback<> closeWindow) {
  TerrainCamera::Instance()->LookAtLogicPos(pos);
  closeWindow();
  if (pick) Selector::Instance()->SetSingleSelection(*pick);
}

}  // namespace kx
