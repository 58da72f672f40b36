#pragma once
// Makes objects from templates for those who are no components themselves.

namespace engine {
class Node;
class Template;
struct Quat;
struct Vec3;
}  // namespace engine

namespace scene {

class IInstantiator {
 public:
  virtual ~IInstantiator() = default;
  virtual engine::Node& InstantiateTemplate(const engine::Template& source, engine::Node* parent) = 0;
  virtual engine::Node& InstantiateTemplate(const engine::Template& source, engine::Vec3 position,
                                            const engine::Quat& rotation, engine::Node* parent) = 0;
};

}  // namespace scene
