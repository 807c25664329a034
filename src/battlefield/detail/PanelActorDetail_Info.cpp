/*
 * Builds the blocks of a detail page by copying templates and writing into their parts by path. A
 * page calls BeginFilling, then adds its blocks in the order in which they are to stand. AddBlock
 * puts them two to a pair, and _openPair carries the half-filled pair from one call to the next.
 */
#include "battlefield/detail/PanelActorDetail_Info.hpp"

#include "base/format.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

namespace {

// Hides a part whose text is empty, so an optional title, text or extra leaves no blank label
// behind. The path must exist in the template.
void WritePart(const Ref<Object>& parent, std::string_view path, const std::string& text) {
  const auto part = parent->Find(path);
  part->Get<Label>()->SetText(text);
  part->SetActive(!text.empty());
}

std::string TextOrNone(std::string_view key) { return key.empty() ? "" : Localization::Get(std::string(key)); }

}  // namespace

COMPONENT(PanelActorDetail_Info) {
  Bind<&Self::_dragPanel, &Self::_infoTable, &Self::_pairTemplate, &Self::_infoTemplate, &Self::_infoTemplateS>(type);
}

// Goes from the weapon to its army type and from there to the defence type. Only 1 to 6 give a
// text: 2 asks for DEFENCE_TYPE_2, while 7 gives an empty string.
std::string PanelActorDetail_Info::GetDefenseTypeDesc(int32_t weaponId) {
  constexpr int32_t INFANTRY = 1, SHIP = 6;
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  const auto* kind = weapon ? ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(weapon->armyType) : nullptr;
  if (!kind || kind->defenceType < INFANTRY || kind->defenceType > SHIP) return "";
  return Localization::Get(Format("DEFENCE_TYPE_{0}", kind->defenceType));
}

// The scroll position is reset on each call, also when the page is already filled and the caller
// then stops.
bool PanelActorDetail_Info::BeginFilling() {
  _dragPanel->ResetPosition();
  return !std::exchange(_hasGenerated, true);
}

Ref<Object> PanelActorDetail_Info::AddBlock(const Ref<Object>& blockTemplate, std::string_view title,
                                            const Items& items) {
  // Takes the open pair and clears it in one step. The first block finds none, makes a pair and
  // leaves it open; the second takes that one; the third starts a new pair.
  Ref<Object> pair = std::exchange(_openPair, nullptr);
  if (!pair) {
    _openPair = pair = Object::Copy(_pairTemplate, _infoTable);
    pair->SetActive(true);
  }
  const auto block = Object::Copy(blockTemplate, pair);
  block->SetActive(true);
  WritePart(block, "Head/Title", TextOrNone(title));
  FillRows(block->Find("Items"), block->Find("Items/Item"), items, [](const Ref<Object>& row, const ItemInfo& item) {
    WritePart(row, "Name", item._name);
    WritePart(row, "Value", item._value);
    WritePart(row, "Extra", item._extra);
  });
  return block;
}

void PanelActorDetail_Info::GenerateOneTypeInfo(std::string_view title, const Items& items, const std::string& text) {
  WritePart(AddBlock(_infoTemplate, title, items), "Text", text);
}

void PanelActorDetail_Info::GenerateOneTypeInfoS(std::string_view title, const Items& items, std::string_view subTitle1,
                                                 std::string_view subTitle2) {
  // A wide block needs a pair to itself. Clearing before keeps it out of a half-filled pair, and
  // clearing after keeps the next block from joining the pair that AddBlock has just opened.
  _openPair = nullptr;
  const auto block = AddBlock(_infoTemplateS, title, items);
  _openPair = nullptr;
  WritePart(block, "Head/SubTitle1", TextOrNone(subTitle1));
  WritePart(block, "Head/SubTitle2", TextOrNone(subTitle2));
}

}  // namespace kx
