#pragma once

#include <memory>
#include <string>
#include <type_traits>

#include "net/record.hpp"

namespace kxio {

/// A record of any type, shared by all who keep it. It turns into its own type where that is asked for; any other
/// type throws.
class SharedRecord {
 public:
  SharedRecord() = default;
  /// A new record with its defaults.
  explicit SharedRecord(const Type& type);
  template <Record R>
  SharedRecord(std::shared_ptr<R> record) : _type(&TypeOf<R>()), _record(std::move(record)) {}
  template <Record R>
  SharedRecord(R record) : SharedRecord(std::make_shared<R>(std::move(record))) {}

  template <Record R>
  std::shared_ptr<R> As() const {
    Check(TypeOf<std::remove_const_t<R>>());
    return std::static_pointer_cast<R>(_record);
  }
  template <Record R>
  operator std::shared_ptr<R>() const {
    return As<std::remove_const_t<R>>();
  }
  template <Record R>
  operator const R&() const {
    Check(TypeOf<std::remove_const_t<R>>());
    return *static_cast<const R*>(_record.get());
  }

  explicit operator bool() const { return _record != nullptr; }
  const Type& GetType() const { return *_type; }
  void* Get() const { return _record.get(); }
  std::string ToString() const;

  /// Throws unless the record is there and of this type.
  void Check(const Type& wanted) const;

 private:
  const Type* _type = nullptr;
  std::shared_ptr<void> _record;
};

}  // namespace kxio
