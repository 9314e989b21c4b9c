// The tags of the map's places, a column for each kind: plain, under the pointer, half done, done and small.
#include "Tests/Gallery/ControlSheet.h"
#include "Tests/Gallery/SampleFrames.h"
#include "Vq/Ui/Game/Map/GmMapTagPicture.h"

GALLERY_FRAMES_SCENE(MapTags, 96) {
    constexpr Coord2f PITCH = {100, 100}, SIZE = {GALLERY_UI_SIZE.x, GALLERY_UI_SIZE.y};
    SampleFramesStart();
    const FrameId map = Put({}, SIZE.y, {}, SIZE, SampleWellProc(), FRAME_STYLE_POPUP);
    Coord2f at = PITCH * 0.5f;
    for (uint32_t icon = 0; icon < MISSION_TYPES; ++icon) {
        at.y = SIZE.y - 80;
        for (uint32_t look = 0; look < 5; ++look) {
            const TArray<GmMapTagImage> images = GmMapGetTagImages({.mission = icon,
                                                                    .icon = icon,
                                                                    .isSmall = look == 4,
                                                                    .isHovered = look == 1,
                                                                    .inHardMode = look == 3,
                                                                    .hasFirstGoal = look > 1,
                                                                    .hasSecondGoal = look > 2,
                                                                    .isCleared = look > 2,
                                                                    .medal = look > 1 ? look : 0});
            if (images.IsEmpty() || images[0].kind == MAP_TAG_UNKNOWN) break;
            const FrameId tag = FrameCreate(map, 0, icon * 5 + look, GmMapTagPictureProc());
            FrameSendMsg(tag, MAP_TAG_PICTURE_MSG_SHOW, {images});
            const Coord2f size = FrameMeasureUnbounded(tag);
            FrameSetPosSize(tag, at - size * 0.5f, size);
            at.y -= PITCH.y;
        }
        if (at.y < SIZE.y - 80) at.x += PITCH.x;
    }
    return Play();
}
