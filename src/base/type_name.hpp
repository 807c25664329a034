#pragma once

#include <string>
#include <typeinfo>

namespace base {

/// The name of a type as people write it, without its namespaces: "PanelGiftCode".
std::string TypeName(const std::type_info& type);

template <class T>
const std::string& TypeName() {
  static const std::string name = TypeName(typeid(T));
  return name;
}

}  // namespace base
