/*
 * Lists the spoils of the battles that ended within 24 hours. Start asks for those battles,
 * OnBattles turns them into one flat list with a line for each booty, and the function bound in
 * Wake writes a line into its row. A refusal goes to FollowGangRefusal.
 */
#include "alliance/membership.hpp"
#include "alliance/widgets/goods_cell.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

using namespace lobby::protocol::gang;

/// How the spoils of the alliance's latest battles were shared out.
class PanelBootyDistributionBooties : public Component {
  COMPONENT_CLASS(PanelBootyDistributionBooties);

  // Keeps a booty together with the battle it came from, since the row shows both.
  struct Line {
    Booty booty;
    // The battle's instance, shown as its ID, and the id by which its battlefield is looked up.
    int32_t battle = 0, battlefield = 0;
  };

  void Wake() override;
  void Start() override;
  void OnBattles(const List<GangBattleBean>& battles);
  void OnClose() { ClosePopup(this); }

  Ref<PanelScrollView> _list;
  Ref<Object> _none;
  ShownList<Line> _lines;
};

COMPONENT(PanelBootyDistributionBooties) { Bind<&Self::_list, &Self::_none, &Self::OnClose>(type); }

static const char* StateKeyOf(const Booty& booty) {
  switch (booty.state) {
    case Booty::Assigned:
      return "SPOILS_ASSIGNED";
    case Booty::AutoAssigned:
      return "SPOILS_AUTO_ASSIGNED";
    case Booty::ToStore:
      return "SPOILS_STORED";
    // A state without a text of its own counts as still to be assigned.
    default:
      return "SPOILS_TO_BE_ASSIGNED";
  }
}

void PanelBootyDistributionBooties::Wake() {
  _lines.Bind(_list, [](const Ref<Object>& row, const Line& line) {
    // Null for a battlefield that the configs don't know; the row then shows the ID without a
    // name.
    const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(line.battlefield);
    ShowGoodsIn(row, line.booty.id, line.booty.num);
    WriteIn(row, "num", Format("×{0}", line.booty.num));
    WriteIn(row, "battle", Format("{0} (ID:{1})", battlefield ? battlefield->name.Get() : "", line.battle));
    WriteIn(row, "state", Localization::Get(StateKeyOf(line.booty)));
  });
}

void PanelBootyDistributionBooties::Start() {
  Request<LobbyGangOverBattleIn24HoursReq, LobbyGangOverBattleIn24HoursRep>(this, {}, {.isRepeated = true})
      .Then([this](const LobbyGangOverBattleIn24HoursRep::Data& reply) { OnBattles(reply.overBattleList); })
      .Else(FollowGangRefusal);
}

void PanelBootyDistributionBooties::OnBattles(const List<GangBattleBean>& battles) {
  List<Line> lines;
  for (const GangBattleBean& battle : battles) {
    // Two battles with 3 and 2 booties give 5 lines; a battle without any gives none.
    for (const auto& [key, booty] : battle.booty.bootys)
      lines.Add({booty, battle.battleInstanceId, battle.battlefieldPrototypeId});
  }
  _none->SetActive(lines.IsEmpty());
  _lines.Update(lines);
}

}  // namespace kx
