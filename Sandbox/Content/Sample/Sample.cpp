// Samples of each kind of file, for tests and the gallery.
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Sample/MaterialContent.h"
#include "Sandbox/Content/Sample/TextureContent.h"

void SampleListFiles(CCatalog& catalog) {
    TextureContentListFiles(catalog);
    for (uint8_t i = 0; i < MATERIAL_CONTENTS; ++i)
        catalog.Add(MaterialContentGetFileId(EMaterialContent{i}), StrPrintf("Sample/Material%u", i),
                    [i] { return MaterialContentBuildFile(EMaterialContent{i}); });
}

// Each image has a single grey, from black to white.
void PaintSampleSheet(CCanvas& canvas) {
    constexpr uint32_t IMAGES = 10;
    for (uint32_t image = 0; image < IMAGES; ++image)
        canvas.Brush(image).Each([&](Coord2f, PaintTexel& texel) {
            texel = {PAINT_WHITE * (static_cast<float>(image) / (IMAGES - 1))};
        });
}

// Two small bells with an interval of a fifth.
CSynth SynthSampleChime() {
    CSynth chime(1.2f);
    chime.AddTone({.envelope = {.decay = 0.3f}, .frequency = 660, .partials = SYNTH_METAL});
    chime.AddTone({.envelope = {.start = 0.12f, .decay = 0.35f}, .frequency = 990, .partials = SYNTH_METAL});
    chime.AddNoise({.envelope = {.decay = 0.004f, .gain = 0.3f}, .frequency = 5000});
    return chime.AddRoom(0.8f, 0.1f);
}
