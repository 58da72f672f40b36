#include "engine/base/errors.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

#include "engine/base/log.h"

namespace engine {

std::string TypeNameOf(const std::type_info& type) {
  int status = 0;
  char* plain = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string name = plain ? plain : type.name();
  std::free(plain);
  return name;
}

std::string TypeNameOf(const std::exception_ptr& error) {
  if (!error) return "none";
  try {
    std::rethrow_exception(error);
  } catch (const Error& known) {
    return known.TypeName();
  } catch (const std::exception& other) {
    return TypeNameOf(typeid(other));
  } catch (...) {
    return "unknown";
  }
}

std::string MessageOf(const std::exception_ptr& error) {
  if (!error) return {};
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    return known.what();
  } catch (...) {
    return "unknown error";
  }
}

bool IsCancellation(const std::exception_ptr& error) {
  if (!error) return false;
  try {
    std::rethrow_exception(error);
  } catch (const Cancelled&) {
    return true;
  } catch (...) {
    return false;
  }
}

void LogError(std::string_view where, const std::exception_ptr& error) {
  if (!IsCancellation(error)) log::Error("{}: {}: {}", where, TypeNameOf(error), MessageOf(error));
}

}  // namespace engine
