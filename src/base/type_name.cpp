/*
 * Gets a type's readable name from the C++ ABI's demangler and cuts off its namespaces.
 */
#include "base/type_name.hpp"

#include <cxxabi.h>
#include <cstdlib>
#include <memory>

namespace base {

std::string TypeName(const std::type_info& type) {
  int status = 0;
  std::unique_ptr<char, decltype(&std::free)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                   std::free);
  std::string name = status == 0 ? full.get() : type.name();
  // Namespaces go, template arguments stay.
  const size_t end = name.find('<');
  // Searching back from the first '<' spares the colons among the arguments: "a::B<c::D>" becomes
  // "B<c::D>".
  const size_t colon = name.rfind("::", end);
  return colon == std::string::npos ? name : name.substr(colon + 2);
}

}  // namespace base
