#include "battlefield/chips/ChipManager.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "config/combat.hpp"
#include "engine/space/lod_group.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

constexpr float DAMP = 12;  ///< the part of a chip's way to its pile that a frame makes, for each second it lasts
const std::string SPRITE_NAME_NPC = "gang_Badge_1008";
/// By `DiplomacyType`: the player's own lie on top, then friends, neutrals and enemies.
constexpr int32_t dipValues[] = {4, 1, 3, 2, 1, 4};

bool IsTerrainBusy() { return FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level1); }

/// Its owner's badge; empty for who has none.
const std::string& LogoNameOf(const Actor& actor) {
  static const std::string NONE;
  if (actor.Id().isNpc()) return SPRITE_NAME_NPC;
  return actor.GangId() > 0 ? actor.Attr().gangIcon.Stored() : NONE;
}

/// At the farthest layer; at the one before it icons are half as large.
float IconScaleOf(int32_t armyType) {
  const bool isLarge = Actor::IsCity(armyType) || (armyType >= 306 && armyType <= 310);
  return isLarge ? 1 : 0.618f;
}

}  // namespace

COMPONENT(ChipManager) {}

Task ChipManager::BringUp() {
  while (!ResourceLoader::IsReady()) co_await NextFrame();
  TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange);
  ActorManager::Instance()->OnActorExposed.Add(this, &Self::OnActorExposed);
  Selector::Instance()->OnSelectionChange.Add(this, &Self::OnSelectionChange);
  LoadResource();
  co_await Frames(4);
  if (IsFarLayer()) ChangeToLayer(ZoomLayerIndex());
}

void ChipManager::LoadResource() {
  const auto border = [](std::string_view name) {
    return ResourceLoader::LoadFromKernelBundle("share_03", name).Material();
  };
  const MaterialPtr mine = border("chip_blue"), enemy = border("chip_red");
  dipMats = {mine, enemy, border("chip_green"), border("chip_yellow"), enemy, mine};
  // A selected chip has a bright rim, and whose it is stays on its face.
  std::ranges::transform(dipMats, _selectedMats.begin(), [this](const MaterialPtr& plain) {
    Material selected = plain ? *plain : Material();
    selected.tintColor = std::exchange(selected.color, _clrSelected);
    return Share(std::move(selected));
  });
  for (size_t size = 0; size < SIZES; ++size)
    _templates[size] = ResourceLoader::LoadFromKernelBundle("Troops_Share", "chip_model_" + std::to_string(size));
}

// Zoom layers.

void ChipManager::ChangeToLayer(int32_t layerNew) {
  if (layerNew >= FIRST_FAR_LAYER) {
    _currentLayerParam = _layerParams.at(layerNew == FIRST_FAR_LAYER ? 0 : 1);
    StartBuild();
  } else {
    StopBuild();
    RestoreToModel();
  }
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) ProcessActorLOD(*actor);
}

Vec3 ChipManager::ModelScale() { return Vec3{1, 1, 1} * (ZoomLayerIndex() == 0 ? 0.8f : 1.6f); }

void ChipManager::ProcessActorLOD(const Actor& actor) {
  if (!actor.CurrentPresenter()) return;
  Object& model = actor.CurrentPresenter()->GetObject();
  if (actor.IsTroop()) {
    StopMotions(&model);
    if (model.Scale() == ModelScale()) return;
    if (!actor.IsVisible()) return model.SetScale(ModelScale());
    return ScaleTo(&model, ModelScale(), {.seconds = SCALE_SECONDS});
  }
  Presenter* presenter = actor.PresenterAs<Presenter>();
  if (!presenter) return;
  const int32_t layer = ZoomLayerIndex();
  if (const auto details = model.Get<LodGroup>()) details->ForceLevel(std::max(layer - 1, 0));
  if (IsFarLayer() && actor.IsCenterBuilding())
    presenter->SetIconScale(IconScaleOf(actor.ArmyType()) * (layer == FIRST_FAR_LAYER + 1 ? 1 : 0.5f));
}

// Piles.

void ChipManager::StartBuild() {
  StopBuild();
  _build = Run(RebuildPiles());
}

void ChipManager::StopBuild() {
  if (_build) std::exchange(_build, {}).Stop();
}

/// One step in a frame, round after round.
Task ChipManager::RebuildPiles() {
  while (true) {
    while (IsTerrainBusy()) co_await NextFrame();
    ValidateChipsActor();
    co_await NextFrame();
    CreateChips();
    co_await NextFrame();
    std::vector<Loose> loose = CollectChips();
    while (!loose.empty() && !IsTerrainBusy()) {
      BuildPile(loose, ++_lastPileId);
      co_await NextFrame();
    }
  }
}

void ChipManager::ValidateChipsActor() {
  const auto actors = ActorManager::Instance();
  std::vector<MapObjId> gone;
  for (auto& [id, chip] : _chips) {
    const auto actor = actors->TryGetActor(id);
    if (actor && actor->Exposed()) {
      UpdateChipActor(chip, *actor);
    } else {
      StackChip(chip);
      gone.push_back(id);
    }
  }
  for (const MapObjId& id : gone) _chips.Remove(id);
}

/// The player has to see at once what he has tapped, and a round of piles may take seconds.
void ChipManager::OnSelectionChange() {
  for (auto& [id, chip] : _chips) {
    if (const auto actor = ActorManager::Instance()->TryGetActor(id)) UpdateChipActor(chip, *actor);
  }
}

void ChipManager::CreateChips() {
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (actor->IsTroop() && actor->Exposed() && !_chips.Contains(id)) _chips.Add(id, CreateChip(*actor));
  }
}

