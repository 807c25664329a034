#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/kx.hpp"
#include "engine/audio/clip.hpp"
#include "engine/draw/texture.hpp"

namespace engine {
struct Material;
}

namespace kx {

class Bundle;

/// A file of a package, as whatever it is needed as. There may be none: ask before use.
class Asset {
 public:
  Asset() = default;
  Asset(std::shared_ptr<Bundle> bundle, std::string name) : _bundle(std::move(bundle)), _name(std::move(name)) {}

  explicit operator bool() const { return _bundle != nullptr; }
  bool operator==(const Asset&) const = default;

  /// With its ending.
  const std::string& Name() const { return _name; }
  std::string_view Bytes() const;
  /// Without a byte-order mark.
  std::string_view Text() const;
  /// None when it is no picture.
  TexturePtr Texture() const;
  /// None when it is no sound.
  AudioClipPtr Sound() const;
  /// That of a model's first mesh; none when it is no model.
  std::shared_ptr<engine::Material> Material() const;
  /// A tree to copy; none when it is neither a template nor a model.
  operator Ref<Object>() const;

 private:
  std::shared_ptr<Bundle> _bundle;
  std::string _name;
};

/// A downloaded package in memory.
class Bundle {
 public:
  using Files = std::map<std::string, std::string, std::less<>>;

  /// Throws ArchiveError when the archive is damaged.
  Bundle(std::string name, std::string_view archive);

  const std::string& Name() const { return _name; }
  const Files& AllFiles() const { return _files; }

  /// The name of the file that is meant: "tank" and "tank.png" both find "tank.svg". Null when there is none.
  const std::string* FindName(std::string_view asset) const;

  /// Makes its models known, so that those of other packages can name them.
  void AddModels() const;
  /// Takes its templates away. What was copied from them stays.
  void Unload();

 private:
  friend class Asset;

  std::string _name;
  Files _files;
  std::map<std::string, TexturePtr> _textures;
  std::map<std::string, AudioClipPtr> _sounds;
  std::map<std::string, Ref<Object>> _templates;
};

}  // namespace kx
