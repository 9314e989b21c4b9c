// A story: a book with pages to turn.
#include "Base/Rtl/Time.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Game/Book/BkBook.h"
#include "Vq/Ui/Game/Book/BkKinds.h"
#include "Vq/Ui/Game/Book/BkPages.h"
#include "Vq/Ui/Game/Book/BkTurner.h"
#include "Vq/Ui/Game/Panels/Assets.h"

namespace {

constexpr float PAGE_WIDTH = BOOK_PAGE_SIZE.x, PAGE_HEIGHT = BOOK_PAGE_SIZE.y;

constexpr TFrameMsg<bool> SHADOW_MSG_SET_MIRRORED;

// The shadow beside the fold, on the turning leaf or on the page below it.
class CBkShadow final : public CFrameClass {
public:
    void OnFrameCreate(const PictureAsset& picture) {
        m_picture = picture;
        m_material = UiArtCreateMaterial(UiArtLoadTexture(picture), GR_TEXFLAG_FADED);
        FrameIgnoreMouse(m_frame);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddMaterial(m_frame, update.frameRect, m_material,
                             {m_isMirrored ? -1.0f : 1.0f, PAGE_HEIGHT / m_picture.dims.y},
                             {m_isMirrored ? 1.0f : 0.0f, 0}, FRAME_CONTENT_BACKGROUND);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(SHADOW_MSG_SET_MIRRORED, [&](bool isMirrored) {
            if (std::exchange(m_isMirrored, isMirrored) != isMirrored) FrameClearContent(m_frame);
        });
    }

private:
    PictureAsset m_picture;
    HGrMaterial m_material;
    bool m_isMirrored = false;
};
constinit const TFrameProc<PictureAsset> BkShadowProc = FrameProcOf<CBkShadow>("BkShadow");

struct Curl {
    float fold;
    EBkDirection direction;
};
constexpr TFrameMsg<std::optional<uint32_t>> SHEET_MSG_SET_PAGE;
constexpr TFrameMsg<> SHEET_MSG_REFRESH;
constexpr TFrameMsg<std::optional<Curl>> SHEET_MSG_SET_CURL;  // none for a flat sheet

// A sheet: the two pages of a spread.
class CBkSheet final : public CFrameClass {
    enum : uint32_t { LEFT, RIGHT, ON_LEAF, BELOW_LEAF };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        for (const uint32_t side : {LEFT, RIGHT}) Create(side, BkPageHolderProc());
        for (const auto& [code, picture] :
             {std::pair(ON_LEAF, PICTURE_BOOK_SHADOW), {BELOW_LEAF, PICTURE_BOOK_SHADOW_BACK}})
            FrameSetLayer(Create(code, BkShadowProc(picture), FRAME_STYLE_HIDDEN), 1);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (!notify.IsOfEngine()) FrameNotify(m_frame, notify.GetContent());
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(SHEET_MSG_SET_PAGE, [&](const std::optional<uint32_t>& page) { SetPage(page); });
        msg.On(SHEET_MSG_REFRESH, [&] { Refresh(); });
        msg.On(SHEET_MSG_SET_CURL, [&](const std::optional<Curl>& curl) { curl ? Bend(*curl) : LieFlat(); });
    }

private:
    static bool IsContents(std::optional<uint32_t> page) { return page == BOOK_PAGE_CONTENTS; }

    void SetPage(std::optional<uint32_t> page) {
        const std::optional<uint32_t> before = std::exchange(m_page, page);
        if (before == page) return;
        if (!page || !before || IsContents(page) != IsContents(before))
            for (const uint32_t side : {LEFT, RIGHT}) {
                FrameDestroyChildren(Child(side));
                if (!page) continue;
                FrameCreate(Child(side), 0, 0,
                            IsContents(page) ? BkTocProc(side == LEFT ? BOOK_TOC_LEFT : BOOK_TOC_RIGHT)
                            : side == LEFT   ? BkPageLeftProc()
                                             : BkPageRightProc());
                FrameInvalidateLayout(Child(side));
            }
        Refresh();
    }
    void Refresh() const {
        if (!m_page) return;
        for (const uint32_t side : {LEFT, RIGHT})
            FrameSendMsg(FrameGetChild(Child(side), 0), BOOK_PAGE_MSG_SHOW, *m_page);
    }

