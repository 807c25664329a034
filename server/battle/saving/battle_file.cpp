// A battle's file: a checksum, the layouts of the records in it, and the battle, all in wire form.

#include "base/log.hpp"
#include "engine/data/digest.hpp"
#include "net/reflection.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/saved_states.hpp"
#include "server/world.hpp"

namespace server::battle_file {

// Packed as bytes of its own, a state can be skipped without knowing its layout. So a changed
// state costs only itself, and the rest of the battle still loads.
struct State {
  int32_t kind = 0;  ///< its place in `Head::states`
  kxio::Octets bytes;
};
using States = kxio::List<State>;

struct SavedCommander {
  int64_t role = 0;
  CommanderRecord record;
  States states;
};

struct SavedUnit {
  UnitRecord record;
  States states;
};

// Its layout text stands in the head and has to match exactly. A change to one of these records,
// unlike one to a state, therefore makes older files unreadable as a whole.
struct Body {
  BattleRecord record;
  States states;
  kxio::List<SavedCommander> commanders;
  kxio::List<SavedUnit> units;
};

struct StateKind {
  kxio::Text name;
  kxio::Text layout;
};

// Comes before the body and is decoded first, because it tells whether the body can be decoded at
// all and which state each `State::kind` means.
struct Head {
  kxio::Text layout;  ///< of the body
  kxio::List<StateKind> states;
};

}  // namespace server::battle_file

template struct kxio::Describe<server::battle_file::Head, server::battle_file::Body>;

namespace server {
namespace {

using battle_file::Body;
using battle_file::Head;

constexpr size_t CHECKSUM_SIZE = 8;  ///< hexadecimal digits

// Padded with zeros, so that it always fills CHECKSUM_SIZE: 0x1a2b becomes "00001a2b".
std::string ChecksumOf(std::string_view bytes) { return fmt::format("{:08x}", engine::Crc32(bytes)); }

battle_file::States PackStates(const Stateful& owner) {
  battle_file::States states;
  int32_t index = 0;
  for (const auto& [name, kind] : SavedStates()) {
    // The index also counts the states that this owner lacks, since it has to agree with the list
    // in the head, which WriteBattle fills in the same order. An owner with only the third state
    // gets a single entry, of kind 2.
    if (const void* state = kind.find(owner)) kxio::Write(*kind.type, state, states.Add({index}).bytes);
    ++index;
  }
  return states;
}

/// What the states of a file are today; null for those that are gone or have changed.
std::vector<const SavedState*> MatchStates(const Head& head) {
  // Keeps an entry for each state of the file, null ones included, so that the indices in the file
  // still hit the right one.
  std::vector<const SavedState*> kinds;
  for (const auto& [name, layout] : head.states) {
    const auto known = SavedStates().find(name.Stored());
    const bool fits = known != SavedStates().end() && kxio::Layout(*known->second.type) == layout.Stored();
    if (!fits) base::Log::Warning("practice server: the state {} has changed; battles begin it anew", name.Stored());
    kinds.push_back(fits ? &known->second : nullptr);
  }
  return kinds;
}

void UnpackStates(Stateful& owner, const battle_file::States& states, const std::vector<const SavedState*>& kinds) {
  for (const auto& [index, bytes] : states) {
    if (const SavedState* kind = kinds.at(index)) kxio::Read(*kind->type, kind->make(owner), bytes.Used());
  }
}

}  // namespace

std::string WriteBattle(const Battle& battle) {
  Head head{kxio::Layout(kxio::TypeOf<Body>())};
  for (const auto& [name, kind] : SavedStates()) head.states.Add({name, kxio::Layout(*kind.type)});
  Body body{battle, PackStates(battle)};
  for (const auto& [role, commander] : battle.commanders) body.commanders.Add({role, commander, PackStates(commander)});
  if (!battle.IsOver()) battle.ForEachUnit([&](const Unit& unit) { body.units.Add({unit, PackStates(unit)}); });

  // The head and the body share one buffer, and the checksum put in front covers both.
  kxio::Octets octets = kxio::Encode(head);
  kxio::Write(kxio::TypeOf<Body>(), &body, octets);
  const std::string_view bytes = kxio::AsText(octets.Used());
  return ChecksumOf(bytes).append(bytes);
}

std::unique_ptr<Battle> ReadBattle(World& world, const std::string& file) {
  // The limit keeps substr from throwing for a file shorter than a checksum. Its content is then
  // empty, and as it can't start with eight digits it is refused like any damaged one.
  const std::string_view content = std::string_view(file).substr(std::min(CHECKSUM_SIZE, file.size()));
  if (!file.starts_with(ChecksumOf(content))) throw std::invalid_argument("its checksum is wrong");
  const std::span<const uint8_t> bytes = kxio::AsBytes(content);
  Head head;
  // The head's length isn't stored: the number of bytes read tells where the body begins.
  const size_t headSize = kxio::Read(kxio::TypeOf<Head>(), &head, bytes);
  if (head.layout.Stored() != kxio::Layout(kxio::TypeOf<Body>()))
    throw std::invalid_argument("it is of another version");
  // Matched once for the whole file, so a changed state is logged once and not for each unit that
  // has it.
  const std::vector<const SavedState*> kinds = MatchStates(head);
  const auto body = kxio::Decode<Body>(bytes.subspan(headSize));

  auto battle = std::make_unique<Battle>(world, body.record);
  UnpackStates(*battle, body.states, kinds);
  for (const auto& [role, record, states] : body.commanders) {
    if (!world.roles.contains(role)) throw std::invalid_argument(fmt::format("there is no role {}", role));
    Commander& commander = battle->commanders.try_emplace(role, *battle, world.roles.at(role)).first->second;
    // Only the saved part is assigned; the battle and the role given at construction stay as they
    // are.
    static_cast<CommanderRecord&>(commander) = record;
    UnpackStates(commander, states, kinds);
  }
  for (const auto& [record, states] : body.units) {
    const WeaponInfoBean* kind = battle->FindKind(record.seen.objAttr.weaType);
    if (!kind) throw std::invalid_argument(fmt::format("there is no weapon {}", record.seen.objAttr.weaType));
    auto unit = std::make_unique<Unit>(*battle, *kind);
    static_cast<UnitRecord&>(*unit) = record;
    UnpackStates(*unit, states, kinds);
    battle->Adopt(std::move(unit));
  }
  // Comes last, when all commanders, units and states are back in place.
  battle->ForEachUnit([](Unit& unit) { unit.Refresh(); });
  return battle;
}

}  // namespace server
