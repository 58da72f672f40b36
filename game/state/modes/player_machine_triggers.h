#pragma once

#include "engine/data/enum.h"

namespace state {

ENGINE_ENUM(PlayerTrigger, Start, Walk, Drive, Pause, UnPause, TryEnterVehicle, TryLeaveVehicle, Arrest,
            EnterCage, LeaveCage, Release, Kill, EnterBed, LeaveBed, KilledRespawn, ArrestedRespawn, Heal,
            StartCutScene, StartPresentProperty, FinishPresentProperty, StartOverviewProperty,
            FinishOverviewProperty, NextOverviewPropertyCamera, PreviousOverviewPropertyCamera, StartDialogue,
            ContinueDialogue, ProgressDialogue, FinishDialogue, FinishCutScene, StartCinematic,
            FinishCinematic, StartTutorial, EndTutorial, StartRagdoll);
ENGINE_ENUM(WalkingTrigger, NormalWalk, SelfieWalk, MakePhoto, Unset);

}  // namespace state
