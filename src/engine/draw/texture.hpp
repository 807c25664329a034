#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/draw/image.hpp"

namespace engine {

struct Bitmap;
class Texture;
using TexturePtr = std::shared_ptr<Texture>;

/// A picture ready for drawing. Its memory goes with its last holder.
class Texture {
 public:
  explicit Texture(const Image& image);

  static TexturePtr Make(const Image& image) { return std::make_shared<Texture>(image); }

  /// Reads a picture file; one that can't be read is logged and gives `Missing()`.
  static TexturePtr Load(const std::filesystem::path& file);

  /// The loud chequered picture that stands for one that isn't there.
  static const TexturePtr& Missing();

  /// Shows `image` from now on. What was drawn before stays as it was.
  void Update(const Image& image);

  std::string name;  ///< for whoever wants to tell textures apart

  int Width() const;
  int Height() const;
  Image ToImage() const;

  const std::shared_ptr<const Bitmap>& GetBitmap() const { return _bitmap; }

 private:
  std::shared_ptr<const Bitmap> _bitmap;
};

}  // namespace engine
