#include "Engine/Frame/Input/FrameCursor.h"

#include "Engine/Frame/Draw/IFrameModel.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrRender.h"

namespace {

constexpr uint32_t SIDE = 32;

struct Cursors {
    std::array<FrameCursorArt, FRAME_CURSORS> system;
    std::map<FilePath, HGrTexture> files;
    EFrameCursor defaultCursor = FRAME_CURSOR_ARROW;
    FrameId frame;
    int32_t showCount = 0;

    // Known once the device has a mode.
    std::optional<bool> isSoftware;
    FrameCursorArt shown;  // what the device or the model has
    HGrModel model;
} s_cursors;

HGrTexture CreateArrow() {
    constexpr std::string_view rows[] = {
        "#",         "##",        "#.#",        "#..#",        "#...#",        "#....#",   "#.....#",
        "#......#",  "#.......#", "#........#", "#.........#", "#......#####", "#...#..#", "#..##..#",
        "#.#  #..#", "##   #..#", "#     #..#", "      #..#",  "       ##",
    };
    constexpr uint32_t black = 0xFF000000, white = 0xFFFFFFFF;
    std::array<uint32_t, SIDE* SIDE> pixels = {};
    for (size_t y = 0; y < std::size(rows); ++y)
        for (size_t x = 0; x < rows[y].size(); ++x)
            if (rows[y][x] != ' ') pixels[y * SIDE + x] = rows[y][x] == '#' ? black : white;
    return GrTextureCreate(
        ImgConstView(GR_FORMAT_ARGB8888, {SIDE, SIDE}, std::as_bytes(std::span(pixels)).data()),
        GR_TEXTURE_CURSOR | GR_TEXTURE_BLIT_SOURCE);
}

const HGrTexture& Load(const FilePath& art) {
    ASSERT(!art.IsEmpty());
    HGrTexture& texture = s_cursors.files[art.ToLower()];
    if (!texture) texture = GrTextureCreateFromFile(art, GR_TEXTURE_CURSOR | GR_TEXTURE_BLIT_SOURCE);
    return texture;
}

const FrameCursorArt& GetArt(const Frame& frame) {
    const FrameExtras* extras = frame.input.extras.get();
    return extras && extras->cursor.texture ? extras->cursor : s_cursors.system[FRAME_CURSOR_ARROW];
}

// With the hot spot's pixel at the origin's upper right.
HGrModel BuildModel(const FrameCursorArt& art) {
    const float pixel = FrameGetPixelSize();
    const Coord2f corner = {-static_cast<float>(art.hotSpot.x), static_cast<float>(art.hotSpot.y) + 1 - SIDE};
    constexpr float halfTexel = 0.5f / SIDE;
    return IFrameModelBuildImage(RectF::At(corner * pixel, {SIDE * pixel, SIDE * pixel}),
                                 {halfTexel, halfTexel}, {1 - halfTexel, 1 - halfTexel},
                                 IFrameCursorCreateMaterial(art.texture));
}

// A playback shows none. What the pointer means to the game stays as it was.
bool IsSeen() { return FrameIsCursorShown() && !EventIsPlayback(); }

}  // namespace

HGrMaterial IFrameCursorCreateMaterial(const HGrTexture& texture) {
    return GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_FADED | GR_TEXFLAG_CLAMP}},
                            GR_MATERIAL_INTERFACE);
}

void IFrameCursorStart() {
    s_cursors.system.fill({CreateArrow()});
    s_cursors.system[FRAME_CURSOR_ARROW].isArrow = true;
}

void IFrameCursorReset() { s_cursors = {}; }
void IFrameCursorSetFrame(FrameId frame) { s_cursors.frame = frame; }
void IFrameCursorSetDefault(EFrameCursor cursor) { s_cursors.defaultCursor = cursor; }

