// Pictures and sounds that several screens share.
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Font/FontContent.h"
#include "Sandbox/Content/Skin/Skin.h"

// Not a real rating board's symbol: the age in a mosaic medallion, and next to it what the game contains.
void PaintAgeRating(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SkinCutBox(skin.Inside(8), 8), medallion = SkinCutBox({22, 22, 106, 106}, 24);
    skin.Shadow(plate, 7).Slate(plate).Rim(plate, SKIN_BRASS, 2);
    skin.Enamel(medallion, SKIN_TURQUOISE)
        .Mosaic(medallion, 6, [](Coord2f) { return 0.25f; })
        .Rim(medallion, SKIN_GOLD, 3)
        .Emblem(SdfPlaced(FontContentLetter(u"12", FONT_FACE_SERIF), {64, 82.5f}, 56), SKIN_SILVER);
    skin.Fill(SdfPlaced(FontContentLetter(u"and up", FONT_FACE_SERIF), {176, 58}, 32), SKIN_CANDLE)
        .Fill(SdfPlaced(FontContentLetter(u"Battles", FONT_FACE_PLAIN), {176, 90}, 25), SKIN_IVORY);
}

CSynth SynthCardSelect() {
    return CSynth(0.4f)
        .AddTone({.envelope = {.decay = 0.07f}, .frequency = 587.3f, .partials = SYNTH_STRING})
        .AddRoom(0.25f, 0.12f);
}