    // Rounds both edges, not the width, so that no gap opens between the pages. Each page keeps its outer
    // part.
    void Place(uint32_t side, float from, float to) const {
        constexpr float widthMin = 8;
        const float x = std::round(from), width = std::round(to) - x;
        FrameShow(Child(side), to - from > widthMin);
        FrameSetPosSize(Child(side), {x, 0}, {width, PAGE_HEIGHT});
        FrameSetScrollOffset(Child(side), {side == LEFT ? 0 : width - PAGE_WIDTH, 0});
    }
    void LieFlat() const {
        Place(LEFT, 0, PAGE_WIDTH);
        Place(RIGHT, PAGE_WIDTH, 2 * PAGE_WIDTH);
        for (const uint32_t shadow : {ON_LEAF, BELOW_LEAF}) FrameShow(Child(shadow), false);
    }

    // Both pages share the width between the fold and the edge of the book.
    void Bend(const Curl& curl) const {
        const bool isForward = curl.direction == BOOK_FORWARD;
        const float left = isForward ? curl.fold : 0,
                    width = (isForward ? 2 * PAGE_WIDTH - curl.fold : curl.fold) / 2, middle = left + width;
        Place(LEFT, left, middle);
        Place(RIGHT, middle, middle + width);

        // The shadows fade out towards the book's edges.
        constexpr float reach = 20, fade = 64, shadowMax = 128;
        const float edge = std::min(curl.fold - reach, 2 * PAGE_WIDTH - curl.fold - reach),
                    opacity = std::clamp(edge / fade, 0.0f, 1.0f), length = std::min(width, shadowMax);
        const auto place = [&](uint32_t code, float x) {
            const FrameId shadow = Child(code);
            FrameSendMsg(shadow, SHADOW_MSG_SET_MIRRORED, isForward);
            FrameShow(shadow, FrameIsShown(Child(LEFT)) && opacity > 0);
            FrameSetPosSize(shadow, {x, 0}, {length, PAGE_HEIGHT});
            FrameSetOpacity(shadow, opacity);
        };
        place(ON_LEAF, isForward ? middle - length : middle);
        place(BELOW_LEAF, isForward ? middle : middle - length);
    }

    std::optional<uint32_t> m_page;
};
constinit const TFrameProc<> BkSheetProc = FrameProcOf<CBkSheet>("BkSheet");

// The player's hold on a page's corner, in the book's coordinates.
struct BkGrip {
    enum EAction : uint8_t { PRESS, PULL, RELEASE, LET_GO } action;
    Coord2f point;

    static EAction GetEnd(const FrameMsgMouse& mouse) {
        return mouse.flags & FRAME_MOUSE_CANCELLED ? LET_GO : RELEASE;
    }
};
constexpr TFrameNotify<BkGrip> CORNER_NOTIFY_GRIP;

// A target for the gamepad's cursor, to turn a page with.
class CBkCorner final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override { Tell(BkGrip::PRESS, mouse); }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override { Tell(BkGrip::PULL, mouse); }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override { Tell(BkGrip::GetEnd(mouse), mouse); }

private:
    void Tell(BkGrip::EAction action, const FrameMsgMouse& mouse) const {
        if (action == BkGrip::PULL || mouse.button == MOUSE_LEFT)
            FrameNotify(m_frame, CORNER_NOTIFY_GRIP,
                        {action, FrameGetPosSize(m_frame).position + mouse.point});
    }
};
constinit const TFrameProc<> BkCornerProc = FrameProcOf<CBkCorner>("BkCorner");

