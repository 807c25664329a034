#pragma once

#include <optional>

#include "city/construction/BuildingWatch.hpp"
#include "city/construction/building_texts.hpp"
#include "net/shared_record.hpp"
#include "protocol/ls/common.hpp"
#include "troops/production.hpp"

namespace kx {

class PanelQueue;
class TabStrip;
struct QueueItemData;

/// The selected arsenal: the weapons that it can make, its city's stock, and its queue.
class PanelManufacture : public Component {
  COMPONENT_CLASS(PanelManufacture);

 public:
  /// For guides: scrolls to a weapon of the army as soon as it is listed. Only the first call has an effect.
  void SetViewPosition(int32_t id);

 private:
  using CreateUnitInfo = ls::protocol::army::CreateUnitInfo;
  using ManufactureInfoRes = ls::protocol::army::ManufactureInfoRes;

  void Start() override;
  void Frame() override;
  void SendInfoReq();
  void Follow();
  void OnSynCityList(const SharedRecord&) { Follow(); }
  void OnManufactureInfoRes(const ManufactureInfoRes::Data& reply);

  /// The stock, with money and people as goods.
  Stocks Held() const;
  /// The server time at which the free use of a weapon's technology ends; 0 when it isn't free.
  int64_t GetTechFreeTime(int32_t id) const;

  void OnToggleCatalog(int);
  /// Asks the server again, and sorts the cards anew by the answer.
  void RebuildCatalog();
  void SortCatalog();
  void UpdateCatalog();
  void WatchFreeTimes();
  void UpdateInfo();
  void UpdateQueue();
  Task LockPosition(int32_t id);

  void OnCatalogClick(Ref<Object> card);
  void OnShowDetail(Ref<Object> button);
  void OnBuildCallback(int32_t weaponId, bool needOpenTech, int32_t num);
  void OnItemCancel(const QueueItemData& entry);
  void OnUnlockWeaponRes(const ls::protocol::army::UnlockWeaponRes::Data& reply);
  void OnClose();

  Ref<Object> _content, _tips, _typeProto, _nothing;
  Ref<ScrollArea> _catalogPane;
  Ref<TabStrip> _tabs;
  Ref<PanelQueue> _queue;
  Ref<Label> _lbMoney, _lbSteel, _lbOil, _lbRubber, _lbRareMetal;

  MapObjId _factory;
  BuildingWatch _watch;
  std::optional<int32_t> _level;  ///< of the arsenal
  Map<int32_t, int32_t> _needFactoryLevelDic;
  std::optional<ManufactureInfoRes::Data> _data;
  std::vector<CreateUnitInfo> _infos;  ///< in the order of the cards
  Map<int32_t, int32_t> _places;       ///< of the cards, by weapon; kept, so that a reply doesn't reorder them
  bool _hasLockedPosition = false, _isLost = false;
};

}  // namespace kx
