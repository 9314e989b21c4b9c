#include "Vq/Ui/Game/Book/BkPages.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Game/Book/BkBook.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Panels/Assets.h"

namespace {

class CBkPaper final : public CFrameClass {
    static constexpr float CORNER = 64;

public:
    void OnFrameCreate(const BkPaper& paper) {
        m_paper = paper;
        FrameIgnoreMouse(m_frame);
    }

    // The wider margin lies at the page's outer edge.
    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = m_paper.kind == BOOK_PAPER_CIPHER  ? FrameInsets{8, 12, 16, 24}
                 : m_paper.kind == BOOK_PAPER_RIGHT ? FrameInsets{8, 20, 20, 24}
                                                    : FrameInsets{20, 12, 8, 24};
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        const RectF& all = update.frameRect;
        constexpr const PictureAsset* pictures[] = {&PICTURE_BOOK_LEFT, &PICTURE_BOOK_LEFT_PLAIN,
                                                    &PICTURE_BOOK_RIGHT, &PICTURE_BOOK_CIPHER};
        BkArtAdd(m_frame, all, *pictures[m_paper.kind], BOOK_PAGE_SIZE, FRAME_CONTENT_BACKGROUND);
        if (!m_paper.hasCorner) return;
        const bool isRight = m_paper.kind == BOOK_PAPER_RIGHT;
        const float x = isRight ? all.x1 - CORNER : all.x0 - 4, y = all.y0 + 2;
        BkArtAdd(m_frame, {x, y, x + CORNER, y + CORNER}, PICTURE_BOOK_CORNER, {CORNER, CORNER},
                 FRAME_CONTENT_DECORATION, !isRight);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_PAPER_MSG_SET, [&](const BkPaper& paper) {
            if (std::exchange(m_paper, paper) != paper) FrameClearContent(m_frame);
        });
    }

private:
    BkPaper m_paper = {};
};

class CBkPageHolder final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameSetScrollOffset(m_frame, {0, 0});
        FrameIgnoreMouse(m_frame);
    }
    void OnFrameLayout(const FrameMsgLayout&) override {
        if (Child(0)) FrameSetPosSize(Child(0), {0, 0}, BOOK_PAGE_SIZE);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (!notify.IsOfEngine()) FrameNotify(m_frame, notify.GetContent());
    }
};

void ShowText(FrameId text, CodedView words) {
    FrameShow(text, !words.IsEmpty());
    if (!words.IsEmpty()) CtlTextSetCodedText(text, words);
}

// The base of the halves that show one page.
class CBkPage : public CUiPanel {
public:
    void OnMessage(FrameMsg& msg) final {
        msg.On(BOOK_PAGE_MSG_SHOW, [&](uint32_t page) {
            m_page = page;
            Refresh();
        });
    }

protected:
    virtual void Refresh() const = 0;

    uint32_t m_page = 0;
};

class CBkPageLeft final : public CBkPage {
    enum { TAKE, ACTION, DIVIDER, PICTURE, NAME };

public:
    static FrameRecipe Base() { return BkPaperProc({BOOK_PAPER_LEFT_PLAIN, true}); }

    void OnFrameCreate() {
        AddButton(TAKE, TEXT_BOOK_TAKE_PAGE);
        AddButton(ACTION, TEXT_BEGIN);
        Create(DIVIDER, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_BRIGHT);
        Create(PICTURE, BkPictureProc(), FRAME_STYLE_PARENT_LAYOUT);
        AddText(NAME, CodedView(), BOOK_TITLE);
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(NAME));
        margins.PlaceRow(Child(DIVIDER));
        for (const uint32_t button : {ACTION, TAKE})
            if (FrameIsShown(Child(button)))
                margins.Place(Child(button),
                              FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_Y,
                              {.width = FrameAtLeast(100)});
        if (FrameIsShown(Child(PICTURE))) margins.Place(Child(PICTURE), FRAME_MARGINS_CENTER);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TAKE, CTL_BTN_NOTIFY_CLICKED, [&] { BkGet().TakePage(m_page); });
        notify.On(ACTION, CTL_BTN_NOTIFY_CLICKED, [] {
            if (ItemCliValidate(BkGet().GetItem())) ItemCliBookAction(BkGet().GetItem());
        });
    }

