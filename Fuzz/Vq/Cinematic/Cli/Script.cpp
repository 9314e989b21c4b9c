// A cinematic's script, parsed and played.
#include "Fuzz/Fuzz.h"
#include "Tests/Vq/Cinematic/Cli/CineStage.h"

std::vector<ByteArray> FuzzSeeds() {
    CineScript script;
    script.statements = {{CINE_POINT, 0, 0, 1, 10, 20, 30},
                         {CINE_ANGLE, 1, 900, 300, 45, 20, CINE_GLIDE},
                         {CINE_LOOK_AT_POINT, 1, 500, 1, CINE_EASE_OUT},
                         {CINE_SAY, 2, 0, CCineStage::TOKEN, script.AddText(u"\x108")},
                         {CINE_REPEAT, 2, 700, 3}};
    return {CiScriptWrite(script)};
}

void FuzzInput(std::span<const std::byte> input) {
    CCineStage stage;
    stage.Load(input);
    for (const uint8_t sequence : {0, 1, 2, 1, 3}) {
        stage.channel.Deliver(CineMsgPlaySequence{sequence});
        for (const float seconds : {0.0f, 0.3f, 2.0f}) {
            const UiCameraView view = stage.cinematic.GetCamera(seconds).view;
            ASSERT(std::isfinite(view.eye.x + view.eye.y + view.eye.z) && view.fovRadians > 0);
        }
    }
}
