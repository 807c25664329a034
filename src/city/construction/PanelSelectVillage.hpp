#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/client.hpp"

namespace kx {

/// Lets a player without a city found one on the site that he has selected. It is a flat panel, and goes once he has
/// one.
class PanelSelectVillage : public Component {
  COMPONENT_CLASS(PanelSelectVillage);

 public:
  void SetBorn(bool bBorn);

 private:
  void Wake() override;
  void OnSynCityList(const client::protocol::SynCityList::Data& list);
  void OnAddClick();

  Ref<Label> _lbInfo;
};

}  // namespace kx