private:
    void Refresh() const override {
        const CBkBook& book = BkGet();
        const ItemBookPage* page = book.HasPage(m_page) ? book.FindPage(m_page) : nullptr;
        const bool hasPicture = page && page->picture;
        ShowText(Child(NAME), book.GetName());
        if (hasPicture) FrameSendMsg(Child(PICTURE), BOOK_PICTURE_MSG_SET_PAGE, m_page);
        FrameShow(Child(PICTURE), hasPicture);
        FrameSendMsg(m_frame, BOOK_PAPER_MSG_SET,
                     {hasPicture ? BOOK_PAPER_LEFT : BOOK_PAPER_LEFT_PLAIN, true});
        FrameShow(Child(TAKE), page && page->flags & ITEM_PAGE_REMOVABLE);
        FrameShow(Child(ACTION), book.GetDef().flags & ITEM_BOOK_FLAG_ACTION);
        FrameEnable(Child(ACTION), MissionCliIsInOutpost());
        FrameInvalidateLayout(m_frame);
    }
};

class CBkPageRight final : public CBkPage {
    enum { TITLE, DIVIDER, TEXT, NUMBER, EMBLEM, MISSING, ADD, ADD_LABEL };
    static constexpr Coord2f EMBLEM_PART = {101 / 128.0f, 103 / 128.0f};

public:
    static FrameRecipe Base() { return BkPaperProc({BOOK_PAPER_RIGHT, true}); }