class CBkStory final : public CFrameClass {
    enum { SHEET_A, SHEET_B, CLOSE, CONTENTS, BACK, FORTH };
    static constexpr float TAB_Y = 380;

public:
    void OnFrameCreate() {
        for (const uint32_t sheet : {SHEET_A, SHEET_B}) Create(sheet, BkSheetProc());
        FrameSetLayer(Create(CLOSE, GmCtlPictureBtnProc(BOOK_BUTTON_CLOSE), 0, BOOK_TAB_NAME), 1);
        FrameSetLayer(Create(CONTENTS, GmCtlPictureBtnProc(BOOK_BUTTON_TOC), 0, BOOK_TAB_NAME), 1);
        // The corners lie below the pages, whose scroll bars may cover them. The rest of a page lets the
        // mouse through.
        for (const uint32_t corner : {BACK, FORTH}) FrameSetLayer(Create(corner, BkCornerProc()), -2);
        constexpr Coord2u PALM = {7, 14};
        FrameSetCursorArt(m_frame, PICTURE_CURSOR_TAKE, PALM);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = CBkTurner::SIZE; }
    void OnFrameLayout(const FrameMsgLayout&) override {
        for (const uint32_t sheet : {SHEET_A, SHEET_B})
            FrameSetPosSize(Child(sheet), {0, 0}, CBkTurner::SIZE);
        constexpr Coord2f corner = {CBkTurner::CORNER, CBkTurner::CORNER};
        FrameSetPosSize(Child(BACK), {0, 0}, corner);
        FrameSetPosSize(Child(FORTH), {CBkTurner::SIZE.x - corner.x, 0}, corner);
        const Coord2f tab = FrameMeasureUnbounded(Child(CLOSE));
        FrameSetPosSize(Child(CLOSE), {506, TAB_Y}, tab);
        FrameSetPosSize(Child(CONTENTS), {-58, TAB_Y}, tab);
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        m_turner.Step(update.seconds);
        Show();
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) Grip({BkGrip::PRESS, mouse.point});
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override { Grip({BkGrip::PULL, mouse.point}); }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) Grip({BkGrip::GetEnd(mouse), mouse.point});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, BOOK_NOTIFY_CLOSE); });
        notify.On(CONTENTS, CTL_BTN_NOTIFY_CLICKED, [&] { m_turner.TurnTo(BOOK_PAGE_CONTENTS); });
        for (const uint32_t corner : {BACK, FORTH})
            notify.On(corner, CORNER_NOTIFY_GRIP, [&](const BkGrip& grip) { Grip(grip); });
        for (const uint32_t sheet : {SHEET_A, SHEET_B})
            notify.On(sheet, BOOK_PAGE_NOTIFY_TURN_TO, [&](uint32_t page) { m_turner.TurnTo(page); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_MSG_BEGIN, [&] {
            m_turner.Open(BkGet().GetPageCount(), BOOK_PAGE_CONTENTS);
            Show();
            Refresh();
        });
        msg.On(BOOK_MSG_REFRESH, [&] { Refresh(); });
    }

private:
    struct Look {
        uint32_t front;
        std::optional<uint32_t> next;
        float fold;
        bool operator==(const Look&) const = default;
    };

    void Grip(const BkGrip& grip) {
        switch (grip.action) {
            case BkGrip::PRESS: return m_turner.Press(grip.point, TimeGetMs());
            case BkGrip::PULL: return m_turner.Pull(grip.point);
            case BkGrip::RELEASE: return m_turner.Release(grip.point, TimeGetMs());
            case BkGrip::LET_GO: return m_turner.LetGo();
        }
    }

    void Refresh() const {
        for (const uint32_t sheet : {SHEET_A, SHEET_B}) FrameSendMsg(Child(sheet), SHEET_MSG_REFRESH);
    }

    // The sheets swap roles, so that each keeps the page that it shows.
    void Show() {
        const Look look = {m_turner.GetFront(), m_turner.GetNext(), m_turner.GetFold()};
        if (std::exchange(m_shown, look) == look) return;
        if (m_pages[m_flat] != look.front && m_pages[!m_flat] == look.front) m_flat = !m_flat;
        SetPage(m_flat, look.front);
        // At rest the other sheet is hidden, and keeps its last page.
        if (look.next) SetPage(!m_flat, look.next);
        const FrameId flat = Child(SHEET_A + m_flat), bent = Child(SHEET_A + !m_flat);
        FrameSetLayer(flat, -1);
        FrameSetLayer(bent, 0);
        FrameShow(flat, true);
        FrameShow(bent, look.next.has_value());
        FrameSendMsg(flat, SHEET_MSG_SET_CURL, std::nullopt);
        if (look.next) FrameSendMsg(bent, SHEET_MSG_SET_CURL, Curl{look.fold, m_turner.GetDirection()});
    }
    void SetPage(bool sheet, std::optional<uint32_t> page) {
        if (std::exchange(m_pages[sheet], page) != page)
            FrameSendMsg(Child(SHEET_A + sheet), SHEET_MSG_SET_PAGE, page);
    }

    static void Play(EBkSound sound) {
        constexpr FileId sounds[] = {SOUND_BOOK_PAGE, SOUND_BOOK_RIFFLE, SOUND_BOOK_LAY};
        UiPlaySound(sounds[sound]);
    }

    CBkTurner m_turner{Play};
    std::optional<Look> m_shown;
    std::array<std::optional<uint32_t>, 2> m_pages;  // the pages of the two sheets
    bool m_flat = false;                             // the sheet that lies flat
};

}  // namespace

constinit const TFrameProc<> BkStoryProc = FrameProcOf<CBkStory>("BkStory");
