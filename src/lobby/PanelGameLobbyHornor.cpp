/*
 * Redraws a role's honour from one bean and a map of medals. UpdateView keeps nothing of its own
 * between calls: it empties the medal slots, fills them again, and then sets the flag, the title,
 * the score and the bar.
 */
#include "lobby/PanelGameLobbyHornor.hpp"

#include <algorithm>

#include "config/role.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(PanelGameLobbyHornor) {
  Bind<&Self::_scoreName, &Self::_scoreCurExp, &Self::_scoreMaxExp, &Self::_scoreProcess, &Self::_scoreIcon,
       &Self::_medals, &Self::_gangFlag>(type);
}

void PanelGameLobbyHornor::UpdateView(const lobby::protocol::role::HonorInfoBean& bean,
                                      const Map<int32_t, int32_t>& activeMedalId, bool isNeedClick) {
  for (const auto& medal : _medals) medal->SetSprite("icon_medal_empty");
  size_t place = 0;
  // Medals fill the slots in the map's order, whatever their keys: keys 3 and 7 land in slots 0
  // and 1. An id without a row still uses up its slot, which stays empty.
  for (const auto& [position, id] : activeMedalId) {
    const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(id);
    if (row && place < _medals.size()) {
      _medals[place]->SetSprite(row->icon.Stored());
    } else {
      Log::Error("the medal {} at place {} can't be shown", id, place);
    }
    ++place;
  }
  _gangFlag->UpdateView(bean.gangFlagBean, isNeedClick);

  _scoreName->SetText(bean.name.Get());
  _scoreCurExp->SetText(std::to_string(bean.curScore));
  // At the top there is nothing more to reach.
  _scoreMaxExp->SetText(bean.nextScore > 0 ? std::to_string(bean.nextScore) : "–");
  _scoreProcess->SetValue(bean.nextScore > 0 ? static_cast<float>(bean.curScore) / static_cast<float>(bean.nextScore)
                                             : 1);
  _scoreIcon->SetSprite(bean.scoreIcon.Stored());
}

}  // namespace kx
