/*
 * Unpacks an archive into memory and makes textures, sounds and object trees from its files when
 * they are first asked for. An Asset is only a bundle and a file name; what it makes is kept in
 * the bundle's maps, so all assets of that file share it. Models and the templates of "Panels"
 * come from services of the world instead, so AddModels has to run before a model can be found.
 */
#include "resources/Bundle.hpp"

#include <pugixml.hpp>

#include "base/text.hpp"
#include "base/utf.hpp"
#include "engine/data/archive.hpp"
#include "engine/models/model_library.hpp"
#include "engine/models/models.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/template/templates.hpp"

namespace kx {
namespace {

// Cuts at the last dot: "tank.v2.svg" gives "tank.v2". A name without a dot stays whole. The
// result points into the argument and must not outlive it.
std::string_view WithoutEnding(std::string_view name) { return name.substr(0, name.rfind('.')); }

/// Drawings become as large as they say, with two pixels for each of their units.
Image ReadPicture(const std::string& name, const std::string& bytes) {
  if (!name.ends_with(".svg")) return Image::Decode(bytes);
  pugi::xml_document document;
  document.load_buffer(bytes.data(), bytes.size());
  const pugi::xml_node svg = document.child("svg");
  float width = svg.attribute("width").as_float(), height = svg.attribute("height").as_float();
  // If either side is missing, both come from the view box: "0 0 64 32" gives 64 by 32 units, so
  // 128 by 64 pixels. If that fails too, the clamp below still leaves one pixel.
  if (width <= 0 || height <= 0) {
    std::sscanf(svg.attribute("viewBox").value(), "%*f %*f %f %f", &width, &height);
  }
  const auto pixels = [](float units) { return std::clamp(static_cast<int>(units * 2), 1, 2048); };
  return Image::FromSvg(bytes, pixels(width), pixels(height));
}

}  // namespace

std::string_view Asset::Bytes() const { return _bundle->_files.at(_name); }

std::string_view Asset::Text() const { return WithoutByteOrderMark(Bytes()); }

TexturePtr Asset::Texture() const {
  // The entry exists before decoding, so a picture that fails stays null and isn't tried again.
  const auto [known, isNew] = _bundle->_textures.try_emplace(_name);
  const bool isText = _name.ends_with(".xml") || _name.ends_with(".csv") || _name.ends_with(".txt");
  if (isNew && !isText) {
    Guard(_bundle->_name + "/" + _name, [&, &texture = known->second] {
      texture = engine::Texture::Make(ReadPicture(_name, _bundle->_files.at(_name)));
    });
  }
  return known->second;
}

AudioClipPtr Asset::Sound() const {
  const auto [known, isNew] = _bundle->_sounds.try_emplace(_name);
  if (isNew) {
    Guard(_bundle->_name, [&, &sound = known->second] {
      const std::string name = _name.substr(0, _name.rfind('.'));
      sound = std::make_shared<AudioClip>(name, _bundle->_files.at(_name));
    });
  }
  return known->second;
}

std::shared_ptr<engine::Material> Asset::Material() const {
  const Ref<Object> model = *this;
  const auto renderer = model ? model->Below<MeshRenderer>(true) : Ref<MeshRenderer>();
  return renderer ? renderer->SharedMaterial() : nullptr;
}

Asset::operator Ref<Object>() const {
  // Asked before the bundle is looked at, since models are known by name across packages.
  if (_name.ends_with(ModelLibrary::Ending)) return World::Current().Service<Models>().Find(WithoutEnding(_name));
  if (!_bundle || !_name.ends_with(".xml")) return {};
  auto& templates = World::Current().Service<Templates>();
  const std::string stem(WithoutEnding(_name));
  // These trees belong to the service, so Unload doesn't destroy them.
  if (_bundle->_name == "Panels") return templates.Find(stem);
  const auto [known, isNew] = _bundle->_templates.try_emplace(_name);
  if (isNew) known->second = templates.Read(_bundle->_files.at(_name), stem);
  return known->second;
}

Bundle::Bundle(std::string name, std::string_view archive) : _name(std::move(name)) {
  Unpack(archive, [&](const std::string& file, std::string bytes) { _files[file] = std::move(bytes); });
}

const std::string* Bundle::FindName(std::string_view asset) const {
  if (const auto exact = _files.find(asset); exact != _files.end()) return &exact->first;
  // Without the ending, and then with other capitals.
  for (const std::string_view wanted : {asset, WithoutEnding(asset)}) {
    // Files are sorted, so "tank." lands on "tank.svg". For "tank.png" the first round finds
    // nothing and the second, without the ending, does.
    const auto next = _files.lower_bound(std::string(wanted) + ".");
    if (next != _files.end() && WithoutEnding(next->first) == wanted) return &next->first;
  }
  for (const auto& [file, bytes] : _files) {
    if (EqualsIgnoringCase(WithoutEnding(file), WithoutEnding(asset))) return &file;
  }
  return nullptr;
}

void Bundle::AddModels() const {
  for (const auto& [file, text] : _files) {
    if (file.ends_with(ModelLibrary::Ending))
      World::Current().Service<Models>().Add(std::string(WithoutEnding(file)), text);
  }
}

void Bundle::Unload() {
  // The map is emptied first, so a later request reads the template anew instead of getting a
  // destroyed tree.
  for (auto& [name, root] : std::exchange(_templates, {})) {
    if (root) root->Destroy();
  }
}

}  // namespace kx
