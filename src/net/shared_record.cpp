/*
 * Makes, shows and checks records whose type is known at run time by their description.
 */
#include "net/shared_record.hpp"

#include <stdexcept>

namespace kxio {

SharedRecord::SharedRecord(const Type& type) : _type(&type) {
  // Guards the raw memory in case a constructor throws.
  std::unique_ptr<void, void (*)(void*)> place(::operator new(type.size),
                                               [](void* place) { ::operator delete(place); });
  type.create(place.get(), 1);
  // The deleter refers to the description itself, which must outlive the record.
  _record = std::shared_ptr<void>(place.release(), [&type](void* place) {
    type.destroy(place, 1);
    ::operator delete(place);
  });
}

std::string SharedRecord::ToString() const { return _record ? Show(*_type, _record.get()) : "none"; }

void SharedRecord::Check(const Type& wanted) const {
  if (!_record) throw std::invalid_argument("no record where " + NameOf(wanted) + " is wanted");
  // Descriptions are compared by address, not by content.
  if (_type != &wanted) throw std::invalid_argument(NameOf(*_type) + " where " + NameOf(wanted) + " is wanted");
}

}  // namespace kxio
