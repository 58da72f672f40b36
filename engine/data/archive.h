#pragma once
// One list of fields per class serves reading, writing, checking and the debug tables:
//
//   struct GarageSlot {
//     int vehicle = -1;      // item id, -1 when empty
//     float fuel = 50;       // litres
//     void Fields(Archive& a) { a("vehicle", vehicle)("fuel", fuel); }
//   };
//
// Reading: a missing member keeps the value that the constructor gave, an unknown one is ignored, null counts as
// missing. A wrong one names where it stands; it throws FormatError, or goes to the list of problems if there is one.
// Who keeps such a list reads what a person wrote: there an unknown member is a problem too, most likely a misspelling,
// and so are null and a reference to nothing. Its entry of a list is left out, or the whole record can't be used.
// Repair reads what the game itself has stored: a number out of range is brought to the nearest end, and of a list
// with a broken entry the others stay. field_rule.h says what a field may hold.
// Enumerations are written as numbers and read from numbers or names. A pointer to an asset is written as its key.

#include <array>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/content/reference.h"
#include "engine/data/enum.h"
#include "engine/data/field_rule.h"
#include "engine/data/json.h"
#include "engine/math/vec.h"

namespace engine {

class Archive;
class Asset;

template <class T>
concept HasFields = requires(T t, Archive& a) { t.Fields(a); };

// A type with a form of its own, such as a list of layer names. FromJson says what is wrong, or nothing.
template <class T>
concept OwnForm = requires(T t, const Json& json) {
  { t.FromJson(json) } -> std::same_as<std::string>;
  { t.ToJson() } -> std::same_as<Json>;
};

template <class T>
inline constexpr bool kIsReference = std::is_pointer_v<T>;
template <class T>
inline constexpr bool kIsReference<ContentReference<T>> = true;

// Finds the asset that a text names; null when there is none.
class AssetFinder {
 public:
  virtual ~AssetFinder() = default;
  virtual Asset* FindAsset(const std::string& key) = 0;
  virtual bool HasContent(const std::string& key) = 0;  // of any kind: asset, template, scene, picture
  virtual std::string WhyMissing(const std::string& key) = 0;
};

class Archive {
 public:
  struct Problem {
    std::string where, what;
    bool isLoss = true;  // false: a number was brought into its range
  };

  // Compact JSON.
  template <class T>
  static std::string WriteText(const T& record) {
    std::string json;
    AppendFields(json, record);
    return json;
  }
  template <class T>
  static Json Write(const T& record) {
    return Json::Parse(WriteText(record));
  }
  // The index of the problem for which the record can't be used; -1 for none.
  template <class T>
  static int Read(const Json& json, T& record, AssetFinder* assets = nullptr,
                  std::vector<Problem>* problems = nullptr, std::string where = {}) {
    Archive archive;
    archive._assets = assets;
    archive._problems = problems;
    archive._where = std::move(where);
    archive.ReadFields(json, record);
    return archive._fault;
  }
  // The first problems that it has found. Throws FormatError when it is no such record at all.
  template <class T>
  static std::vector<Problem> Repair(const Json& json, T& record, std::string where = {}) {
    std::vector<Problem> problems;
    Archive archive;
    archive._problems = &problems;
    archive._isRepairing = true;
    archive._where = std::move(where);
    archive.ReadFields(json, record);
    archive.ThrowIfBroken();
    return problems;
  }

  template <class T>
  Archive& operator()(const char* name, T& value, const FieldRule& rule = {}) {
    if (_writing) {
      BeginMember(name);
      Append(*_writing, value);
      return *this;
    }
    Field field(*this, name, rule, kIsReference<T> || HasFields<T> || IsShared(value), IsShared(value));
    if (field.json) ReadValue(*field.json, value);
    if constexpr (kIsReference<T>) field.CheckReference(IsSet(value));
    return *this;
  }
  // Any range, for a class that writes as a list what it does not hold as one.
  template <class Range>
  Archive& WriteList(const char* name, const Range& items) {
    BeginMember(name);
    AppendList(*_writing, items);
    return *this;
  }
  bool IsReading() const { return !_writing; }
  // Of the field that is being read, for a list in a class of its own.
  const FieldRule& Rule() const { return *_rule; }
  // The whole object that is read, for classes that look at it themselves. None of its members is unknown then.
  const Json& Source();
  void Report(std::string what);

