#include "Vq/Ui/Game/Book/BkArt.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Download/Download.h"
#include "Vq/Ui/Game/Book/BkBook.h"

namespace {

class CBkScroll final : public CFrameClass {
    enum EArrow : uint32_t { UP, DOWN, PRESSED };

public:
    static FrameRecipe Base() { return CtlScrollProc(); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        switch (draw.element) {
            case CTL_SCROLL_ELEMENT_NEAR_BUTTON:
                model = AddArrow(draw, UP, CTL_SCROLL_HIT_NEAR_BUTTON);
                break;
            case CTL_SCROLL_ELEMENT_FAR_BUTTON:
                model = AddArrow(draw, DOWN, CTL_SCROLL_HIT_FAR_BUTTON);
                break;
            case CTL_SCROLL_ELEMENT_TRACK:
                model = FrameAddArt(m_frame, draw.rect, PICTURE_BOOK_SCROLL_TRACK, draw.layer);
                break;
            case CTL_SCROLL_ELEMENT_THUMB:
                model = FrameAddArtFrameThirds(m_frame, draw.rect, PICTURE_BOOK_SCROLL_THUMB, draw.layer);
        }
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SCROLL_MSG_GET_METRICS, [&](CtlScrollMetrics& metrics) {
            metrics = {16, 16};
            Stop();
        });
    }

private:
    HGrModel AddArrow(const FrameMsgDrawElement& draw, EArrow arrow, ECtlScrollHit hit) const {
        const bool isPressed = CtlScrollGetHeld(m_frame) == hit;
        return FrameAddImage(m_frame, draw.rect, UiArtGetImages<PICTURE_BOOK_SCROLL_ARROWS>(),
                             isPressed ? PRESSED + arrow : arrow, draw.layer);
    }
};
constinit const TFrameProc<> BkScrollProc = FrameProcOf<CBkScroll>("BkScroll");

class CBkView final : public CFrameClass {
public:
    static FrameRecipe Base(const CtlViewPart& page) { return CtlViewProc(page); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_VIEW_MSG_GET_SCROLL_CLASS, [&](FrameRecipe& skin) {
            skin = BkScrollProc();
            Stop();
        });
    }
};

class CBkText final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_VIEW_STYLE_SCROLL_ON_RIGHT;
        return BkViewProc({0, CtlTextMlProc()});
    }

    void OnFrameCreate() {
        FrameSetTextStyle(CtlViewGetPage(m_frame), TEXT_STYLE_DARK_BODY);
        BkLetPressesThrough(m_frame);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_TEXT_MSG_SET, [&](CodedView text) {
            if (text == CtlTextMlGetCodedText(m_frame)) return;
            CtlTextMlSetCodedText(m_frame, text);
            CtlViewSetScrollPosV(m_frame, 0);
        });
    }
};

class CBkPicture final : public CFrameClass {
    // A large picture is the upper left part of its texture.
    static constexpr Coord2f SMALL = {64, 64}, LARGE = {240, 330}, LARGE_TEXTURE = {256, 512};

public:
    static FrameRecipe Base() { return CtlImgProc(); }

    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_PICTURE_MSG_SET_PAGE, [&](uint32_t page) { ShowPage(page, 0, false); });
        msg.On(BOOK_PICTURE_MSG_SET_ICON, [&](const BkIcon& icon) {
            FrameSetOpacity(m_frame, icon.isGrey ? 0.5f : 1);
            ShowPage(icon.page, ITEM_PAGE_PICTURE_SMALL, icon.isGrey);
        });
        msg.On(BOOK_PICTURE_MSG_SET_FILE, [&](FileId file) { Show(file, 0, false); });
    }

private:
    void ShowPage(uint32_t number, uint32_t moreFlags, bool isGrey) {
        const ItemBookPage* page = BkGet().FindPage(number);
        page ? Show(page->picture, page->flags | moreFlags, isGrey) : Show(0, 0, false);
    }
    void Show(FileId file, uint32_t pageFlags, bool isGrey) {
        const Shown shown = {file, pageFlags, isGrey};
        if (std::exchange(m_shown, shown) == shown) return;
        if (!file) return CtlImgSetTexture(m_frame, {});
        const bool isSmall = pageFlags & ITEM_PAGE_PICTURE_SMALL;
        CtlImgSetTexture(
            m_frame,
            {UiArtCreateMaterial(Load(shown), GR_TEXFLAG_FADED), isSmall ? SMALL : LARGE,
             isSmall ? Coord2f{1, 1} : Coord2f{LARGE.x / LARGE_TEXTURE.x, LARGE.y / LARGE_TEXTURE.y}});
    }

    struct Shown {
        FileId file = 0;
        uint32_t flags = 0;
        bool isGrey = false;
        bool operator==(const Shown&) const = default;
    };
    static HGrTexture Load(const Shown& shown) {
        if (shown.flags & ITEM_PAGE_PICTURE_OF_MODEL) {
            const HGrTexture texture = CpsLoadFileUiTexture(shown.file);
            if (shown.isGrey) GrTextureAdjust(texture, MISSING);
            return texture;
        }
        DownloadRequest(shown.file, DOWNLOAD_FLAG_HIGH_PRIORITY);
        const HGrTexture texture =
            UiArtLoadTexture(shown.file, shown.isGrey ? uint32_t{GR_TEXTURE_ENABLE_MODIFICATION} : 0);
        if (shown.isGrey) GrTextureAdjust(texture, MISSING);
        return texture;
    }
    static constexpr GrColorAdjust MISSING = {.saturation = 0.3f, .value = 0.8f};

    Shown m_shown;
};

}  // namespace

constinit const TFrameProc<CtlViewPart> BkViewProc = FrameProcOf<CBkView>("BkView");
constinit const TFrameProc<> BkTextProc = FrameProcOf<CBkText>("BkText");
constinit const TFrameProc<> BkPictureProc = FrameProcOf<CBkPicture>("BkPicture");

HGrModel BkArtAdd(FrameId frame, const RectF& rect, const PictureAsset& picture, Coord2f partSize,
                  uint32_t layer, bool isMirrored) {
    const Coord2f part = {partSize.x / picture.dims.x, partSize.y / picture.dims.y};
    return FrameAddMaterial(frame, rect, UiArtCreateMaterial(UiArtLoadTexture(picture), GR_TEXFLAG_FADED),
                            {isMirrored ? -part.x : part.x, part.y}, {isMirrored ? part.x : 0, 0}, layer);
}

GmPictureCells BkArtGetSmallCells(EBkSmallImage image) {
    if (image == BOOK_SMALL_HELD) return {.sheet = PICTURE_BOOK_SMALL, .first = 3 * BOOK_SMALL_HELD};
    return {.sheet = PICTURE_BOOK_SMALL, .hovered = 1, .pushed = 2, .disabled = 2, .first = 3 * image};
}

FrameId BkLetPressesThrough(FrameId view) {
    for (const FrameId frame : {view, CtlViewGetPage(view)})
        FrameSetMouseFlags(frame, 0, FRAME_MOUSE_FLAGS_DEFAULT);
    return view;
}
