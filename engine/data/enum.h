#pragma once
// Enumerations that know the names of their values, written once:
//
//   ENGINE_ENUM(PetMood, Angry = -1, Calm, Happy)      // enum class PetMood : int, at namespace scope
//   NameOf(PetMood::Calm)  ->  "Calm"                  // the number when it has no name
//   PetMood mood; ParseEnum("Happy", mood)  ->  true

#include <concepts>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

class EnumNames {
 public:
  EnumNames(const char* type, const char* list);
  const char* Type() const { return _type; }
  // In order of declaration.
  const std::vector<std::pair<int, std::string>>& All() const { return _all; }
  const std::string* Find(int value) const;
  const int* Find(std::string_view name) const;

 private:
  const char* _type;
  std::vector<std::pair<int, std::string>> _all;
  std::vector<int> _byValue, _byName;  // positions in _all, sorted
};

#define ENGINE_ENUM(Name, ...)                                   \
  enum class Name : int { __VA_ARGS__ };                         \
  inline const ::engine::EnumNames& NamesOf(Name) {              \
    static const ::engine::EnumNames names(#Name, #__VA_ARGS__); \
    return names;                                                \
  }                                                              \
  static_assert(true)

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
  { NamesOf(e) } -> std::same_as<const EnumNames&>;
};

template <NamedEnum E>
std::string NameOf(E value) {
  const std::string* name = NamesOf(value).Find(int(value));
  return name ? *name : std::to_string(int(value));
}
template <NamedEnum E>
bool ParseEnum(std::string_view name, E& value) {
  const int* found = NamesOf(value).Find(name);
  if (found) value = E(*found);
  return found != nullptr;
}

}  // namespace engine
