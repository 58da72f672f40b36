#pragma once
// What stands in a shop window. The variation of Surface::ShopGlass is one of these plus any multiple of kWaresCount;
// the shader draws them in this order.

#include <string_view>

namespace world {

enum class Wares { None, Books, Shoes, Toys, Food, Cups, Flowers, Rings, Weapons };
constexpr int kWaresCount = 9;

// By the sign above the door; offices have none.
Wares WaresOf(std::string_view sign);

}  // namespace world
