#pragma once

namespace core {

// Owns one thing taken from the content: an asset, or an object made from a template.
template <class T>
class IResourceLoader {
 public:
  virtual ~IResourceLoader() = default;
  virtual T* GetResource() const = 0;  // null until it is there
  virtual void Release() = 0;          // gives it back; call it once you are done
};

}  // namespace core
