#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/component.hpp"

namespace engine {

class Scheduler;

/// The steps of a frame, in their order. Components that have woken are started before each of them.
enum class Stage {
  Input,    ///< window events, keys, touches
  Network,  ///< what arrived since the last frame
  Events,   ///< presses, drags and clicks on widgets, then gestures
  Motion,   ///< tweens and animations
  Frame,    ///< `Frame` of every component
  Tasks,    ///< tasks and delayed calls that are due
  Late,     ///< `Late` of every component
  Draw,
  End  ///< tasks that wait for the end of the frame; then memory is freed and a requested scene loaded
};

/// All that lives in the program, and its time. There is one, on the main thread.
class World {
 public:
  World();
  ~World();
  World(const World&) = delete;

  static World& Current();
  static bool Exists();

  /// One frame that took `seconds`. A longer stall than a third of a second counts as that.
  void Step(float seconds);
  /// Adds work to a step of every frame, after what is there already.
  void On(Stage stage, std::function<void()> work);

  /// The one T of this world, made when first asked for; it lives as long as the world. T is made with the world and
  /// enters its own work with `On`.
  template <class T>
  T& Service() {
    auto& service = _services[typeid(T)];
    if (!service) service = std::make_shared<T>(*this);
    return *static_cast<T*>(service.get());
  }

  uint64_t FrameCount() const { return _frameCount; }
  float FrameTime() const { return _frameTime; }
  /// The sum of all frame times, across scenes.
  double GameTime() const { return _gameTime; }

  /// Asks for another scene: at the end of this frame all objects go, but for the kept ones, and the new ones are made.
  /// Of two requests in a frame the last counts.
  void LoadScene(std::string name);
  const std::string& Scene() const { return _scene; }
  void SetSceneBuilder(std::function<void(const std::string& scene)> builder) { _buildScene = std::move(builder); }
  /// Lets a root live on across scenes, with its tasks.
  void Keep(Ref<Object> root);

  /// Runs `make`; what it creates wakes only when all of it is there.
  void Assemble(const std::function<void()>& make);
  /// Where templates stand: a live tree that never wakes, to be read and copied.
  Ref<Object> Shelf() const { return _shelf.get(); }

  std::vector<Ref<Object>> Roots() const { return _top->Children(); }
  /// By full path from a root; only objects that are active now.
  Ref<Object> FindShown(std::string_view path) const;
  /// Another way to reach an object: a look-up of `path` that fails looks under `real`.
  void AddPathAlias(std::string path, std::string real);
  Ref<Object> FindTagged(std::string_view tag) const;
  /// The first live component of a class.
  template <class T>
  Ref<T> First() const {
    return _top->Below<T>();
  }
  template <class T>
  std::vector<Ref<T>> All() const {
    return _top->AllBelow<T>();
  }

 private:
  friend class Object;
  friend class Component;
  friend class Task;
  friend struct Task::promise_type;

  using Calls = std::vector<Component*>;

  void RefreshActivity(Object& object);
  void Awaken(const std::vector<Component*>& components);
  void Show(Component& component);
  void Hide(Component& component);
  void List(Component& component);
  void Unlist(Component& component);
  void StartPending();
  void CallAll(Calls& calls, int32_t Component::*index, void (Component::*hook)(), const char* name);
  void Run(Stage stage);

  void Bury(std::unique_ptr<Object> object, bool now);
  void Bury(std::unique_ptr<Component> component);
  void Retire(Object& object);
  void Farewell(Object& object);
  void Farewell(Component& component);
  void FreeBuried();
  void ChangeScene();

  std::unique_ptr<Object> _top;    // above all roots
  std::unique_ptr<Object> _shelf;  // above all templates; never active
  std::unique_ptr<Scheduler> _scheduler;
  std::map<Stage, std::vector<std::function<void()>>> _work;
  std::map<std::type_index, std::shared_ptr<void>> _services;
  Calls _frames, _lates;
  std::vector<Ref<Component>> _starting;
  std::vector<Component*> _assembled;
  bool _assembling = false;

  struct Buried {
    std::unique_ptr<Object> object;
    std::unique_ptr<Component> component;
    bool saidFarewell = false;
  };
  std::vector<Buried> _buried;

  std::map<std::string, std::string, std::less<>> _aliases;
  std::function<void(const std::string&)> _buildScene;
  std::string _scene, _nextScene;
  bool _sceneAsked = false;

  uint64_t _frameCount = 0;
  float _frameTime = 0;
  double _gameTime = 0;
};

}  // namespace engine