    void OnFrameCreate() {
        AddText(TITLE, CodedView(), BOOK_TITLE);
        Create(DIVIDER, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_BRIGHT);
        Create(TEXT, BkTextProc());
        AddText(NUMBER, CodedView(), BOOK_HEADING);
        FrameIgnoreMouse(Create(
            EMBLEM, CtlImgProc({UiArtCreateMaterial(UiArtLoadTexture(PICTURE_BOOK_MISSING), GR_TEXFLAG_FADED),
                                {128, 128},
                                EMBLEM_PART})));
        AddText(MISSING, TEXT_BOOK_PAGE_MISSING, BOOK_TITLE);
        Create(ADD, GmCtlPictureBtnProc({BkArtGetSmallCells(BOOK_SMALL_ADD), BOOK_BUTTON_SMALL.size,
                                         BOOK_BUTTON_SMALL.margin}));
        AddText(ADD_LABEL, TEXT_BOOK_ADD_PAGE, BOOK_TITLE);
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t below = FRAME_MARGINS_TOP | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_Y;
        if (!FrameIsShown(Child(MISSING))) {
            margins.PlaceRow(Child(TITLE));
            margins.PlaceRow(Child(DIVIDER));
            margins.Shrink(FrameGetTextStyleHeight(TEXT_STYLE_DARK_BODY) / 2, FRAME_MARGINS_TOP);
            margins.Place(Child(NUMBER), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CENTER);
            margins.Shrink(32, FRAME_MARGINS_BOTTOM);
            return void(margins.Place(Child(TEXT), FRAME_MARGINS_FILL));
        }
        margins.Place(Child(NUMBER), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CENTER);
        margins.Shrink(100, FRAME_MARGINS_TOP);
        margins.Place(Child(EMBLEM), below);
        margins.Shrink(20, FRAME_MARGINS_TOP);
        margins.Place(Child(MISSING), below);
        margins.Shrink(20, FRAME_MARGINS_TOP);
        if (!FrameIsShown(Child(ADD))) return;
        // The button and its label are centred as a pair.
        constexpr float gap = 10;
        const Coord2f button = BOOK_BUTTON_SMALL.size;
        const float width = margins.GetRect().Width();
        const Coord2f label = FrameMeasure(Child(ADD_LABEL), {width - button.x - gap, 0});
        margins.Shrink((width - button.x - gap - label.x) / 2, FRAME_MARGINS_LEFT);
        margins.Place(Child(ADD), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
        margins.Shrink(std::max(0.0f, (button.y - label.y) / 2), FRAME_MARGINS_TOP);
        margins.Place(Child(ADD_LABEL), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ADD, CTL_BTN_NOTIFY_CLICKED, [&] { BkGet().AddPage(m_page); });
    }

private:
    void Refresh() const override {
        const CBkBook& book = BkGet();
        const bool isPresent = book.HasPage(m_page), canAdd = !isPresent && book.FindCarried(m_page);
        const CodedView text = book.GetText(m_page);
        FrameSendMsg(Child(TEXT), BOOK_TEXT_MSG_SET, text);
        FrameShow(Child(TEXT), isPresent && !text.IsEmpty());
        ShowText(Child(TITLE), isPresent ? book.GetTitle(m_page) : CodedView());
        FrameShow(Child(DIVIDER), isPresent);
        CtlTextSetCodedText(Child(NUMBER), TextEncodeId(TEXT_ID_NUMBER, m_page));
        for (const uint32_t code : {EMBLEM, MISSING}) FrameShow(Child(code), !isPresent);
        for (const uint32_t code : {ADD, ADD_LABEL}) FrameShow(Child(code), canAdd);
        FrameSendMsg(m_frame, BOOK_PAPER_MSG_SET, {BOOK_PAPER_RIGHT, m_page + 1 < book.GetPageCount()});
        FrameInvalidateLayout(m_frame);
    }
};

class CBkTocEntry final : public CFrameClass {
    enum { BUTTON, TITLE, LEADER, NUMBER };

public:
    void OnFrameCreate(uint32_t page) {
        m_page = page;
        FrameSetMouseFlags(m_frame, 0, FRAME_MOUSE_FLAGS_DEFAULT);
        FrameSetTextStyle(m_frame, TEXT_STYLE_DARK_BODY);
        Create(BUTTON, GmCtlPictureBtnProc(BOOK_BUTTON_SMALL));
        Create(TITLE, CtlTextBtnProc(), FRAME_STYLE_MEASURED);
        CtlTextBtnSetColor(Child(TITLE), 0xFF054B50);
        CtlTextBtnSetHoverColor(Child(TITLE), 0xFF09828B);
        FrameSetGamepadFlags(Child(TITLE), FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        if (BkGet().GetDef().type != ITEM_BOOK_TYPE_CIPHER) {
            Create(LEADER, CtlTextProc(), CTLTEXT_STYLE_SINGLE_LINE);
            Create(NUMBER, CtlTextProc(TextEncodeId(TEXT_ID_NUMBER, page)), FRAME_STYLE_MEASURED);
        }
        Refresh();
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 4, 0, 4}; }
    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t middle = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        const float line = FrameGetFontHeight(m_frame);
        margins.Place(Child(BUTTON), middle | FRAME_MARGINS_LEFT);
        margins.Shrink(2, FRAME_MARGINS_LEFT);
        if (Child(NUMBER)) {
            const float width = FrameMeasureUnbounded(Child(NUMBER)).x + 4;
            margins.Place(Child(NUMBER), middle | FRAME_MARGINS_RIGHT, {.width = FrameExactly(width)});
            margins.Shrink(line / 2, FRAME_MARGINS_RIGHT);
        }
        margins.Place(Child(TITLE), middle | FRAME_MARGINS_LEFT, {.height = FrameAtMost(2 * line)});
        if (!Child(LEADER) || margins.IsMeasuring()) return;
        const bool hasRoom = margins.GetRect().Width() > 2 * line;
        FrameShow(Child(LEADER), hasRoom);
        if (!hasRoom) return;
        margins.Shrink(line / 2, FRAME_MARGINS_LEFT);
        constexpr std::u16string_view dots =
            u" . . . . . . . . . . . . . . . . . . . . . . . . . . . . . . . .";
        const float dotWidth = FrameMeasureText(m_frame, dots, {0, 0, 1000, 100}).x / (dots.size() / 2);
        const size_t count =
            std::min(dots.size() / 2, static_cast<size_t>(margins.GetRect().Width() / dotWidth));
        if (CtlTextGetDecodedText(Child(LEADER)).size() != 2 * count)
            CtlTextSetText(Child(LEADER), dots.substr(0, 2 * count));
        margins.Place(Child(LEADER), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BUTTON, CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, BOOK_PAGE_NOTIFY_ADD, m_page); });
        notify.On(TITLE, CTL_TEXTBTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, BOOK_PAGE_NOTIFY_TURN_TO, m_page); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Refresh(); });
    }

private:
    void Refresh() const {
        const CBkBook& book = BkGet();
        const bool isPresent = book.HasPage(m_page), isCarried = !isPresent && book.FindCarried(m_page);
        const EBkSmallImage add =
            book.GetDef().type == ITEM_BOOK_TYPE_CIPHER ? BOOK_SMALL_READ : BOOK_SMALL_ADD;
        GmCtlPictureBtnSetCells(Child(BUTTON), BkArtGetSmallCells(isPresent ? BOOK_SMALL_HELD : add));
        FrameShow(Child(BUTTON), isPresent || isCarried);
        FrameEnable(Child(BUTTON), isCarried);
        // A mark that is no button lets presses through, so that they turn the page.
        FrameSetMouseFlags(Child(BUTTON), isCarried ? FRAME_MOUSE_FLAGS_DEFAULT : 0, FRAME_MOUSE_FLAGS_ALL);
        const CodedView title = book.GetTitle(m_page);
        FrameShow(Child(TITLE), !title.IsEmpty());
        if (!title.IsEmpty()) CtlTextBtnSetCodedText(Child(TITLE), title);
    }

    uint32_t m_page = 0;
};

