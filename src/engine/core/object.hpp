#pragma once

#include <any>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/ref.hpp"
#include "engine/core/math.hpp"

namespace engine {

using namespace base;

class Component;
class Type;
class World;
struct Arguments;

/// What happens to an object's place when it gets another parent.
enum class Placement {
  KeepLocal,  ///< the same place relative to the new parent
  KeepWorld,  ///< the same place in the world
  Reset       ///< at the new parent's own place, unturned and at scale 1
};

/// A node of the world's tree: a name, a place, children, and the components that make it something.
/// Look-ups give a Ref that reads none where there is nothing to find.
class Object final : public Referable {
 public:
  /// A new object below `parent`, in its parent's layer, or a root.
  static Ref<Object> Create(std::string name, Ref<Object> parent = {});
  /// A copy of `source` with everything below it, under its own name plus "(Clone)". References inside the copied tree
  /// point into the copy. It keeps the source's place relative to its parent.
  static Ref<Object> Copy(Ref<Object> source, Ref<Object> parent = {});
  ~Object() override;

  std::string name;
  std::string tag;
  std::any data;  ///< whatever the object stands for; copies do not take it along
  int layer = 0;

  // The tree.
  Ref<Object> Parent() const;
  Ref<Object> Parent(int levels) const;
  void SetParent(Ref<Object> parent, Placement placement = Placement::KeepLocal);
  size_t ChildCount() const { return _children.size(); }
  Ref<Object> Child(size_t index) const;
  std::vector<Ref<Object>> Children() const;
  /// Calls `visit(Object&)` for each child. It must not change the tree.
  template <class Visit>
  void EachChild(const Visit& visit) const {
    for (auto& child : _children) visit(*child);
  }
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);
  bool IsBelow(const Object& other) const;  ///< also true for `other` itself
  /// The names from the root down, joined by "/".
  std::string Path() const;

  /// By "/" path below this object; hidden ones are found too.
  Ref<Object> Find(std::string_view path) const;
  /// The first of that name, depth first, this object included.
  Ref<Object> FindDeep(std::string_view name);

  // Activity.
  bool IsActiveSelf() const { return _activeSelf; }
  bool IsActive() const { return _active; }  ///< itself and all above it
  void SetActive(bool active);

  // Components.
  /// A component may end itself while it wakes; the result is none then.
  template <class T>
  Ref<T> Add();
  Ref<Component> Add(const Type& type);
  template <class T>
  Ref<T> GetOrAdd();
  template <class T>
  Ref<T> Get() const;
  template <class T>
  std::vector<Ref<T>> GetAll() const;
  /// The first on this object or below it.
  template <class T>
  Ref<T> Below(bool inactiveToo = false) const;
  template <class T>
  std::vector<Ref<T>> AllBelow(bool inactiveToo = false) const;
  /// The first on this object or above it.
  template <class T>
  Ref<T> Above(bool inactiveToo = false) const;
  std::vector<Ref<Component>> Components() const;
  /// Calls `visit(Component&)` for each component. It must not add or end any.
  template <class Visit>
  void EachComponent(const Visit& visit) const {
    for (auto& component : _components) visit(*component);
  }

  /// Calls a method by name on every component here that has it; none is no error, and inactive objects get nothing.
  void Send(std::string_view method, const Arguments& arguments) const;
  void Send(std::string_view method) const;
  /// The same here and below.
  void Broadcast(std::string_view method, const Arguments& arguments) const;
  void Broadcast(std::string_view method) const;

  /// Gone for everybody at once; `Gone` runs on its components at the end of the frame.
  void Destroy();
  /// The same with `Gone` run inside the call.
  void DestroyNow();
  void DestroyAfter(float seconds);

  // Place. Local values are relative to the parent.
  const Vec3& Position() const { return _position; }
  const Quaternion& Rotation() const { return _rotation; }
  const Vec3& Scale() const { return _scale; }
  Vec3 EulerAngles() const { return _rotation.ToEuler(); }
  void SetPosition(const Vec3& position);
  void SetRotation(const Quaternion& rotation);
  void SetScale(const Vec3& scale);
  void SetEulerAngles(const Vec3& degrees) { SetRotation(Quaternion::Euler(degrees)); }

  const Vec3& WorldPosition() const { return InWorld().position; }
  const Quaternion& WorldRotation() const { return InWorld().rotation; }
  const Vec3& WorldScale() const { return InWorld().scale; }
  void SetWorldPosition(const Vec3& position);
  void SetWorldRotation(const Quaternion& rotation);
  Vec3 Forward() const { return WorldRotation() * Vec3{0, 0, 1}; }
  Vec3 Right() const { return WorldRotation() * Vec3{1, 0, 0}; }
  Vec3 Up() const { return WorldRotation() * Vec3{0, 1, 0}; }
  void SetForward(const Vec3& forward) { SetWorldRotation(Quaternion::Look(forward)); }
  Vec3 ToWorld(const Vec3& local) const;
  Vec3 ToLocal(const Vec3& world) const;
  /// A flag that is set when the place in the world changes after it was asked for. There is room for one.
  void SetMoveFlag(bool* flag) { _moveFlag = flag; }
  bool HasMoveFlag() const { return _moveFlag; }

 private:
  friend class World;
  friend class Component;

  struct Pose {
    Vec3 position;
    Quaternion rotation;
    Vec3 scale{1, 1, 1};
  };

  explicit Object(std::string name);
  const Pose& InWorld() const { return _worldKnown ? _world : FindInWorld(); }
  const Pose& FindInWorld() const;
  void Moved();
  void TellChildrenChanged() const;
  bool IsTop() const { return !_parent; }
  Ref<Component> Adopt(std::unique_ptr<Component> component);
  std::unique_ptr<Object> Detach();
  void Attach(std::unique_ptr<Object> child);
  std::unique_ptr<Object> Duplicate(std::vector<std::pair<const Object*, Object*>>& twins) const;
  template <class Visit>
  bool Walk(bool inactiveToo, const Visit& visit) const;

  // What moving and drawing need lies together.
  bool _activeSelf = true;
  bool _active = false;
  bool _isKept = false;
  mutable bool _worldKnown = false;
  Object* _parent = nullptr;
  bool* _moveFlag = nullptr;
  mutable Pose _world;
  Vec3 _position;
  Quaternion _rotation;
  Vec3 _scale{1, 1, 1};
  std::vector<std::unique_ptr<Object>> _children;
  std::vector<std::unique_ptr<Component>> _components;
};

}  // namespace engine
