/*
 * Runs each frame stage by stage and leads components through their life: woken, shown, started,
 * hidden, buried and freed. When an object turns active, RefreshActivity marks its subtree and
 * Awaken passes its components to Show, which lists them for the frame hooks and queues their
 * Start for the next StartPending. What is buried is retired at once, but its memory stays in
 * _buried until FreeBuried, so raw pointers held by running loops outlast the hooks. A change of
 * scene comes last in Step, when no stage is running.
 */
#include "engine/core/world.hpp"

#include <algorithm>

#include "base/per_world.hpp"
#include "engine/core/scheduler.hpp"

namespace engine {
namespace {

World* current = nullptr;

}  // namespace

World::World() : _top(new Object("")), _shelf(new Object("")), _scheduler(std::make_unique<Scheduler>(*this)) {
  if (current) throw std::logic_error("there is a world already");
  current = this;
  ResetWorldStatics();
  // The top has no parent, so RefreshActivity would work it out as inactive. It is set by hand,
  // and the activity of every root derives from it.
  _top->_active = true;
  _shelf->_activeSelf = false;
}

World::~World() {
  // Roots() hands out a list of its own, so destroying does not disturb the loop. A root that went
  // with an earlier one's farewell reads as null here.
  for (auto& root : Roots()) {
    if (root) root->Destroy();
  }
  FreeBuried();
  ResetWorldStatics();
  _shelf.reset();
  _top.reset();
  // Cleared last, so that Current() still answers while farewells and destructors run.
  current = nullptr;
}

World& World::Current() {
  if (!current) throw std::logic_error("there is no world");
  return *current;
}

bool World::Exists() { return current; }

void World::Step(float seconds) {
  constexpr float LONGEST_FRAME = 1.0f / 3;
  // A frame of 0.5 s counts as about 0.333 s, and game time grows by that much too.
  _frameTime = std::min(seconds, LONGEST_FRAME);
  _gameTime += _frameTime;
  ++_frameCount;

  for (Stage stage : {Stage::Input, Stage::Network, Stage::Events, Stage::Motion}) Run(stage);
  CallAll(_frames, &Component::_frameIndex, &Component::Frame, "Frame");
  Run(Stage::Frame);
  StartPending();
  _scheduler->RunDue();
  Run(Stage::Tasks);
  CallAll(_lates, &Component::_lateIndex, &Component::Late, "Late");
  Run(Stage::Late);
  Run(Stage::Draw);
  StartPending();
  _scheduler->RunEndOfFrame();
  Run(Stage::End);
  FreeBuried();
  if (_sceneAsked) ChangeScene();
}

void World::On(Stage stage, std::function<void()> work) { _work[stage].push_back(std::move(work)); }

void World::Run(Stage stage) {
  StartPending();
  auto& works = _work[stage];  // a service made meanwhile may add to it
  for (size_t i = 0; i < works.size(); ++i) {
    // A copy, because the running work may call On for this same stage; the vector may then move
    // its elements while one of them is executing.
    const auto work = works[i];
    Guard("frame", work);
  }
}

// Calls one hook on every listed component, then closes the gaps that Unlist left. The list can
// grow during the calls but never shrinks before the end, so positions stay valid throughout.
void World::CallAll(Calls& calls, int32_t Component::*index, void (Component::*hook)(), const char* name) {
  StartPending();
  const size_t count = calls.size();  // who joins meanwhile is called from the next frame on
  for (size_t i = 0; i < count;) {
    Component* called = nullptr;  // who ends himself and then throws is off the list by then
    try {
      for (; i < count; ++i) {
        if ((called = calls[i])) (called->*hook)();
      }
    } catch (...) {
      // The exception in flight is thrown again inside Guard, which gets the class and hook name
      // with it. One try block spans many calls; after a throw the outer loop goes on with the
      // next component.
      Guard({typeid(*called), name}, [] { throw; });
      ++i;
    }
  }

  // Moves the remaining entries forward and rewrites their stored positions: from [A, null, C], C
  // goes from 2 to 1. A component whose flag for this hook is no longer set drops out here.
  size_t kept = 0;
  for (Component* component : calls) {
    if (!component) continue;
    const bool hasHook = index == &Component::_frameIndex ? component->_hasFrame : component->_hasLate;
    component->*index = hasHook ? static_cast<int32_t>(kept) : Component::NotListed;
    if (hasHook) calls[kept++] = component;
  }
  calls.resize(kept);
}

void World::List(Component& component) {
  const auto add = [&](Calls& calls, int32_t& index, bool hasHook) {
    if (!hasHook || index != Component::NotListed) return;
    index = static_cast<int32_t>(calls.size());
    calls.push_back(&component);
  };
  add(_frames, component._frameIndex, component._hasFrame);
  add(_lates, component._lateIndex, component._hasLate);
}

void World::Unlist(Component& component) {
  const auto remove = [&](Calls& calls, int32_t& index) {
    if (index == Component::NotListed) return;
    // Emptied, not erased: erasing would shift the positions that other components have stored and
    // upset a CallAll that is under way.
    calls[index] = nullptr;
    index = Component::NotListed;
  };
  remove(_frames, component._frameIndex);
  remove(_lates, component._lateIndex);
}

void World::RefreshActivity(Object& object) {
  const bool active = object._activeSelf && object._parent && object._parent->_active;
  if (active == object._active) return;

  // All are marked before the first of them hears of it.
  std::vector<Component*> changed;
  const auto mark = [&](const auto& self, Object& node) -> void {
    node._active = active;
    for (auto& component : node._components) changed.push_back(component.get());
    for (auto& child : node._children) {
      // Going active, a child that is switched off itself stays off with all below it. Going
      // inactive, a child that was inactive already needs no second notice.
      if (active ? child->_activeSelf : child->_active) self(self, *child);
    }
  };
  mark(mark, object);

  if (active) {
    Awaken(changed);
    return;
  }
  for (Component* component : changed) {
    // The hook of an earlier component may have destroyed this one, so each is checked again just
    // before its turn.
    if (component->IsRetired()) continue;
    component->StopTasks();
    Hide(*component);
  }
}

void World::Awaken(const std::vector<Component*>& components) {
  // While a scene is being assembled, components only queue up; Assemble passes them here again
  // once everything exists.
  if (_assembling) {
    _assembled.insert(_assembled.end(), components.begin(), components.end());
    return;
  }
  for (Component* component : components) {
    if (component->IsRetired()) continue;
    if (!component->_woken) {
      if (!component->MayLive()) {
        component->Destroy();
        continue;
      }
      component->_woken = true;
      Guard({typeid(*component), "Wake"}, [&] { component->Wake(); });
    }
    // Wake may have destroyed or switched off its own component, so both are asked again. One that
    // woke earlier skips Wake and is merely shown.
    if (!component->IsRetired() && component->IsRunning()) Show(*component);
  }
}

void World::Assemble(const std::function<void()>& make) {
  // A nested call just runs: the outermost one wakes everything together.
  if (_assembling) return make();
  _assembling = true;
  Guard("scene", make);
  _assembling = false;
  // The flag is down by now, otherwise Awaken would queue the components again. The list is
  // emptied first, so that a Wake that assembles something itself starts with a fresh one.
  Awaken(std::exchange(_assembled, {}));
}

void World::Show(Component& component) {
  if (component._shown) return;
  component._shown = true;
  List(component);
  Guard({typeid(component), "Shown"}, [&] { component.Shown(); });
  // Start is queued once, however often the component is hidden and shown. Only StartPending takes
  // the mark back, when the component was not running at its turn.
  if (!component._startAsked) {
    component._startAsked = true;
    _starting.push_back(&component);
  }
}

void World::Hide(Component& component) {
  if (!component._shown) return;
  component._shown = false;
  Unlist(component);
  Guard({typeid(component), "Hidden"}, [&] { component.Hidden(); });
}

void World::StartPending() {
  // A Start may show further components, which land in the fresh list; the loop repeats until none
  // are left.
  while (!_starting.empty()) {
    for (auto& component : std::exchange(_starting, {})) {
      if (!component) continue;
      if (!component->IsRunning()) {  // hidden again before it could start: asks anew when it is shown
        component->_startAsked = false;
        continue;
      }
      Guard({typeid(*component), "Start"}, [&] { component->Start(); });
    }
  }
}

// Silences the whole subtree before any farewell is said: tasks stop, hooks are unlisted and every
// part counts as retired.
void World::Retire(Object& object) {
  for (auto& component : object._components) {
    component->StopTasks();
    Unlist(*component);
    component->Referable::Retire();
  }
  object.Referable::Retire();
  for (auto& child : object._children) Retire(*child);
}

void World::Bury(std::unique_ptr<Object> object, bool now) {
  Retire(*object);
  // `now` becomes saidFarewell, so FreeBuried will not say it a second time. The entry is stored
  // first, so the object is owned while its hooks run.
  _buried.push_back({std::move(object), nullptr, now});
  if (now) Farewell(*_buried.back().object);
}

void World::Bury(std::unique_ptr<Component> component) {
  component->StopTasks();
  Unlist(*component);
  component->Referable::Retire();
  _buried.push_back({nullptr, std::move(component)});
}

void World::Farewell(Component& component) {
  Hide(component);
  // A component that never woke gets no Gone, just as it got no Wake.
  if (component._woken) Guard({typeid(component), "Gone"}, [&] { component.Gone(); });
}

void World::Farewell(Object& object) {
  for (auto& component : object._components) Farewell(*component);
  for (auto& child : object._children) Farewell(*child);
}

void World::FreeBuried() {
  // Saying farewell may bury more; memory goes when nobody has anything left to say.
  for (size_t i = 0; i < _buried.size(); ++i) {
    if (_buried[i].saidFarewell) continue;
    _buried[i].saidFarewell = true;
    if (_buried[i].object) {
      Farewell(*_buried[i].object);
    } else {
      Farewell(*_buried[i].component);
    }
  }
  _buried.clear();
}

void World::LoadScene(std::string name) {
  _nextScene = std::move(name);
  _sceneAsked = true;
}

void World::ChangeScene() {
  // Lowered before anything is built, so a LoadScene from within the builder stands and is served
  // at the end of the next frame.
  _sceneAsked = false;
  for (auto& root : Roots()) {
    if (root && !root->_isKept) root->Destroy();
  }
  // The old scene's Gone hooks run and its memory goes before the first new object is made.
  FreeBuried();
  _scene = _nextScene;
  if (_buildScene) Assemble([&] { _buildScene(_scene); });
}

void World::Keep(Ref<Object> root) {
  // ChangeScene looks at the mark on roots alone; further down it would have no effect.
  if (root->Parent()) throw std::invalid_argument("\"" + root->name + "\" is no root, so it can't be kept");
  root->_isKept = true;
}

Ref<Object> World::FindShown(std::string_view path) const {
  const auto found = _top->Find(path);
  if (found && found->IsActive()) return found;
  // Reached also when the object exists but is inactive. The alias is looked up by the same rules,
  // so it may lead to another alias.
  const auto alias = _aliases.find(path);
  return alias == _aliases.end() ? nullptr : FindShown(alias->second);
}

void World::AddPathAlias(std::string path, std::string real) { _aliases[std::move(path)] = std::move(real); }

Ref<Object> World::FindTagged(std::string_view tag) const {
  Ref<Object> found;
  _top->Walk(false, [&](const Object& object) {
    if (object.tag == tag) found = const_cast<Object*>(&object);
    return static_cast<bool>(found);
  });
  return found;
}

}  // namespace engine
