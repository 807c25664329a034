/*
 * Keeps a tree of named objects, in which a parent owns its children and an object its components,
 * and works out their places in the world. Creating, copying and moving to another parent go
 * through `Attach`, which links the object and drops outdated places; only then is the world asked
 * to refresh its activity. World places are computed when asked for and kept until `Moved` marks
 * them unknown. Destroying takes an object out of the tree and hands its ownership to the world.
 */
#include "engine/core/object.hpp"

#include <algorithm>

#include "engine/core/scheduler.hpp"
#include "engine/core/type.hpp"
#include "engine/core/world.hpp"

namespace engine {
namespace {

/// Field by field; an axis without extent gives 0 instead of infinity.
Vec3 Unscale(const Vec3& v, const Vec3& scale) {
  const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
  return {divide(v.x, scale.x), divide(v.y, scale.y), divide(v.z, scale.z)};
}

}  // namespace

Object::Object(std::string name) : name(std::move(name)) {}
Object::~Object() = default;

Ref<Object> Object::Create(std::string name, Ref<Object> parent) {
  std::unique_ptr<Object> created(new Object(std::move(name)));
  Object& object = *created;
  Object& top = parent ? *parent : *World::Current()._top;
  // The layer is taken over only here; `SetParent` leaves it as it is.
  object.layer = top.layer;
  top.Attach(std::move(created));
  World::Current().RefreshActivity(object);
  return &object;
}

// Works in three passes: the whole tree is duplicated, each original is paired with its twin, and
// only then are fields copied. That way the map is complete before the first field needs it, in
// whatever order the objects refer to each other. The copy joins the tree after that, so its
// fields are filled before its activity is refreshed.
Ref<Object> Object::Copy(Ref<Object> source, Ref<Object> parent) {
  std::vector<std::pair<const Object*, Object*>> pairs;
  std::unique_ptr<Object> copied = source->Duplicate(pairs);
  Object& copy = *copied;
  copy.name += "(Clone)";

  Twins twins;
  for (auto& [original, twin] : pairs) {
    twins.emplace(original, twin);
    // The same index fits both lists because `Duplicate` adds the components in their original
    // order.
    for (size_t i = 0; i < original->_components.size(); ++i) {
      twins.emplace(original->_components[i].get(), twin->_components[i].get());
    }
  }
  for (auto& [original, twin] : pairs) {
    for (size_t i = 0; i < original->_components.size(); ++i) {
      for (const Field* field : original->_components[i]->GetType().Fields()) {
        field->Copy(*original->_components[i], *twin->_components[i], twins);
      }
    }
  }
  (parent ? *parent : *World::Current()._top).Attach(std::move(copied));
  World::Current().RefreshActivity(copy);
  return &copy;
}

// Copies the objects' own settings and makes fresh components, but leaves the component fields to
// `Copy`. Components go straight into the list rather than through `Adopt`, so nothing wakes in a
// half-built copy.
std::unique_ptr<Object> Object::Duplicate(std::vector<std::pair<const Object*, Object*>>& twins) const {
  std::unique_ptr<Object> twin(new Object(name));
  twins.emplace_back(this, twin.get());
  twin->layer = layer;
  twin->tag = tag;
  twin->_activeSelf = _activeSelf;
  twin->_position = _position;
  twin->_rotation = _rotation;
  twin->_scale = _scale;
  for (auto& component : _components) {
    auto made = component->GetType().Make();
    // A class that doesn't override `GetType` answers with the type of its base, which would make
    // an object of the wrong class.
    if (typeid(*made) != typeid(*component)) {
      throw std::logic_error(TypeName(typeid(*component)) + " has no COMPONENT block, so it can't be copied");
    }
    made->_object = twin.get();
    made->_enabled = component->_enabled;
    twin->_components.push_back(std::move(made));
  }
  for (auto& child : _children) {
    auto copied = child->Duplicate(twins);
    // Linked by hand, since `Attach` would already call `ChildrenChanged` on the unfinished twin.
    copied->_parent = twin.get();
    twin->_children.push_back(std::move(copied));
  }
  return twin;
}

// The world's top object is kept from callers: whatever hangs directly below it seems to have no
// parent.
Ref<Object> Object::Parent() const { return _parent && !_parent->IsTop() ? _parent : nullptr; }

Ref<Object> Object::Parent(int levels) const {
  const Object* object = this;
  // 0 levels give the object itself, and going past the outermost parent gives null. In a/b/c, two
  // levels up from c is a, and three are null.
  for (; levels > 0 && object; --levels) object = object->Parent().Get();
  return const_cast<Object*>(object);
}

// Needs a parent. The caller receives the ownership and must keep or pass on the result, or the
// object is deleted with it.
std::unique_ptr<Object> Object::Detach() {
  auto& siblings = _parent->_children;
  // From the back, as far as closing the gap has to go anyway.
  auto mine = std::find_if(siblings.rbegin(), siblings.rend(), [&](auto& child) { return child.get() == this; });
  auto self = std::move(*mine);
  // The base of a reverse iterator lies one place further on, so stepping once more before taking
  // it hits the same element.
  siblings.erase(std::next(mine).base());
  // The link is cleared before the former parent's components hear of the change.
  std::exchange(_parent, nullptr)->TellChildrenChanged();
  return self;
}

void Object::Attach(std::unique_ptr<Object> child) {
  child->_parent = this;
  // Places known so far came from the former parent and no longer hold.
  child->Moved();
  _children.push_back(std::move(child));
  TellChildrenChanged();
}

void Object::TellChildrenChanged() const {
  for (auto& component : _components) component->ChildrenChanged();
}

void Object::SetParent(Ref<Object> parent, Placement placement) {
  if (IsRetired()) throw NullReference(typeid(Object));
  Object& target = parent ? *parent : *World::Current()._top;
  // An object counts as below itself, so this also refuses making it its own parent. Without the
  // check the tree could close into a ring.
  if (target.IsBelow(*this)) throw std::invalid_argument("\"" + name + "\" can't be put below itself");
  // A copy taken before the move, because attaching and the setters below make the kept place
  // outdated.
  const Pose world = InWorld();
  if (_parent != &target) {
    auto self = Detach();
    target.Attach(std::move(self));
  }
  switch (placement) {
    case Placement::KeepLocal:
      break;
    case Placement::KeepWorld:
      // A world scale of 2 below a target scaled by 4 becomes a local 0.5.
      SetScale(Unscale(world.scale, target.InWorld().scale));
      SetWorldRotation(world.rotation);
      SetWorldPosition(world.position);
      break;
    case Placement::Reset:
      SetPosition({});
      SetRotation({});
      SetScale({1, 1, 1});
      break;
  }
  World::Current().RefreshActivity(*this);
}

Ref<Object> Object::Child(size_t index) const {
  if (index >= _children.size()) {
    throw std::out_of_range("\"" + name + "\" has " + std::to_string(_children.size()) + " children, not " +
                            std::to_string(index + 1));
  }
  return _children[index].get();
}

std::vector<Ref<Object>> Object::Children() const {
  std::vector<Ref<Object>> children;
  children.reserve(_children.size());
  for (auto& child : _children) children.push_back(child.get());
  return children;
}

size_t Object::SiblingIndex() const {
  auto& siblings = _parent->_children;
  return std::find_if(siblings.begin(), siblings.end(), [&](auto& child) { return child.get() == this; }) -
         siblings.begin();
}

void Object::SetSiblingIndex(size_t index) {
  auto& siblings = _parent->_children;
  const auto from = siblings.begin() + SiblingIndex();
  // An index behind the end means the last place.
  const auto to = siblings.begin() + std::min(index, siblings.size() - 1);
  // Rotating only the stretch between both places keeps the order of the others: moving A to place
  // 2 in A B C D gives B C A D.
  if (from < to) {
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
  _parent->TellChildrenChanged();
}

bool Object::IsBelow(const Object& other) const {
  for (const Object* object = this; object; object = object->_parent) {
    if (object == &other) return true;
  }
  return false;
}

std::string Object::Path() const {
  const auto parent = Parent();
  return parent ? parent->Path() + "/" + name : name;
}

Ref<Object> Object::Find(std::string_view path) const {
  while (path.ends_with('/')) path.remove_suffix(1);
  // An empty path, also one of slashes alone, means this object.
  if (path.empty()) return const_cast<Object*>(this);
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (auto& child : _children) {
    if (child->name != first) continue;
    if (slash == std::string_view::npos) return child.get();
    // Siblings may share a name, so when the rest of the path isn't found below one, the search
    // goes on with the next.
    if (auto found = child->Find(path.substr(slash + 1))) return found;
  }
  return {};
}

// Looks at the object itself first, then finishes each child's whole branch before turning to the
// next child.
Ref<Object> Object::FindDeep(std::string_view wanted) {
  if (name == wanted) return this;
  for (auto& child : _children) {
    if (auto found = child->FindDeep(wanted)) return found;
  }
  return {};
}

void Object::SetActive(bool active) {
  if (active == _activeSelf) return;
  _activeSelf = active;
  // A retired object only keeps the flag; the world is no longer told.
  if (!IsRetired()) World::Current().RefreshActivity(*this);
}

Ref<Component> Object::Adopt(std::unique_ptr<Component> component) {
  if (IsRetired()) throw NullReference(typeid(Object));
  Component* added = component.get();
  added->_object = this;
  _components.push_back(std::move(component));
  // The component is already in the list and knows its object, so both can be used while it wakes.
  if (_active) World::Current().Awaken({added});
  return added;
}

Ref<Component> Object::Add(const Type& type) { return Adopt(type.Make()); }

std::vector<Ref<Component>> Object::Components() const {
  std::vector<Ref<Component>> components;
  for (auto& component : _components) components.push_back(component.get());
  return components;
}

void Object::Send(std::string_view method) const { Send(method, {}); }

void Object::Send(std::string_view method, const Arguments& arguments) const {
  if (!_active) return;
  // Goes through a list made beforehand, so handlers may add or remove components meanwhile. What
  // they add doesn't get this call.
  for (auto& component : Components()) {
    if (!component) continue;  // a call before may have ended it
    const Handler* handler = component->GetType().FindHandler(method);
    if (!handler) continue;
    Guard({typeid(*component), handler->name}, [&] { handler->Call(*component, arguments); });
  }
}

void Object::Broadcast(std::string_view method) const { Broadcast(method, {}); }

// Collects the active objects before sending anything, because handlers may change the tree.
// Receivers that ended meanwhile are skipped, and `Send` checks again whether the rest are still
// active.
void Object::Broadcast(std::string_view method, const Arguments& arguments) const {
  std::vector<Ref<Object>> receivers;
  Walk(false, [&](const Object& object) {
    receivers.push_back(const_cast<Object*>(&object));
    return false;
  });
  for (auto& receiver : receivers) {
    if (receiver) receiver->Send(method, arguments);
  }
}

// Leaves the tree at once, as with `DestroyNow`; the two differ only in the flag given to the
// world. A second call does nothing.
void Object::Destroy() {
  if (!IsRetired()) World::Current().Bury(Detach(), false);
}

void Object::DestroyNow() {
  if (!IsRetired()) World::Current().Bury(Detach(), true);
}

void Object::DestroyAfter(float seconds) {
  World::Current()._scheduler->CallLater(Delegate<>(this, &Object::Destroy), seconds, 0);
}

void Object::SetPosition(const Vec3& position) {
  _position = position;
  Moved();
}

void Object::SetRotation(const Quaternion& rotation) {
  _rotation = rotation;
  Moved();
}

void Object::SetScale(const Vec3& scale) {
  _scale = scale;
  Moved();
}

void Object::SetWorldPosition(const Vec3& position) { SetPosition(_parent ? _parent->ToLocal(position) : position); }

void Object::SetWorldRotation(const Quaternion& rotation) {
  // Taking the parent's rotation off on the left leaves the local part, since `FindInWorld`
  // multiplies it on from that side.
  SetRotation(_parent ? _parent->InWorld().rotation.Inverse() * rotation : rotation);
}

// Scales first, then rotates, then shifts; `ToLocal` undoes these in reverse. With a position of
// 10 and a scale of 2 along x and no rotation, a local 1 becomes 12 and comes back as 1.
Vec3 Object::ToWorld(const Vec3& local) const {
  const Pose& pose = InWorld();
  return pose.position + pose.rotation * engine::Scale(pose.scale, local);
}

Vec3 Object::ToLocal(const Vec3& world) const {
  const Pose& pose = InWorld();
  return Unscale(pose.rotation.Inverse() * (world - pose.position), pose.scale);
}

// Asks the parent first, which may go on up to the root, and keeps the result so that later
// questions need no computing. Scales are multiplied axis by axis, without regard to rotations in
// between.
const Object::Pose& Object::FindInWorld() const {
  if (_parent) {
    const Pose& above = _parent->InWorld();
    _world.position = above.position + above.rotation * engine::Scale(above.scale, _position);
    _world.rotation = above.rotation * _rotation;
    _world.scale = engine::Scale(above.scale, _scale);
  } else {
    _world = {_position, _rotation, _scale};
  }
  _worldKnown = true;
  return _world;
}

// Who asks for a place in the world makes it known all the way up, so below an unknown one all are unknown.
void Object::Moved() {
  if (!_worldKnown) return;
  _worldKnown = false;
  // Raised only when a known place is lost, so further moves don't raise it again until someone
  // has asked for the place.
  if (_moveFlag) *_moveFlag = true;
  for (auto& child : _children) child->Moved();
}

}  // namespace engine