class CBkToc final : public CUiPanel {
    enum { HEADING, DIVIDER, ENTRIES, PICTURE, DESCRIPTION };

public:
    static FrameRecipe Base(uint32_t firstPage) {
        return BkPaperProc(
            {firstPage == BOOK_TOC_LEFT ? BOOK_PAPER_LEFT : BOOK_PAPER_RIGHT, firstPage == BOOK_TOC_RIGHT});
    }

    void OnFrameCreate(uint32_t firstPage) {
        m_firstPage = firstPage;
        AddText(HEADING, CodedView(), BOOK_HEADING);
        Create(DIVIDER, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_BRIGHT);
        BkLetPressesThrough(
            Create(ENTRIES, BkViewProc({0, CtlFrameListProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT));
        Create(PICTURE, BkPictureProc(), FRAME_STYLE_PARENT_LAYOUT);
        AddText(
            DESCRIPTION, CodedView(),
            {.textStyle = TEXT_STYLE_DARK_HEADER1, .styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER});
    }

    void Arrange(CFrameMargins& margins) override {
        const float half = FrameGetTextStyleHeight(TEXT_STYLE_DARK_BODY) / 2;
        margins.PlaceRow(Child(HEADING));
        margins.PlaceRow(Child(DIVIDER));
        margins.Shrink(half, FRAME_MARGINS_TOP);
        if (FrameIsShown(Child(ENTRIES))) {
            margins.Shrink(32, FRAME_MARGINS_BOTTOM);
            margins.Place(Child(ENTRIES), FRAME_MARGINS_FILL);
        }
        if (FrameIsShown(Child(PICTURE))) {
            margins.PlaceCenteredRow(Child(PICTURE));
            margins.Shrink(half, FRAME_MARGINS_TOP);
        }
        if (FrameIsShown(Child(DESCRIPTION)))
            margins.Place(Child(DESCRIPTION), FRAME_MARGINS_FILL_X | FRAME_MARGINS_TOP);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ENTRIES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& entry) {
            entry.On(BOOK_PAGE_NOTIFY_TURN_TO,
                     [&](uint32_t page) { FrameNotify(m_frame, BOOK_PAGE_NOTIFY_TURN_TO, page); });
            entry.On(BOOK_PAGE_NOTIFY_ADD, [](uint32_t page) { BkGet().AddPage(page); });
        });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_PAGE_MSG_SHOW, [&](uint32_t) { Refresh(); });
    }

private:
    void Refresh() const {
        const CBkBook& book = BkGet();
        TArray<uint32_t> pages;
        for (uint32_t page = m_firstPage; page < std::min(m_firstPage + BOOK_TOC_PAGES, book.GetPageCount());
             ++page)
            pages.Add(page);
        GmListFollow(CtlViewGetPage(Child(ENTRIES)), pages, BkTocEntryProc);

        const ItemBook& def = book.GetDef();
        const bool isEmpty = pages.IsEmpty(), hasDescription = isEmpty && def.description != TEXT_ID_NONE;
        FrameShow(Child(ENTRIES), !isEmpty);
        FrameShow(Child(PICTURE), isEmpty && def.picture);
        if (isEmpty && def.picture) FrameSendMsg(Child(PICTURE), BOOK_PICTURE_MSG_SET_FILE, def.picture);
        ShowText(Child(DESCRIPTION), hasDescription ? TextEncodeId(def.description) : CodedView());
        const CodedView name = book.GetName();
        CtlTextSetCodedText(Child(HEADING), name.IsEmpty() ? book.GetTitle(BOOK_PAGE_CONTENTS) : name);
        FrameInvalidateLayout(m_frame);
    }

    uint32_t m_firstPage = 0;
};

}  // namespace

constinit const TFrameProc<BkPaper> BkPaperProc = FrameProcOf<CBkPaper>("BkPaper");
constinit const TFrameProc<> BkPageHolderProc = FrameProcOf<CBkPageHolder>("BkPageHolder");
constinit const TFrameProc<> BkPageLeftProc = FrameProcOf<CBkPageLeft>("BkPageLeft");
constinit const TFrameProc<> BkPageRightProc = FrameProcOf<CBkPageRight>("BkPageRight");
constinit const TFrameProc<uint32_t> BkTocEntryProc = FrameProcOf<CBkTocEntry>("BkTocEntry");
constinit const TFrameProc<uint32_t> BkTocProc = FrameProcOf<CBkToc>("BkToc");
