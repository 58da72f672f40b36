#pragma once
// What achievements count and what the player can reach. Saves hold the names.

#include "engine/data/enum.h"

namespace profile {

ENGINE_ENUM(AchievementCounterType, None = -1, PurchaseHome, PurchaseGun, PurchaseVehicle, VisitMountain,
            MissionTaxi, MissionAmbulance, MissionHunter, MissionKitchen, Kill, VisitHospital, VisitPrison,
            EarnMoney);
ENGINE_ENUM(Leaderboard, Money, Stunt);
ENGINE_ENUM(Achievement, MountainLevel1, MountainLevel2, HomeLevel1, HomeLevel2, GunLevel1, GunLevel2,
            VehicleLevel1, VehicleLevel2, MiniGamesLevel1, MiniGamesLevel2, TaxiLevel1, TaxiLevel2,
            TaxiLevel3, TaxiLevel4, AmbulanceLevel1, AmbulanceLevel2, AmbulanceLevel3, AmbulanceLevel4,
            HunterLevel1, HunterLevel2, HunterLevel3, HunterLevel4, KitchenLevel1, KitchenLevel2,
            KitchenLevel3, KitchenLevel4, KillerLevel1, KillerLevel2, KillerLevel3, KillerLevel4,
            PrisonLevel1, PrisonLevel2, PrisonLevel3, HospitalLevel1, HospitalLevel2, HospitalLevel3,
            MoneyLevel1, MoneyLevel2, MoneyLevel3, MoneyLevel4);

}  // namespace profile
