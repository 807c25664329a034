/*
 * Builds a scene from its XML file: an "Object" element becomes an object, and the names in its
 * "class" attribute become components, added in the order written. `Install` hands `Build` to the
 * world, which calls it with a scene's name. A file that can't be loaded throws, while an unknown
 * class is logged and left out.
 */
#include "app/scenes/Scenes.hpp"

#include <pugixml.hpp>

#include "app/kx.hpp"
#include "base/text.hpp"
#include "engine/template/templates.hpp"
#include "resources/Localization.hpp"

namespace kx {
namespace {

/// An object's attributes go to each of its components that has such a field.
void Configure(Component& component, pugi::xml_node node) {
  for (const pugi::xml_attribute attribute : node.attributes()) {
    // An attribute that matches no field is passed over in silence, so a misspelt one leaves the
    // field as it was.
    if (const auto* field = component.GetType().FindField(attribute.name())) field->Read(component, attribute.value());
  }
}

void Build(const std::string& scene) {
  const std::string path = Templates::Folder() / "scenes" / (scene + ".xml");
  pugi::xml_document file;
  if (const auto result = file.load_file(path.c_str()); !result) {
    throw std::runtime_error(path + ": " + result.description());
  }
  for (const pugi::xml_node node : file.document_element().children("Object")) {
    const auto object = Object::Create(node.attribute("name").value());
    for (const std::string& name : SplitFilled(node.attribute("class").value(), " ")) {
      if (const auto* type = engine::Type::Find(name)) {
        World::Current().Assemble([&] { Configure(*object->Add(*type), node); });
      } else {
        Log::Error("{}: there is no class \"{}\"", path, name);
      }
    }
  }
}

}  // namespace

void Scenes::Install(World& world) {
  Localization::instance();  // the very first screen has words, too
  world.SetSceneBuilder(&Build);
}

}  // namespace kx