 private:
  template <class T>
  void ReadFields(const Json& json, T& record) {
    if (!json.IsMap()) return Expected("an object", json);
    const Json* outer = _reading;
    _reading = &json;
    size_t taken = _taken.size();
    record.Fields(*this);
    if (_problems) ReportUnknownMembers(taken);
    _reading = outer;
  }
  // A member while it is being read: where it stands, what it may hold, and whether what is around it can do without.
  struct Field {
    Field(Archive& archive, const char* name, const FieldRule& rule, bool isOrHoldsReference, bool mayBeNull);
    ~Field();
    Field(const Field&) = delete;
    Field& operator=(const Field&) = delete;
    void CheckReference(bool isSet);
    const Json* json;  // null when it is missing

   private:
    void Enter();
    Archive& _archive;
    const char* _name;
    const FieldRule* _outerRule;
    size_t _outerWhere;
    int _outerFault;
    bool _isNeeded;
  };
  template <class T>
  static constexpr bool IsShared(const T&) {
    return false;
  }
  template <class T>
  static constexpr bool IsShared(const std::shared_ptr<T>&) {
    return true;
  }
  template <class T>
  static bool IsSet(T* value) {
    return value != nullptr;
  }
  template <class T>
  static bool IsSet(const ContentReference<T>& value) {
    return value.IsValid();
  }
  const Json* Take(const char* name);
  void ReportUnknownMembers(size_t firstTaken);
  void Fail(std::string what);  // Report, and the value can't be used
  void ThrowIfBroken() const;
  // Only a shared object may be stored as null.
  bool IsGap(const Json& item, bool mayBeNull = false) const {
    return item.IsNull() && (mayBeNull || !_problems);
  }
  void CheckReference(bool isSet);
  bool IsUsedUpWhenLost() const { return _isRepairing && _rule->isUsedUpWhenLost; }
  bool Limits(double low, double high);
  double ReadNumber(const Json& json, double low, double high, double old);
  std::string WhyMissing(const std::string& key) const;
  void Expected(const char* kind, const Json& found);

  void ReadValue(const Json& json, bool& value);
  void ReadValue(const Json& json, float& value);
  void ReadValue(const Json& json, double& value);
  void ReadValue(const Json& json, std::string& value);
  void ReadValue(const Json& json, Vec2& value);
  void ReadValue(const Json& json, Vec3& value);
  void ReadValue(const Json& json, Quat& value);   // x, y, z, w or Euler degrees
  void ReadValue(const Json& json, Color& value);  // r, g, b, a or "#RRGGBB"
  void ReadValue(const Json& json, Json& value) { value = json; }
  int64_t ReadWhole(const Json& json, int64_t low, int64_t high, int64_t old);
  int ReadEnum(const Json& json, int old, const EnumNames* names);
  Asset* ReadAsset(const Json& json);
  void WrongAsset(const Json& json);

  template <class T>
  void ReadValue(const Json& json, T& value) {
    if constexpr (std::is_integral_v<T>) {
      using Limits = std::numeric_limits<T>;
      constexpr int64_t high = sizeof(T) == 8 ? INT64_MAX : int64_t(Limits::max());
      value = T(ReadWhole(json, int64_t(Limits::min()), high, int64_t(value)));
    } else if constexpr (NamedEnum<T>) {
      value = T(ReadEnum(json, int(value), &NamesOf(value)));
    } else if constexpr (std::is_enum_v<T>) {
      value = T(ReadEnum(json, int(value), nullptr));
    } else if constexpr (std::is_pointer_v<T>) {
      Asset* found = ReadAsset(json);
      auto* typed = dynamic_cast<T>(found);
      if (found && !typed) WrongAsset(json);
      value = typed;
    } else if constexpr (OwnForm<T>) {
      if (std::string wrong = value.FromJson(json); !wrong.empty()) Fail(wrong);
    } else if constexpr (HasFields<T>) {
      ReadFields(json, value);
    } else {
      ReadContainer(json, value);
    }
  }
  template <class T>
  void ReadContainer(const Json& json, std::shared_ptr<T>& value) {
    value = std::make_shared<T>();
    ReadValue(json, *value);
  }
  template <class T>
  void ReadContainer(const Json& json, ContentReference<T>& value) {
    ReadReference(json, value.key, value.part);
  }
  void ReadReference(const Json& json, std::string& key, std::string& part);
  template <class T>
  void ReadContainer(const Json& json, std::vector<T>& value) {
    if (!json.IsList()) return Expected("a list", json);
    value.clear();
    value.reserve(json.ItemCount());
    ReadItems(json, [&](const Json& item) {
      T next{};
      if (!IsGap(item)) ReadValue(item, next);
      if constexpr (kIsReference<T>) CheckReference(IsSet(next));
      if (_fault < 0) value.push_back(std::move(next));
    });
  }
  // Keeps the place of what is broken.
  template <class T>
  void ReadContainer(const Json& json, std::vector<std::optional<T>>& value) {
    if (!json.IsList()) return Expected("a list", json);
    value.clear();
    value.reserve(json.ItemCount());
    ReadItems(json, [&](const Json& item) {
      value.emplace_back(T{});
      if (!IsGap(item)) ReadValue(item, *value.back());
      if (_fault >= 0) value.back().reset();
    });
  }
  template <class T, size_t N>
  void ReadContainer(const Json& json, std::array<T, N>& value) {
    if (!json.IsList()) return Expected("a list", json);
    size_t i = 0;
    ReadItems(json, [&](const Json& item) {
      if (i < N && !IsGap(item)) ReadValue(item, value[i]);
      ++i;
    });
  }
  template <class T>
  void ReadContainer(const Json& json, std::unordered_map<std::string, T>& value) {
    if (!json.IsMap()) return Expected("an object", json);
    value.clear();
    const size_t length = _where.size();
    const int outer = _fault;
    for (const auto& [name, member] : json.Members()) {
      _where += '.' + name;
      _fault = -1;
      T& place = value[name];
      if (!IsGap(member, IsShared(place))) ReadValue(member, place);
      if (_fault >= 0) value.erase(name);
      _where.resize(length);
    }
    _fault = outer;
  }
  template <class Work>
  void ReadItems(const Json& json, Work work) {
    const size_t length = _where.size();
    const int outer = _fault;
    json.ForEachItem([&, i = 0](const Json& item) mutable {
      _where += '[' + std::to_string(i++) + ']';
      _fault = -1;
      work(item);
      _where.resize(length);
    });
    _fault = outer;
  }

