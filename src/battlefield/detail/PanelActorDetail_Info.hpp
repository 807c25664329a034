#pragma once

#include <vector>

#include "app/kx.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/detail/ItemInfo.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/view.hpp"

namespace kx {

using ObjectDetail = ls::protocol::view::LCMapObjInfoRes::Data;

/// The first of a reply's records of one kind; an empty one where the server sent none.
template <class Record>
Record FirstOf(const List<Record>& records) {
  return records.IsEmpty() ? Record{} : records[0];
}

/// A page of the detail window: blocks of figures, two side by side, which scroll when there are many. The template is
/// the piece `DetailPage` for all of them; each class says which blocks it has.
class PanelActorDetail_Info : public Component {
  COMPONENT_CLASS(PanelActorDetail_Info);

 public:
  /// Empty for submarines and unknown weapons.
  static std::string GetDefenseTypeDesc(int32_t weaponId);

 protected:
  using Items = std::vector<ItemInfo>;

  /// Goes back to the top. A page is filled once, so this is true only the first time.
  bool BeginFilling();
  /// Adds a block. `title` is the key of a text; `text` stands above the rows.
  void GenerateOneTypeInfo(std::string_view title, const Items& items, const std::string& text = {});
  /// One across the whole page, with heads over its values and extras.
  void GenerateOneTypeInfoS(std::string_view title, const Items& items, std::string_view subTitle1,
                            std::string_view subTitle2);

 private:
  Ref<Object> AddBlock(const Ref<Object>& blockTemplate, std::string_view title, const Items& items);

  Ref<ScrollArea> _dragPanel;
  Ref<Object> _infoTable, _pairTemplate, _infoTemplate, _infoTemplateS;
  Ref<Object> _openPair;  ///< which has room for a second block
  bool _hasGenerated = false;
};

}  // namespace kx
