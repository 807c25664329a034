#pragma once

#include <functional>
#include <memory>

namespace base {

/// Calls `reset` whenever a world begins or ends.
void ResetWithWorld(std::function<void()> reset);
/// For the world alone.
void ResetWorldStatics();

/// The storage of a static that ends with its world: it lasts across scenes, and every world finds it as it was
/// declared. All of the game's statics that change are declared so, in classes, files and functions alike. A `Ref`
/// needs none, since it reads none once its target is gone.
///
///     static inline auto& SessionId = PerWorld<std::string>();
///     static inline auto& OnSynced = PerWorld<Event<>>();
///     static inline auto& _loginTime = PerWorld<int64_t>(-1);
///
/// It stays at its address, so references to it and to its fields hold. What is put in before the world begins is lost.
/// For the main thread only.
template <class T>
T& PerWorld() {
  T* const value = new T();  // never freed: objects that die at exit may still read it
  ResetWithWorld([value] {
    std::destroy_at(value);
    std::construct_at(value);
  });
  return *value;
}

template <class T>
T& PerWorld(T initial) {
  T* const value = new T(initial);
  ResetWithWorld([value, initial] { *value = initial; });
  return *value;
}

}  // namespace base
