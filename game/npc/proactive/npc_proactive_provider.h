#pragma once
// What the proactive people of every gameplay scene are made from.

#include "game/npc/proactive/npc_service_data.h"

namespace npc {

class NpcProactiveProvider {
 public:
  explicit NpcProactiveProvider(NpcServiceData* data) : _data(data) {}
  void Initialize(skins::SkinProvider& skinProvider) { _skinProvider = &skinProvider; }

  NpcServiceData* GetServiceData() const { return _data; }
  NpcProactiveServiceData* GetData() const { return _data->npcProactiveServiceData; }
  skins::SkinProvider* GetSkinProvider() const { return _skinProvider; }

 private:
  NpcServiceData* _data;
  skins::SkinProvider* _skinProvider = nullptr;
};

}  // namespace npc
