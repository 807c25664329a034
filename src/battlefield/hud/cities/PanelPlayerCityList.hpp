#pragma once

#include <optional>

#include "battlefield/hud/cities/PanelPlayerCityListItem.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class PanelTransportAdd;

/// Chooses the city that a transport starts from or goes to, while the transport's own window is collapsed. The second
/// tab holds the cities of others, by their owners.
class PanelPlayerCityList : public Component {
  COMPONENT_CLASS(PanelPlayerCityList);

 public:
  enum class SelectSide { Src, Dist };
  using Cities = std::optional<List<PlayerCityListItem>>;
  using CityId = std::optional<MapObjId>;

  // Kinds of transports.
  static constexpr int32_t OWN_LINE = 1;   ///< from one of the player's cities
  static constexpr int32_t DONATION = 4;   ///< from there to one of the alliance
  static constexpr int32_t ALLOTMENT = 5;  ///< from one of the alliance to any
  static constexpr int32_t GANG_LINE = 6;  ///< between two of the alliance

  /// `myCityId` and `alliesCityId` are chosen at first in the two tabs. `defaultId` is the transport's other end.
  void Init(Cities cityList1, Cities cityList2, const CityId& myCityId, const CityId& alliesCityId,
            const Ref<PanelTransportAdd>& panelTransportAdd, SelectSide side, const CityId& defaultId,
            int32_t transType);

 private:
  /// A line of the list of owners. The first one stands for all of them.
  struct Member {
    bool isAll = false;
    List<PlayerCityListItem> cities;
  };

  void Wake() override;
  void ShowTabs(int32_t transType);
  void ShowMembers(const List<PlayerCityListItem>& cities);
  void FillCity(const Ref<Object>& line, const PlayerCityListItem& city);
  void FillMember(const Ref<Object>& line, const Member& member);
  void OnItemSelected(Ref<Object> line);
  void OnItemClick_Member(Ref<Object> line);
  void OnConfirm();
  void OnClose();

  Ref<Toggle> _toggleMy, _toggleAllies;
  Ref<PanelScrollView> _go_scrollview_my, _go_scrollview_allies, _go_scrollview_members;
  Ref<Object> _nothingMine, _nothingOthers;
  Ref<Button> _objBtnConfirm;

  Ref<PanelTransportAdd> _panelTransportAdd;
  SelectSide _currentSide = SelectSide::Src;
  ShownList<PlayerCityListItem> _myCities, _alliesCities;
  ShownList<Member> _members;
  size_t _currMember = 0;
  std::optional<PlayerCityListItem> _currItem;  ///< a record, since lines show other cities as the list scrolls
};

}  // namespace kx
