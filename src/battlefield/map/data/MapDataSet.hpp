#pragma once

#include "net/record.hpp"

// The data of one battlefield's map, as its archive and the cache file hold them. Positions are (x, z) in map units;
// a cell is 64 units wide. Territories go by the code of their `KeyPoint`.

namespace kx::path {

struct Vec2 {
  float x = 0, y = 0;
};

struct Vec2Int {
  int32_t x = 0, y = 0;
};

struct Vec3 {
  float x = 0, y = 0, z = 0;
};

/// A cell's part in the terrain model that covers it, see `TerrainTileSet`.
struct MapCell {
  uint8_t _mid = 0;  ///< the model
  uint8_t _gid = 0;  ///< the model's cell; 0 is its anchor
};

struct Neighbor {
  List<int32_t> neighbors;
};

/// Where a territory has room for buildings.
struct Slot {
  Vec2Int centerBuilding;
  Vec2 centerBuildingAngle;
  Map<Vec2Int, Vec2> affiliatedBuilding;  ///< position and angle
};

/// The grid of cells, row by row, and the territories on it.
struct MapDefine {
  int32_t _version = 0;
  int32_t _width = 0;  ///< cells on each side of the map
  List<MapCell> _cells;
  List<int32_t> _keyPoints;  ///< the territories
  List<int16_t> _ters;       ///< for each cell the index of its territory in `_keyPoints`; -1: none
  Map<int32_t, Neighbor> _neighborsMap;
  Map<int32_t, Slot> _slots;  ///< by territory
  List<Text> models;
};

/// An area that players choose from.
struct AreaDepictInfo {
  int32_t id = 0;
  Text name;
  int64_t gangId = 0;
  bool available = true;
};

struct TerDepictInfo {
  int32_t id = 0;
  Text name;
  int32_t clevel = 0;  ///< of its garrison
  int64_t belong = 0;  ///< 10: a special city that belongs to no player
  bool available = true;
  int32_t vPoint = 0;  ///< victory points for each minute
};

struct TerMiracle {
  int32_t modelId = 0;
};

/// A territory's pixels on the situation map, packed like the code of a `KeyPoint`: kind 1 is its outline, 2 the inner
/// edge, any other its inside.
struct SubAreaCut {
  List<int32_t> terList;
};

/// A territory where a commander begins.
struct TerCampInfo {
  int32_t id = 0;      ///< the territory
  int32_t campId = 0;  ///< the area
  int32_t number = 0;  ///< its turn in this area, from 1
};

/// The areas and territories as pictures show them.
struct Subarea {
  Map<int32_t, uint8_t> subarea;  ///< the area of each territory
  Bytes cutarea;                  ///< the area of each pixel of a square picture, row by row from the bottom; 0: none
  Map<int32_t, AreaDepictInfo> areaDepictInfo;  ///< by area, from 1
  Map<int32_t, TerDepictInfo> terDepictInfo;    ///< by territory
  Map<int32_t, TerMiracle> terMiracleInfo;
  Map<int32_t, SubAreaCut> cuts;          ///< by territory
  Map<int32_t, TerCampInfo> terCampInfo;  ///< by territory
};

struct ResourceDisAttr {
  int32_t resId = 0;
  int32_t total = 0;
};

struct ResourceGrowAttr {
  List<ResourceDisAttr> growattrs;
};

/// What the territories yield.
struct ClientDistributeInfo {
  Map<int32_t, ResourceGrowAttr> info;  ///< by territory
};

/// A line through the map.
struct PathBean {
  List<Vec2> v2List;
};

/// The roads, by the territories at their two ends.
struct MapRoadInfo {
  Map<Vec2Int, PathBean> pathMap;
};

struct Decoration {
  int32_t id = 0;  ///< the model, a `TerrainDecoration`
  float scale = 0;
  Vec2 pos;
  Vec2 angle;  ///< the direction it faces; (0, 0): as the model does
};

/// A decoration that does something, at some time of day for example.
struct ActiveDecoration {
  int32_t id = 0;
  Vec3 scale;
  Vec2 pos;
  Vec2 angle;
  int32_t modelId = 0;       ///< a `TerrainDecoration`
  Map<Text, Text> paramMap;  ///< "start_time", "end_time", "anim_id"
};

struct Decorations {
  List<Decoration> decorations;
  List<ActiveDecoration> activeDecos;
};

struct CameraTripNode {
  Vec3 position;
  Vec3 rotation;  ///< in degrees
  float frametime = 0;
};

/// A way for the camera to fly, with a text to read.
struct CameraTripBean {
  int32_t id = 0;
  Text infoGlobal;  ///< the caption of the whole trip
  Text info;        ///< written out letter by letter
  List<CameraTripNode> path;
  int32_t missionId = 0;
};

struct CameraTrip {
  List<CameraTripBean> cameraTrips;
};

struct MapDataSet {
  int64_t _version = 0;  ///< of the address that the map came from
  MapDefine _map;
  Subarea _subarea;
  ClientDistributeInfo _resdisClient;
  MapRoadInfo _road;
  Decorations _decorations;
  CameraTrip _camTrip;
};

}  // namespace kx::path
