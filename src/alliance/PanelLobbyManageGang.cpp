#include "alliance/PanelLobbyManageGang.hpp"

#include "config/alliance.hpp"
#include "engine/ui.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

void PanelLobbyManageGang::UpdateScoreLevelView(const Ref<Object>& stars, int32_t scoreLevel, const std::string& name) {
  constexpr int STARS = 3;
  const int lit = scoreLevel <= 1 ? 0 : (scoreLevel - 2) % STARS + 1;
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangBattlescoreLevel>().Get(scoreLevel);
  for (int i = 0; i < STARS; ++i) {
    const auto star = stars->Find(name + std::to_string(i))->Get<SpriteWidget>();
    if (row && !row->icon.IsEmpty()) star->SetSprite(row->icon.Stored());
    star->SetColor(i < lit ? Color{1, 1, 1, 1} : Color{0, 0, 0, 0.5f});
  }
}

}  // namespace kx
