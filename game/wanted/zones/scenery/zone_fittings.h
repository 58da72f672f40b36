#pragma once
// How the things of a guarded zone look. Each is built on a node that stands on the ground. The pay walls and the
// lock are the templates "zones/pay_wall_car", "zones/pay_wall_tank", "zones/pay_wall_helicopter" and "zones/lock".

namespace engine {
class AudioClip;
class AudioSource;
class Node;
}  // namespace engine

namespace wanted {

class ZoneWeaponView;

ZoneWeaponView& AddTurret(engine::Node& foot, const engine::AudioClip* shot);
engine::AudioSource& AddHorn(engine::Node& foot, const engine::AudioClip* alarm);
engine::Node& AddAlarmLamp(engine::Node& foot);  // gives its turning light, switched off

}  // namespace wanted
