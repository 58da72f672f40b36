#pragma once
// Gives one line of a gift, by the kind of its object. Nothing is written here.

#include "game/core/base/forward.h"

namespace shop {

class IGiftApply {
 public:
  virtual ~IGiftApply() = default;
  // `instantShow`: what can be held goes into his hands.
  virtual void Apply(engine::Asset* data, int count, bool instantShow) = 0;
};

class SkinApplier : public IGiftApply {
 public:
  explicit SkinApplier(state::PlayerProvider& player) : _player(player) {}
  void Apply(engine::Asset* data, int count, bool instantShow) override;

 private:
  state::PlayerProvider& _player;
};

class InventoryApplier : public IGiftApply {
 public:
  explicit InventoryApplier(state::InventoryMachine& inventory) : _inventory(inventory) {}
  void Apply(engine::Asset* data, int count, bool instantShow) override;

 private:
  state::InventoryMachine& _inventory;
};

class ProductApplier : public IGiftApply {  // once, whatever the count
 public:
  explicit ProductApplier(state::InventoryMachine& inventory) : _inventory(inventory) {}
  void Apply(engine::Asset* data, int count, bool instantShow) override;

 private:
  state::InventoryMachine& _inventory;
};

class GiftsApplier : public IGiftApply {
 public:
  GiftsApplier(state::InventoryMachine& inventory, state::PlayerProvider& player)
      : _skins(player), _items(inventory), _products(inventory) {}
  // Throws when it is nothing that can be given.
  void Apply(engine::Asset* data, int count, bool instantShow) override;

 private:
  SkinApplier _skins;
  InventoryApplier _items;
  ProductApplier _products;
};

}  // namespace shop
