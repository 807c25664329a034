/*
 * Makes an object for each active decoration whose model is found, and hands it over to the
 * behaviour on it.
 */
#include "battlefield/map/decorations/ActiveDecoLoader.hpp"

#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/decorations/IActiveDeco.hpp"
#include "battlefield/map/decorations/decoration_models.hpp"

namespace kx {

COMPONENT(ActiveDecoLoader) {}

void ActiveDecoLoader::Start() {
  for (const auto& decoration : TerrainDatabase::DecorationDis().activeDecos) CreateDecoObject(decoration);
}

void ActiveDecoLoader::CreateDecoObject(const path::ActiveDecoration& decoration) {
  const auto model = FindDecorationModel(decoration.modelId);
  // FindDecorationModel has logged it already.
  if (!model) return;
  const auto object = Object::Copy(model, &GetObject());
  PlaceDecoration(*object, *model, decoration.pos, decoration.angle);
  if (const auto behaviour = object->Get<IActiveDeco>()) {
    // The scale is only passed on, not set here: the behaviour decides what to do with it.
    behaviour->InitActiveDeco(decoration.paramMap, decoration.scale);
  } else {
    // The object stays where it was put, just without parameters.
    Log::Warning("Can't found IActiveDeco of {}", decoration.id);
  }
}

}  // namespace kx
