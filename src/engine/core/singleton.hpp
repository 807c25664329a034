#pragma once

#include "engine/core.hpp"

namespace engine {

/// A component of which there is one at a time. A second one ends its object as it wakes.
template <class T>
class Singleton : public Component {
 protected:
  static Ref<T>& Current() {
    static Ref<T> current;
    return current;
  }

  bool MayLive() override {
    T* self = static_cast<T*>(this);
    if (Current() && Current() != self) {
      GetObject().Destroy();
      return false;
    }
    Current() = self;
    return true;
  }
};

/// One that belongs to its scene: there is none before the scene holds it, and none after the scene is gone.
template <class T>
class SceneSingleton : public Singleton<T> {
 public:
  static Ref<T> Instance() { return Singleton<T>::Current(); }
};

/// One of several that may live side by side: the one that woke last counts, and none once that one is gone.
template <class T>
class LatestInstance : public SceneSingleton<T> {
 protected:
  bool MayLive() override {
    Singleton<T>::Current() = static_cast<T*>(this);
    return true;
  }
};

/// One that lives on across scenes. Who asks first makes it, on an object named "_" and its class.
template <class T>
class KeptSingleton : public Singleton<T> {
 public:
  static Ref<T> Instance() {
    Ref<T>& current = Singleton<T>::Current();
    if (!current) Object::Create("_" + TypeName<T>())->template Add<T>();
    return current;
  }

 protected:
  bool MayLive() override {
    if (!Singleton<T>::MayLive()) return false;
    if (!this->GetObject().Parent()) World::Current().Keep(&this->GetObject());
    return true;
  }
};

}  // namespace engine
