/*
 * Writes the battle figures of a role into five labels, or dashes into all five, so that nothing
 * of a role shown earlier stays behind.
 */
#include "lobby/role/pages/PanelCharacterInfoSub0.hpp"

#include "protocol/ls/gang.hpp"

namespace kx {

COMPONENT(PanelCharacterInfoSub0) {
  Bind<&Self::_level, &Self::_kills, &Self::_exp, &Self::_score, &Self::_rank>(type);
}

void PanelCharacterInfoSub0::UpdateInfo(const Any& data) {
  using ls::protocol::gang::RoleInfoBean;
  if (!data.Is<RoleInfoBean>()) {
    for (const auto& label : {_level, _kills, _exp, _score, _rank}) label->SetText("--");
    return;
  }
  const auto& bean = data.As<RoleInfoBean>();
  _level->SetText(std::to_string(bean.battleLevel));
  _kills->SetText(Format("{0}/{1}", bean.killCount, bean.deadCount));
  // A maximum of -1 stands for none: 250 points then read "250/--".
  _exp->SetText(Format("{0}/{1}", bean.battleExp, bean.battleMaxExp == -1 ? "--" : std::to_string(bean.battleMaxExp)));
  _score->SetText(std::to_string(bean.score));
  _rank->SetText(std::to_string(bean.battleRank));
}

}  // namespace kx
