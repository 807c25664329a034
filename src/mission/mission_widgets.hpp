#pragma once

#include <vector>

#include "engine/ui.hpp"
#include "mission/ExtMission.hpp"

/// What the flag, the rows of lists and the window of a finished mission show alike.
namespace kx {

class PanelPart_Good;

void ShowMissionIcon(TextureWidget& icon, const ExtMission& mission);
/// One widget for each of the four rewards; those without goods are hidden.
void ShowMissionRewards(const std::vector<Ref<PanelPart_Good>>& widgets, const ExtMission& mission, bool hasTips);
/// One label for each of the three targets, green once it is reached; those without a target are hidden.
void ShowMissionTargets(const std::vector<Ref<Label>>& labels, const ExtMission& mission, const Color& underWay);

/// Whether a guide can show the player how it is done.
bool CanShowTipGuide(const ExtMission& mission);
void StartTipGuide(const ExtMission& mission);

}  // namespace kx
