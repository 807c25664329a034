#pragma once

#include <memory>
#include <string>

namespace engine {

/// A sound out of an Ogg or a WAV file.
class AudioClip {
 public:
  /// Throws std::invalid_argument when the bytes are no such file.
  AudioClip(std::string name, std::string bytes);

  const std::string& Name() const { return _name; }
  float Length() const { return _length; }  ///< seconds
  const std::string& Bytes() const { return _bytes; }

 private:
  std::string _name, _bytes;
  float _length;
};

using AudioClipPtr = std::shared_ptr<const AudioClip>;

}  // namespace engine
