/*
 * Makes one player for each effect on the animator's node and ties it to the events of the robot's
 * parts. After AddEffects has run, nothing here is called again: the events alone start and stop
 * the players. The start and the servo are also stopped by an event.
 */
#include "game/vehicles/features/warrobot/robot_effects.h"

#include "engine/feedback/feedback.h"
#include "game/vehicles/features/warrobot/robot_animator.h"
#include "game/vehicles/features/warrobot/war_robot_controller.h"

namespace vehicles::warrobot {

using engine::FeedbackPlayer;
using engine::Node;

void RobotEffectSettings::Fields(engine::Archive& a) {
  a("start", start)("stop", stop)("servo", servo)("step", step)("jump", jump)("landing", landing);
  a("leastFall", leastFall);
}

void AddEffects(const RobotEffectSettings& settings, WarRobotController& robot, RobotAnimator& animator) {
  auto atItsFeet = [&](const char* name, const engine::Feedback* feedback) -> FeedbackPlayer& {
    return Node::Create(name, &animator.GetNode()).AddComponent<FeedbackPlayer>(feedback);
  };
  // The lambda outlives this call, but refers to the component on its node and not to a local.
  auto playOn = [](engine::Event<>& event, FeedbackPlayer& player) {
    event.Add(&player, [&player] { player.PlayFeedbacks(); });
  };

  FeedbackPlayer &start = atItsFeet("Start", settings.start), &servo = atItsFeet("Servo", settings.servo);
  playOn(robot.onEngineActivated, start);
  robot.onEngineDeactivated.Add(&start, &FeedbackPlayer::StopFeedbacks);
  playOn(robot.onEngineDeactivated, atItsFeet("Stop", settings.stop));
  playOn(robot.defaultMovement.onRotateStart, servo);
  robot.defaultMovement.onRotateStop.Add(&servo, &FeedbackPlayer::StopFeedbacks);
  playOn(robot.jumping.OnJump, atItsFeet("Jump", settings.jump));

  FeedbackPlayer &step = atItsFeet("Step", settings.step), &landing = atItsFeet("Landing", settings.landing);
  // Unlike the others, this one is played at a given place, where the foot came down.
  animator.onFootstepAnimationEvent.Add(&step, [&step](engine::Vec3 foot) { step.PlayFeedbacks(foot); });
  // The threshold is copied here, so a later change of the settings doesn't reach it. At 0.5 a
  // fall of 0.4 m stays silent.
  robot.collisions.onFall.Add(&landing, [&landing, least = settings.leastFall](float metres) {
    if (metres >= least) landing.PlayFeedbacks();
  });
}

}  // namespace vehicles::warrobot
