/*
 * Works on whole pictures: spreads rows over threads, shrinks, cuts, and packs the pixels as PNG
 * through libpng's simplified interface.
 */
#include "pack/maps/picture.hpp"

#include <png.h>

#include <algorithm>
#include <stdexcept>
#include <thread>

namespace pack {

void ForRows(int rows, const std::function<void(int y)>& row) {
  std::vector<std::jthread> threads;
  // The number of processors may be reported as 0, hence the minimum of 1.
  const int count = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, 8);
  for (int first = 0; first < count; ++first) {
    // Thread `first` takes every count-th row, so `row` must bear calls side by side. The threads
    // are joined when the vector goes, before this returns.
    threads.emplace_back([&, first] {
      for (int y = first; y < rows; y += count) row(y);
    });
  }
}

Picture Picture::Shrink(int times) const {
  // Pixels left over at the right and at the bottom are dropped: 1000 / 3 gives 333.
  Picture small(width / times, height / times);
  ForRows(small.height, [&](int y) {
    for (int x = 0; x < small.width; ++x) {
      Colour& sum = small.pixels[y * small.width + x];
      for (int i = 0; i < times * times; ++i) {
        sum = sum + pixels[(y * times + i / times) * width + x * times + i % times];
      }
      sum = sum * (1.0f / static_cast<float>(times * times));
    }
  });
  return small;
}

Picture Picture::Cut(int left, int top, int newWidth, int newHeight) const {
  Picture part(newWidth, newHeight);
  for (int y = 0; y < newHeight; ++y) {
    // The part must lie wholly within the picture.
    std::copy_n(pixels.begin() + (top + y) * width + left, newWidth, part.pixels.begin() + y * newWidth);
  }
  return part;
}

std::string Picture::ToPng() const {
  std::string bytes;
  bytes.reserve(pixels.size() * 3);
  for (const Colour& pixel : pixels) {
    for (const float part : {pixel.red, pixel.green, pixel.blue}) {
      // 64 steps are enough, and make the file much smaller.
      bytes += static_cast<char>(static_cast<int>(std::clamp(part, 0.0f, 1.0f) * 63 + 0.5f) * 255 / 63);
    }
  }
  png_image image = {};
  image.version = PNG_IMAGE_VERSION;
  image.width = width;
  image.height = height;
  image.format = PNG_FORMAT_RGB;
  // An upper bound first; writing sets `size` to the bytes used, and the string is cut to that.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string png(size, 0);
  image.flags = PNG_IMAGE_FLAG_FAST;
  if (!png_image_write_to_memory(&image, png.data(), &size, 0, bytes.data(), 0, nullptr)) {
    throw std::runtime_error(image.message);
  }
  png.resize(size);
  return png;
}

}  // namespace pack
