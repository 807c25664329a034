#pragma once

#include <any>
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
  std::string name;          ///< empty when only copies know it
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

/// A method that templates and messages call by name.
struct Handler {
  std::string name;
  std::function<void(Component&, const Arguments&)> call;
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

  /// By class name; null when there is none. Aliases serve data that spells a class in another way.
  static const Type* Find(std::string_view name);
  static void AddAlias(std::string alias, std::string name);
  static std::vector<const Type*> All();

  using Get = const Type& (*)();
  static bool Register(const char* name, Get get);

 private:
  template <class T>
  friend class TypeBuilder;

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
    auto field = std::make_unique<FieldOf<C, V>>();
    field->name = std::move(name);
    field->member = member;
    _type._fields.push_back(std::move(field));
    return *_type._fields.back();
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
    static_assert(std::derived_from<T, C>);
    auto call = [method](Component& component, const Arguments& arguments) {
      (static_cast<T&>(component).*method)(ArgumentAs<std::remove_cvref_t<Args>>(arguments)...);
    };
    _type._handlers[name] = {name, std::move(call)};
  }

  static Type Build(const char* name, void (*describe)(TypeBuilder&)) {
    TypeBuilder builder;
    builder._type._name = name;
    builder._type._make = []() -> std::unique_ptr<Component> {
      if constexpr (std::is_abstract_v<T>) {
        throw std::logic_error(TypeName<T>() + " cannot be made");
      } else {
        return std::make_unique<T>();
      }
    };
    describe(builder);
    return std::move(builder._type);
  }

 private:
  template <class C, class V>
  struct FieldOf final : engine::Field {
    V C::*member;

    void Read(Component& component, std::string_view text) const override {
      ValueOf<V>::Read(static_cast<T&>(component).*member, text);
    }
    void Bind(Component& component, Object& target) const override {
      ValueOf<V>::Bind(static_cast<T&>(component).*member, target);
    }
    void Copy(const Component& from, Component& to, const Twins& twins) const override {
      ValueOf<V>::Copy(static_cast<const T&>(from).*member, static_cast<T&>(to).*member, twins);
    }
    bool PointsToObject() const override { return ValueOf<V>::PointsToObject; }
    const std::type_info& ValueType() const override { return typeid(V); }
    bool IsBound(const Component& component) const override {
      return ValueOf<V>::IsBound(static_cast<const T&>(component).*member);
    }
  };

  Type _type;
};

}  // namespace engine

/// First line of a component that templates can name. Continues with private members.
#define COMPONENT_CLASS(Class)                                             \
 public:                                                                   \
  using Self = Class;                                                      \
  static const ::engine::Type& StaticType();                               \
  const ::engine::Type& GetType() const override { return StaticType(); }  \
                                                                           \
 private:                                                                  \
  static void Describe(::engine::TypeBuilder<Class>& type)

/// In the class's source file: tells its fields and handlers.
///
///     COMPONENT(PanelGiftCode) {
///       type.Field("_input", &Self::_input);
///       type.Handler("OnSendCode", &Self::OnSendCode);
///     }
#define COMPONENT(Class)                                                                             \
  const ::engine::Type& Class::StaticType() {                                                        \
    static const ::engine::Type type = ::engine::TypeBuilder<Class>::Build(#Class, &Class::Describe); \
    return type;                                                                                     \
  }                                                                                                  \
  [[maybe_unused]] static const bool registered##Class = ::engine::Type::Register(#Class, &Class::StaticType); \
  void Class::Describe([[maybe_unused]] ::engine::TypeBuilder<Class>& type)