  void BeginMember(std::string_view name);
  template <class T>
  static void Append(std::string& json, const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      json += value ? "true" : "false";
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      json += std::to_string(int64_t(value));
    } else if constexpr (std::is_floating_point_v<T>) {
      AppendJson(json, double(value));
    } else if constexpr (std::is_pointer_v<T>) {
      AppendJson(json, KeyOf(value));
    } else if constexpr (OwnForm<T>) {
      json += value.ToJson().Write();
    } else if constexpr (HasFields<T>) {
      AppendFields(json, value);
    } else {
      AppendOther(json, value);
    }
  }
  template <class T>
  static void AppendFields(std::string& json, const T& record) {
    Archive archive;
    archive._writing = &json;
    json += '{';
    const_cast<T&>(record).Fields(archive);  // writing changes nothing
    json += '}';
  }
  static void AppendOther(std::string& json, const std::string& value) { AppendJson(json, value); }
  static void AppendOther(std::string& json, const Json& value) { json += value.Write(); }
  static void AppendOther(std::string& json, Vec2 value);
  static void AppendOther(std::string& json, Vec3 value);
  static void AppendOther(std::string& json, Quat value);
  static void AppendOther(std::string& json, Color value);
  template <class T>
  static void AppendOther(std::string& json, const std::shared_ptr<T>& value) {
    value ? Append(json, *value) : void(json += "null");
  }
  template <class T>
  static void AppendOther(std::string& json, const ContentReference<T>& value) {
    AppendJson(json, value.Text());
  }
  template <class T>
  static void AppendOther(std::string& json, const std::optional<T>& value) {
    value ? Append(json, *value) : void(json += "null");
  }
  template <class T>
  static void AppendOther(std::string& json, const std::vector<T>& value) {
    AppendList(json, value);
  }
  template <class T, size_t N>
  static void AppendOther(std::string& json, const std::array<T, N>& value) {
    AppendList(json, value);
  }
  template <class T>
  static void AppendOther(std::string& json, const std::unordered_map<std::string, T>& value) {
    Archive archive;
    archive._writing = &json;
    json += '{';
    for (const auto& [name, item] : value) {
      archive.BeginMember(name);
      Append(json, item);
    }
    json += '}';
  }
  template <class Range>
  static void AppendList(std::string& json, const Range& items) {
    json += '[';
    bool isFirst = true;
    for (const auto& item : items) {
      if (!isFirst) json += ',';
      isFirst = false;
      Append(json, item);
    }
    json += ']';
  }
  static std::string KeyOf(const Asset* asset);

  const Json* _reading = nullptr;
  std::string* _writing = nullptr;
  AssetFinder* _assets = nullptr;
  std::vector<Problem>* _problems = nullptr;
  std::vector<const Json*> _taken;  // the members that were asked for, of all objects that are being read
  std::string _where;
  const FieldRule* _rule = &kNoRule;
  int _fault = -1;  // the problem for which the value that is being read can't be used
  bool _isRepairing = false;
  static constexpr FieldRule kNoRule{};
};

}  // namespace engine
