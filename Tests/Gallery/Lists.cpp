// The pieces of the game's lists, in a window of their own.
#include "Base/Os/Window/InputQueue.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Vq/Ui/Game/Sample/SampleRoll.h"

// Twice, with an errand selected. On the left the small menu is open, and the pointer lies on a picture
// button.
GALLERY_FRAMES_SCENE(GameLists, 96) {
    SampleRollGet() = {.friends = {{1, u"Odo", true},
                                   {2, u"Maren", true},
                                   {3, u"Tamsin", false},
                                   {4, u"Wilm of the Fen", true, true}},
                       .errands = {{1, u"The Old Mill", u"Marsh"},
                                   {2, u"A Lost Lamb", u"Downs"},
                                   {3, u"Salt for the Harbour", u"Harbour"},
                                   {4, u"A Broken Seal", u"Rotunda", true}}};
    FrameSetLayer(FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, FrameElementProc()), -1);
    FrameId window;
    for (const float left : {596.0f, 20.0f}) {
        window = FrameCreate({}, FRAME_STYLE_POPUP, 0, SampleRollProc());
        FrameSetPosSize(window, {left, 56}, {536, 500});
        CtlFrameListSelect(FrameGetChild(window, SAMPLE_ROLL_LIST), SAMPLE_ROLL_ERRAND_FIRST + 2);
    }
    // No press counts before the windows could be seen.
    return {24, [=, frame = 0u]() mutable {
                const auto post = [&](TInput<InputMouse> input, uint32_t child, uint32_t buttons) {
                    const FrameId over = FrameGetChild(window, child);
                    const auto [x, y] =
                        FrameNormalizePoint(FrameConvertPoint(over, FrameGetClientSize(over) * 0.5f, {}));
                    InputPost(input,
                              {input.id == INPUT_MOUSE_MOVE.id ? BUTTONS : MOUSE_LEFT, 0, x, y, buttons, 0});
                };
                ++frame;
                if (frame == 16) post(INPUT_MOUSE_MOVE, SAMPLE_ROLL_SORT, 0);
                if (frame == 17) post(INPUT_MOUSE_DOWN, SAMPLE_ROLL_SORT, 1);
                if (frame == 18) post(INPUT_MOUSE_UP, SAMPLE_ROLL_SORT, 0);
                if (frame == 19) post(INPUT_MOUSE_MOVE, SAMPLE_ROLL_FIRST_VIEW + 1, 0);
            }};
}
