#pragma once

#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "battlefield/situation/SituationImage.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/situation.hpp"

namespace kx {

class PanelSituationPopupMenu;

/// The left half of the situation window: the country with who holds what, the marks of cities and votes, the frame of
/// the camera's view, and the popup of a tapped territory. All on it is placed from its bottom left corner.
class SituationMap : public Component {
  COMPONENT_CLASS(SituationMap);

 public:
  using VoteRecord = ls::protocol::battlefield::DeclareWinInfoRep::Data;

  /// From a territory at `place` to the middle of its popup of `size`, which opens towards where there is room.
  static Vec2 PopUpOffset(Vec2 place, Vec2 size, float texWidth, bool isWideScreen);

  /// Shows these holders. What has changed is painted over the next frames, under the waiting mask.
  void Show(const SituationImage::Holders& cities);
  void ShowVote(const VoteRecord& vote);
  void OnCityBelongInfoRes(const ls::protocol::situation::CityBelongInfoRes::Data& holder);
  /// Moves the camera to the selected territory. False when there is none.
  bool LookAtSelection() const;

 private:
  void Wake() override;
  void InitTextureInfo();
  void SetMyViewPort();
  Task FillColor();
  void SaveSnapshot();
  void PlaceIcons();
  Ref<Object> IconOf(int32_t terId) const;
  void SetVoteDistributeinMap(const Map<int32_t, int32_t>& vote);
  Ref<Object> Place(const Ref<Object>& proto, int32_t terId, const Vec3& offset = {}) const;
  Vec3 PlaceOf(int32_t terId) const;

  void OnMapClick();
  void Select(std::optional<int32_t> terId);
  void ShowPopUpMenu();
  void OnLineClick(int32_t);

  Ref<TextureWidget> _texMapBG, _texMap, _texHighlight;
  Ref<Object> _spMap, _transLeftBottom, _vote_voteBox;
  Ref<Widget> _spMyLocation;
  Ref<Object> _protoItem, _protoNpcCity, _protoGang, _protoMonument, _protoMiracle, _ProtoSurrenders;
  Ref<Object> _spVoteYes, _spVoteNo;
  Ref<Object> _popUpMenu;  ///< the point that the popup stands on, with its tweens
  Ref<PanelSituationPopupMenu> _popUpLines;

  std::optional<SituationImage> _image;
  client::SituationDatas _situationData;
  SituationImage::Holders _cities;
  VoteRecord _vote;
  std::vector<Ref<Object>> _icons, _voteList;
  std::optional<int32_t> _lastTerId;  ///< the selected territory
  bool _isPainting = false;
};

}  // namespace kx
