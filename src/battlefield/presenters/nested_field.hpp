#pragma once

#include "app/kx.hpp"

namespace kx {

/// A field of a record that is itself a field of the component `T`.
template <class T, auto outer, auto inner>
class NestedField final : public Field {
 public:
  void Read(Component& component, std::string_view text) const override { Value::Read(In(component), text); }
  void Bind(Component& component, Object& target) const override { Value::Bind(In(component), target); }
  void Copy(const Component& from, Component& to, const Twins& twins) const override {
    Value::Copy(In(from), In(to), twins);
  }
  bool PointsToObject() const override { return Value::PointsToObject; }
  const std::type_info& ValueType() const override { return typeid(V); }
  bool IsBound(const Component& component) const override { return Value::IsBound(In(component)); }

 private:
  using V = std::remove_cvref_t<decltype(std::declval<T&>().*outer.*inner)>;
  using Value = ValueOf<V>;

  static V& In(Component& component) { return static_cast<T&>(component).*outer.*inner; }
  static const V& In(const Component& component) { return static_cast<const T&>(component).*outer.*inner; }
};

/// Tells the fields of a record in a component, all of them optional. Templates call them "_dying._corpse".
///
///     BindNested<&Self::_dying, &DyingParams::_corpse, &DyingParams::_audioClip>(type);
template <auto outer, auto... inner, class T>
void BindNested(TypeBuilder<T>& type) {
  const std::string prefix = NameOfMember<outer>() + ".";
  ((type.Field(prefix + NameOfMember<inner>(), std::make_unique<NestedField<T, outer, inner>>()).isOptional = true),
   ...);
}

}  // namespace kx
