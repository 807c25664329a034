#pragma once

#include <vector>

#include "protocol/ls/globallist.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// The player's areas, the centres of one area, or the annexes of one centre. What has been opened stays above the list
/// as a header, with the button that closes it.
class PanelCityListCity : public Component {
  COMPONENT_CLASS(PanelCityListCity);

 public:
  /// Asks anew for what it shows.
  void Refresh();
  /// Leaves so much room below the list.
  void ResizePanel(int32_t downHeight);

 private:
  using Area = ls::protocol::globallist::CityListArea;
  using Centre = ls::protocol::globallist::CityListAreaCenter;
  using CityListAnnexeRes = ls::protocol::globallist::CityListAnnexeRes;
  using CityListAreaRes = ls::protocol::globallist::CityListAreaRes;
  enum Layer { Areas, Centres, Annexes };

  void Wake() override;
  void RequestCityListAnnex();
  void OnCityListAreaRes(const CityListAreaRes::Data& reply);
  void OnCityListAnnexeRes(const CityListAnnexeRes::Data& reply);
  void Follow(const Area& opened);
  void UpdateLayer();
  void ShowLines(size_t count);
  void FillLine(Object& line, size_t index);

  // Null when there is no such one any more.
  const Area* AreaAt(size_t index) const;
  const Centre* CentreAt(size_t index) const;  ///< of the opened area

  // Taps on a line or a header, and on its button.
  void OnLayer1ItemClick(Ref<Object> line);
  void OnLayer2ItemClick(Ref<Object> line);
  void OnLayer3ItemClick(Ref<Object> line);
  void OnLayer1Click(Ref<Object> button);
  void OnLayer2Click(Ref<Object> button);

  std::vector<Ref<PanelScrollView>> _lists;  ///< by layer
  Ref<Object> _layer1, _layer2;              ///< the headers
  Ref<Object> _empty;

  List<Area> _areaData;
  CityListAnnexeRes::Data _annexData;
  Layer _curLayer = Areas;   ///< what the player has asked for
  Layer _lastLayer = Areas;  ///< what he sees until the answer comes
  size_t _layer1_index = 0, _layer2_index = 0;
};

}  // namespace kx
