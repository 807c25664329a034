#pragma once

#include <any>
#include <cstring>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/type_name.hpp"
#include "engine/core/component.hpp"
#include "engine/core/value.hpp"

namespace engine {

/// What a caller by name hands over: who calls, and a value where the call has one.
struct Arguments {
  Ref<Object> sender;
  std::any value;  ///< bool, float, Vec2 or std::string
};

/// The argument of a method out of what its caller by name brought: the sender, everything, or the value.
template <class Arg>
Arg ArgumentAs(const Arguments& arguments) {
  if constexpr (std::same_as<Arg, Ref<Object>>) {
    return arguments.sender;
  } else if constexpr (std::same_as<Arg, Arguments>) {
    return arguments;
  } else {
    const Arg* value = std::any_cast<Arg>(&arguments.value);
    if (!value) throw std::invalid_argument("the call brings no " + TypeName<Arg>());
    return *value;
  }
}

/// A field of a class that templates set and copies take along.
class Field {
 public:
  virtual ~Field() = default;
  std::string name;         ///< empty when only copies know it
  bool isOptional = false;  ///< a template may leave it without an object

  /// Sets the field from a template's text. Throws with the reason when the text does not fit.
  virtual void Read(Component& component, std::string_view text) const = 0;
  /// Points the field at an object of the template, or at its component of the field's class.
  virtual void Bind(Component& component, Object& target) const = 0;
  virtual void Copy(const Component& from, Component& to, const Twins& twins) const = 0;
  virtual bool PointsToObject() const = 0;
  virtual const std::type_info& ValueType() const = 0;
  /// Whether an object was bound to it.
  virtual bool IsBound(const Component& component) const = 0;
};

/// The field of a component that holds a V. It knows no class, so that all panels share its code.
template <class V>
class FieldOf final : public Field {
 public:
  explicit FieldOf(V Component::*member) : _member(member) {}

  void Read(Component& component, std::string_view text) const override { ValueOf<V>::Read(component.*_member, text); }
  void Bind(Component& component, Object& target) const override { ValueOf<V>::Bind(component.*_member, target); }
  void Copy(const Component& from, Component& to, const Twins& twins) const override {
    ValueOf<V>::Copy(from.*_member, to.*_member, twins);
  }
  bool PointsToObject() const override { return ValueOf<V>::PointsToObject; }
  const std::type_info& ValueType() const override { return typeid(V); }
  bool IsBound(const Component& component) const override { return ValueOf<V>::IsBound(component.*_member); }

 private:
  V Component::*_member;
};

extern template class FieldOf<Ref<Object>>;
extern template class FieldOf<std::vector<Ref<Object>>>;
extern template class FieldOf<std::string>;
extern template class FieldOf<bool>;
extern template class FieldOf<int32_t>;
extern template class FieldOf<float>;

/// A method that templates and messages call by name.
class Handler {
 public:
  Handler() = default;
  template <class... Args>
  Handler(std::string name, void (Component::*method)(Args...)) : name(std::move(name)) {
    static_assert(sizeof(method) <= sizeof(_method));
    std::memcpy(_method, &method, sizeof(method));
    _call = [](const Handler& self, Component& component, const Arguments& arguments) {
      void (Component::*method)(Args...);
      std::memcpy(&method, self._method, sizeof(method));
      (component.*method)(ArgumentAs<std::remove_cvref_t<Args>>(arguments)...);
    };
  }

  void Call(Component& component, const Arguments& arguments) const { _call(*this, component, arguments); }

  std::string name;

 private:
  void (*_call)(const Handler&, Component&, const Arguments&) = nullptr;
  std::byte _method[2 * sizeof(void*)] = {};
};

/// A class of components as templates see it: its name, fields and handlers, and how to make one.
class Type {
 public:
  const std::string& Name() const { return _name; }
  const Type* Base() const { return _base; }
  std::unique_ptr<Component> Make() const { return _make(); }
  /// Its own fields and those that it inherits.
  const std::vector<const engine::Field*>& Fields() const;
  const engine::Field* FindField(std::string_view name) const;
  const Handler* FindHandler(std::string_view name) const;

  /// By class name; null when there is none.
  static const Type* Find(std::string_view name);
  static std::vector<const Type*> All();

  using Get = const Type& (*)();
  static bool Register(const char* name, Get get);

 private:
  template <class T>
  friend class TypeBuilder;

  engine::Field& Add(std::string name, std::unique_ptr<engine::Field> field);
  void Add(Handler handler);

