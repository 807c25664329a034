#pragma once

#include "app/kx.hpp"
#include "config/alliance.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/gang.hpp"

namespace kx {

namespace path {
struct Policy;
}

using GangTech = path::LobbyGangTechinfo;
using GangTechTree = lobby::protocol::gang::LobbyGangTechInfoTreeRep::Data;

bool IsUnderStudy(const GangTechTree& tree, const GangTech& tech);
bool HasPrerequisites(const GangTechTree& tree, const GangTech& tech);
/// Ignores whether another one is under study, which the lobby refuses with a text of its own.
bool CanStudy(const GangTechTree& tree, const GangTech& tech, int32_t centreLevel);

/// The first level of a policy, which lends an effect its icon and description. Null when there is none.
const path::Policy* PolicyOfEffect(int32_t policyId);
TexturePtr PictureOf(const GangTech& tech);
/// With up to seven digits.
std::string GangGoldText(float gold);

/// What a card of the tree and the window of a technology both show: picture, kind, name and what it takes.
class GangTechFacts : public Component {
  COMPONENT_CLASS(GangTechFacts);

 public:
  void Show(const GangTechTree& tree, const GangTech& tech);
  Ref<Label> TimeLabel() const { return _lbTime; }

 private:
  Ref<TextureWidget> _icon;
  Ref<SpriteWidget> _type;
  Ref<Object> _super;
  Ref<Label> _lbName, _lbTime, _lbLv, _lbPoints, _lbGold;
};

}  // namespace kx