const FrameCursorArt& IFrameCursorGetActive() {
    const Frame* frame = IFrameFind(s_cursors.frame);
    return frame ? GetArt(*frame) : s_cursors.system[s_cursors.defaultCursor];
}

void IFrameCursorOnScreenChange() {
    s_cursors.isSoftware.reset();
    s_cursors.shown = {};
}

void IFrameCursorUpload() {
    if (!s_cursors.isSoftware) {
        // A driver that tells of no capabilities at all draws nothing either.
        const uint32_t caps = GrDeviceGetMetric(GR_METRIC_CAPS);
        s_cursors.isSoftware = caps && !(caps & GR_CAPS_CURSOR);
        if (*s_cursors.isSoftware || !IsSeen()) GrDeviceSetCursor({});
    }
    const FrameCursorArt& art = IFrameCursorGetActive();
    if (!IsSeen() || art == s_cursors.shown) return;
    s_cursors.shown = art;
    if (*s_cursors.isSoftware)
        s_cursors.model = BuildModel(art);
    else
        GrDeviceSetCursor(art.texture,
                          {static_cast<int32_t>(art.hotSpot.x), static_cast<int32_t>(art.hotSpot.y)});
}

void IFrameCursorDraw() {
    const FramePointer& pointer = IFrameMouseGetPointer();
    if (s_cursors.isSoftware != true || !s_cursors.model || !IsSeen() || !pointer.isKnown) return;
    const Coord2f origin = FrameSnapPointToPixel(FrameDenormalizePoint(pointer.position));
    const std::span model(&s_cursors.model, 1);
    GrModelListSetCamera(model, IFrameContentMakeCamera(RectF::At({}, FrameGetScreenSize()), origin));
    GrDeviceRenderModels(model);
}

void FrameSetSystemCursorArt(EFrameCursor cursor, const FilePath& art, Coord2u hotSpot) {
    ASSERT(cursor < FRAME_CURSORS);
    s_cursors.system[cursor] = {Load(art), hotSpot, cursor == FRAME_CURSOR_ARROW};
}

void FrameSetCursor(FrameId frameId, EFrameCursor cursor) {
    ASSERT(cursor < FRAME_CURSORS);
    if (Frame* frame = IFrameGet(frameId)) frame->input.NeedExtras().cursor = s_cursors.system[cursor];
}

void FrameSetCursorArt(FrameId frameId, const FilePath& art, Coord2u hotSpot) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->input.NeedExtras().cursor = {Load(art), hotSpot};
    s_cursors.frame = frameId;
}

void FrameAddCursorOverlay(FrameId frame, const FilePath& art) {
    FrameAddCursorOverlayTexture(frame, Load(art));
}

void FrameAddCursorOverlayTexture(FrameId frameId, const HGrTexture& texture) {
    ASSERT(texture);
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    const FrameCursorArt below = GetArt(*frame);
    const HGrTexture both = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {SIDE, SIDE}, 0,
                                                 GR_TEXTURE_CURSOR | GR_TEXTURE_ENABLE_MODIFICATION);
    GrTextureCopy(both, {}, below.texture);
    GrTextureCopy(both, {}, texture, GR_BLT_BLEND);
    frame->input.NeedExtras().cursor = {both, below.hotSpot};
}

void FrameClearCursor(FrameId frameId) {
    if (Frame* frame = IFrameGet(frameId); frame && frame->input.extras) frame->input.extras->cursor = {};
}

bool FrameShowCursor(bool show) {
    const bool wasShown = FrameIsCursorShown();
    s_cursors.showCount += show ? 1 : -1;
    if (FrameIsCursorShown() == wasShown || s_cursors.isSoftware == true) return wasShown;
    s_cursors.shown = {};
    if (!show && s_cursors.isSoftware.has_value()) GrDeviceSetCursor({});
    IFrameBroadcast(FRAME_MSG_CURSOR_SHOW, show);
    return wasShown;
}

bool FrameIsCursorShown() { return s_cursors.showCount >= 0; }