  std::string _name;
  const Type* _base = nullptr;
  std::unique_ptr<Component> (*_make)() = nullptr;
  std::vector<std::unique_ptr<engine::Field>> _fields;
  mutable std::vector<const engine::Field*> _all;  // with the inherited ones, once asked for
  std::map<std::string, Handler, std::less<>> _handlers;
};

/// Describes a class to templates, inside its COMPONENT block.
template <class T>
class TypeBuilder {
 public:
  /// Takes over the fields and handlers of a class that T derives from.
  template <class Base>
  void Extends() {
    _type._base = &Base::StaticType();
  }

  template <class C, class V>
  engine::Field& Field(std::string name, V C::*member) {
    // Only components of class T or below it are ever asked for it.
    const auto inAny = static_cast<V Component::*>(static_cast<V T::*>(member));
    // No make_unique, here and for components: a unique_ptr of its own for each class is slow to compile.
    return _type.Add(std::move(name), std::unique_ptr<engine::Field>(new FieldOf<V>(inAny)));
  }
  /// One that is reached in a way of its own.
  engine::Field& Field(std::string name, std::unique_ptr<engine::Field> field) {
    return _type.Add(std::move(name), std::move(field));
  }
  /// One that points to an object which not every template has.
  template <class C, class V>
  void Optional(std::string name, V C::*member) {
    Field(std::move(name), member).isOptional = true;
  }
  /// State that copies take along and templates don't know.
  template <class C, class V>
  void Carry(V C::*member) {
    Field("", member).isOptional = true;
  }

  template <class C, class... Args>
  void Handler(std::string name, void (C::*method)(Args...)) {
    const auto inAny = static_cast<void (Component::*)(Args...)>(static_cast<void (T::*)(Args...)>(method));
    _type.Add(engine::Handler(std::move(name), inAny));
  }

  static Type Build(const char* name, void (*describe)(TypeBuilder&)) {
    TypeBuilder builder;
    builder._type._name = name;
    builder._type._make = []() -> std::unique_ptr<Component> {
      if constexpr (std::is_abstract_v<T>) {
        throw std::logic_error(TypeName<T>() + " cannot be made");
      } else {
        return std::unique_ptr<Component>(new T());
      }
    };
    describe(builder);
    return std::move(builder._type);
  }

 private:
  Type _type;
};

/// "_lbTitle" out of the compiler's "... [with auto member = &kx::PanelLobbyMailDetail::_lbTitle; ...]".
std::string LastNameIn(std::string_view signature);

/// The name of a field or a method.
template <auto member>
std::string NameOfMember() {
  return LastNameIn(__PRETTY_FUNCTION__);
}

/// Tells fields and handlers that templates call by their own names.
template <auto... members, class T>
void Bind(TypeBuilder<T>& type) {
  const auto bind = [&type](std::string name, auto member) {
    if constexpr (std::is_member_function_pointer_v<decltype(member)>) {
      type.Handler(std::move(name), member);
    } else {
      type.Field(std::move(name), member);
    }
  };
  (bind(NameOfMember<members>(), members), ...);
}

/// Tells fields that point to objects which not every template has.
template <auto... members, class T>
void BindOptional(TypeBuilder<T>& type) {
  (type.Optional(NameOfMember<members>(), members), ...);
}

}  // namespace engine

/// First line of a component that templates can name. Continues with private members.
#define COMPONENT_CLASS(Class)                                            \
 public:                                                                  \
  using Self = Class;                                                     \
  static const ::engine::Type& StaticType();                              \
  const ::engine::Type& GetType() const override { return StaticType(); } \
                                                                          \
 private:                                                                 \
  static void Describe(::engine::TypeBuilder<Class>& type)

/// In the class's source file: tells its fields and handlers. The long form is for those that templates call by
/// another name.
///
///     COMPONENT(PanelGiftCode) {
///       Bind<&Self::_code, &Self::_input, &Self::OnSendCode>(type);
///       type.Handler("OnBtnClose", &Self::OnClose);
///     }
#define COMPONENT(Class)                                                                                       \
  const ::engine::Type& Class::StaticType() {                                                                  \
    static const ::engine::Type type = ::engine::TypeBuilder<Class>::Build(#Class, &Class::Describe);          \
    return type;                                                                                               \
  }                                                                                                            \
  [[maybe_unused]] static const bool registered##Class = ::engine::Type::Register(#Class, &Class::StaticType); \
  void Class::Describe([[maybe_unused]] ::engine::TypeBuilder<Class>& type)