/// A round of piles may take seconds, and who comes into sight is to be seen at once.
void ChipManager::OnActorExposed(Ref<Actor> actor) {
  if (_build && actor->IsTroop() && !_chips.Contains(actor->Id())) _chips.Add(actor->Id(), CreateChip(*actor));
}

std::vector<ChipManager::Loose> ChipManager::CollectChips() {
  std::vector<Loose> loose;
  loose.reserve(_chips.Size());
  for (auto& [id, chip] : _chips) loose.push_back({chip.ActorPosition(), GetRadiusByChipSize(chip.Size()), &chip});
  return loose;
}

/// Takes the last loose chip, and all that are close to that one. The largest lie at the bottom.
void ChipManager::BuildPile(std::vector<Loose>& loose, int32_t pileId) {
  const Loose seed = loose.back();
  loose.pop_back();
  std::vector<Chip*> pile{seed.chip};
  Vec3 centre = seed.position;
  std::erase_if(loose, [&](const Loose& other) {
    const float reach = (seed.radius + other.radius) * _currentLayerParam._chipScale.x;
    if (!(SqrLength(other.position - seed.position) < reach)) return false;
    pile.push_back(other.chip);
    centre += other.position;
    return true;
  });
  centre = centre / static_cast<float>(pile.size());

  std::ranges::stable_sort(pile, {}, [](const Chip* chip) {
    return std::tuple(-static_cast<int>(chip->Size()), chip->_diplomacyValue, chip->ArmyType());
  });
  for (size_t k = 0; k < pile.size(); ++k) {
    const float height = static_cast<float>(k) * _currentLayerParam._chipThickness;
    if (pile[k]->JoinPile(pileId, {centre.x, height, centre.z}, k + 1 == pile.size())) _gliding.insert(pile[k]);
  }
}

float ChipManager::GetRadiusByChipSize(ChipSize size) const {
  return size == ChipSize::S ? _radiusSmall : size == ChipSize::M ? _radiusMiddle : _radiusLarge;
}

void ChipManager::Frame() {
  const float part = std::min(World::Current().FrameTime() * DAMP, 1.0f);
  std::erase_if(_gliding, [part](Chip* chip) { return !chip->Glide(part); });
}

Picks ChipManager::Pick(const Ray& ray) const {
  constexpr float REACH = 4000;
  const auto hit = IsFarLayer() ? RayCast(ray, "DropShadow", REACH) : std::nullopt;
  if (!hit) return {};
  const auto tapped =
      std::ranges::find_if(_chips, [&](auto& entry) { return hit->object->IsBelow(*entry.second.GetObject()); });
  if (tapped == _chips.end() || tapped->second.PileId() == Chip::NO_PILE) return {};
  Picks picks;
  for (const auto& [id, chip] : _chips) {
    if (chip.PileId() == tapped->second.PileId()) picks.push_back(chip.Pick(id));
  }
  PutShipsLast(picks);
  // The first one decides which orders are offered, and an enemy may lie in the pile.
  std::ranges::stable_partition(picks, &PickInfo::IsMy);
  return picks;
}

// Single chips.

Chip ChipManager::CreateChip(Actor& actor) {
  const int32_t level = Actor::GetLevelByArmyNum(actor.Attr().curNum, actor.WeaponType());
  if (level > static_cast<int32_t>(SIZES))
    Log::Error("Error Chip Size Num = {} WeaponType = {} ChipSize = {}", actor.Attr().curNum, actor.WeaponType(),
               SIZES);
  const ChipSize size = Chip::GetChipSizeByLevel(level);
  std::vector<Chip>& pool = GetPollByChipSize(size);
  if (pool.empty()) pool.emplace_back(size, _templates[static_cast<size_t>(size)], &GetObject());
  Chip chip = std::move(pool.back());
  pool.pop_back();
  chip.Show(actor);
  chip.JoinPile(++_lastPileId, actor.TransformPos(), true);  // a pile of its own until the next round
  actor.SetPileUp(true);
  UpdateChipActor(chip, actor);
  return chip;
}

void ChipManager::UpdateChipActor(Chip& chip, const Actor& actor) {
  chip.Follow(actor, _currentLayerParam._chipScale);
  const auto relation = static_cast<size_t>(actor.Relation());
  chip._diplomacyValue = dipValues[relation];
  chip.SetBorder((actor.IsSelected() ? _selectedMats : dipMats)[relation]);
  chip.SetLogo(LogoOf(chip, LogoNameOf(actor)));
}

/// All chips of one logo share its material, so that they are drawn together.
const MaterialPtr& ChipManager::LogoOf(const Chip& chip, const std::string& picture) {
  constexpr int LOGO_QUEUE = 2021;
  const auto [entry, isNew] = _logos.try_emplace(picture);
  if (!isNew || picture.empty()) return entry->second;
  const TexturePtr texture = ResourceLoader::LoadTexture("icon_badge", picture);
  if (texture != Texture::Missing()) {
    entry->second = Share(*chip.PlainLogo());
    entry->second->texture = texture;
    entry->second->queue = LOGO_QUEUE;
  }
  return entry->second;
}

void ChipManager::StackChip(Chip& chip) {
  _gliding.erase(&chip);
  chip.Hide();
  GetPollByChipSize(chip.Size()).push_back(std::move(chip));
}

void ChipManager::RestoreToModel() {
  for (auto& [id, chip] : _chips) {
    if (const auto actor = ActorManager::Instance()->TryGetActor(id)) actor->SetPileUp(false);
    StackChip(chip);
  }
  _chips.Clear();
}

}  // namespace kx
