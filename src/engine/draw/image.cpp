/*
 * Turns encoded pictures into RGBA pixels and back with SDL_image. Decode and FromSvg read bytes
 * through a memory stream and end in FromSurface, which checks, converts and copies the surface;
 * Load adds the reading of a file. EncodePng goes the other way: it lends the pixels to a surface
 * and collects the PNG in a string through Writer.
 */
#include "engine/draw/image.hpp"

#include <SDL2/SDL_image.h>
#include <fmt/format.h>

#include <fstream>
#include <memory>
#include <stdexcept>

#include "engine/data/files.hpp"

namespace engine {
namespace {

using SurfacePtr = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

constexpr int LARGEST_SIDE = 16384;

Image FromSurface(SurfacePtr surface) {
  if (!surface) throw std::runtime_error(IMG_GetError());
  if (surface->w > LARGEST_SIDE || surface->h > LARGEST_SIDE) throw std::runtime_error("the picture is too large");
  SurfacePtr plain = std::move(surface);
  if (plain->format->format != SDL_PIXELFORMAT_RGBA32) {
    // The old surface is freed after the new one is made. A failed conversion leaves null, which
    // is caught below.
    plain.reset(SDL_ConvertSurfaceFormat(plain.get(), SDL_PIXELFORMAT_RGBA32, 0));
  }
  if (!plain) throw std::runtime_error(SDL_GetError());
  Image image(plain->w, plain->h);
  for (int y = 0; y < plain->h; y++) {
    // SDL may pad its rows, so `pitch` can be more than the width times 4, and each row is copied
    // by itself.
    const auto* row = static_cast<const uint8_t*>(plain->pixels) + size_t(y) * plain->pitch;
    std::memcpy(image.Pixels().data() + size_t(y) * plain->w, row, size_t(plain->w) * sizeof(Pixel));
  }
  return image;
}

SDL_RWops* Reader(std::string_view bytes) {
  if (bytes.empty()) throw std::runtime_error("there is nothing to read");
  // SDL doesn't copy the bytes, so they must outlive the stream.
  return SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
}

/// A stream for SDL that collects what is written to it.
SDL_RWops* Writer(std::string& target) {
  SDL_RWops* stream = SDL_AllocRW();
  if (!stream) throw std::runtime_error(SDL_GetError());
  stream->type = SDL_RWOPS_UNKNOWN;
  // The stream holds just this pointer, so the string must stay in place until the stream is
  // closed.
  stream->hidden.unknown.data1 = &target;
  stream->size = [](SDL_RWops* self) { return Sint64(static_cast<std::string*>(self->hidden.unknown.data1)->size()); };
  stream->seek = [](SDL_RWops*, Sint64, int) { return Sint64(-1); };
  stream->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t(0); };
  stream->write = [](SDL_RWops* self, const void* data, size_t size, size_t count) {
    static_cast<std::string*>(self->hidden.unknown.data1)->append(static_cast<const char*>(data), size * count);
    return count;
  };
  stream->close = [](SDL_RWops* self) {
    SDL_FreeRW(self);
    return 0;
  };
  return stream;
}

}  // namespace

Image::Image(int width, int height, Pixel fill) : _width(width), _height(height) {
  if (width < 0 || height < 0 || width > LARGEST_SIDE || height > LARGEST_SIDE) {
    throw std::invalid_argument(fmt::format("an image can't have {} × {} pixels", width, height));
  }
  _pixels.assign(size_t(width) * height, fill);
}

size_t Image::Index(int x, int y) const {
  // Without its own test, an x equal to the width would land unnoticed in the next row.
  if (x < 0 || y < 0 || x >= _width || y >= _height) {
    throw std::out_of_range(fmt::format("pixel {}, {} of an image of {} × {}", x, y, _width, _height));
  }
  return size_t(y) * _width + x;
}

Image Image::Load(const std::filesystem::path& file) {
  // Stands outside the `try`, so an error from reading passes on unchanged, while one from
  // decoding gets the file's name in front.
  const std::string bytes = ReadFile(file);
  try {
    return Decode(bytes);
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
  }
}

Image Image::Decode(std::string_view bytes) { return FromSurface({IMG_Load_RW(Reader(bytes), 1), SDL_FreeSurface}); }

Image Image::FromSvg(std::string_view svg, int width, int height) {
  SDL_RWops* reader = Reader(svg);
  SurfacePtr surface(IMG_LoadSizedSVG_RW(reader, width, height), SDL_FreeSurface);
  // The sized SVG loader leaves its stream open, unlike the load in Decode, where the 1 asks for
  // closing. It is closed before FromSurface, which may throw.
  SDL_RWclose(reader);
  return FromSurface(std::move(surface));
}

std::string Image::EncodePng() const {
  // The surface borrows the pixels, and freeing it leaves them alone.
  SurfacePtr surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Pixel*>(_pixels.data()), _width, _height, 32,
                                                        _width * int(sizeof(Pixel)), SDL_PIXELFORMAT_RGBA32),
                     SDL_FreeSurface);
  std::string bytes;
  if (!surface || IMG_SavePNG_RW(surface.get(), Writer(bytes), 1) != 0) throw std::runtime_error(SDL_GetError());
  return bytes;
}

void Image::SavePng(const std::filesystem::path& file) const {
  // Encoding comes first, so that a failure there doesn't empty an existing file.
  const std::string bytes = EncodePng();
  std::ofstream stream(file, std::ios::binary);
  stream.write(bytes.data(), std::streamsize(bytes.size()));
  // Closing writes out what is still buffered, so the test below sees those failures too.
  stream.close();
  if (!stream) throw std::runtime_error(fmt::format("{}: {}", file.string(), std::strerror(errno)));
}

}  // namespace engine
