// Loose pages in a tray. The player drags them into his bags.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Book/BkArt.h"
#include "Vq/Ui/Game/Book/BkBook.h"
#include "Vq/Ui/Game/Book/BkKinds.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

namespace {

constexpr float ICON_SIZE = 64;
constexpr uint32_t COLUMNS = 3;

// The picture of a dragged page at the pointer.
class CBkDraggedPage final : public CFrameClass {
public:
    static FrameRecipe Base() { return BkPictureProc(); }
    void OnFrameCreate(uint32_t page) { FrameSendMsg(m_frame, BOOK_PICTURE_MSG_SET_ICON, {page, false}); }
};
constinit const TFrameProc<uint32_t> BkDraggedPageProc = FrameProcOf<CBkDraggedPage>("BkDraggedPage");

class CBkIcon final : public CFrameClass {
    enum { PICTURE };

public:
    void OnFrameCreate(uint32_t page) {
        m_page = page;
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameSetLayer(Create(PICTURE, BkPictureProc(), FRAME_STYLE_FILL_PARENT), 1);
        Refresh();
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = {ICON_SIZE, ICON_SIZE}; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            BkArtAdd(m_frame, update.frameRect, PICTURE_BOOK_TRAY_CELL, {ICON_SIZE, ICON_SIZE},
                     FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override { m_drag.Press(mouse); }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        const ItemBookPage* page = BkGet().FindPage(m_page);
        if (!page || !BkGet().HasPage(m_page) || !(page->flags & ITEM_PAGE_REMOVABLE) ||
            !m_drag.IsPulled(mouse))
            return;
        m_drag.Begin({MOUSE_OP_DRAG_PAGE,
                      GmPageDrag{BkGet().GetItem(), m_page - 1},
                      BkDraggedPageProc(m_page),
                      {ICON_SIZE, ICON_SIZE}});
    }
    void OnMessage(FrameMsg& msg) override {
        m_drag.OnMessage(msg);
        msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Refresh(); });
    }

private:
    void Refresh() const {
        const CBkBook& book = BkGet();
        FrameSendMsg(Child(PICTURE), BOOK_PICTURE_MSG_SET_ICON, {m_page, !book.HasPage(m_page)});
        FrameClearTip(m_frame);
        if (const CodedView title = book.GetTitle(m_page); book.HasPage(m_page) && !title.IsEmpty())
            FrameSetTip(m_frame, 0, UiTipTextProc(title));
        if (const ItemId carried = book.HasPage(m_page) ? 0 : book.FindCarried(m_page))
            FrameSetTip(m_frame, TIP_ITEM_STYLE_WEARER_LEVEL, GmTipItemProc({{carried}}));
    }

    uint32_t m_page = 0;
    CGmDrag m_drag{m_frame};
};
constinit const TFrameProc<uint32_t> BkIconProc = FrameProcOf<CBkIcon>("BkIcon");

class CBkCollection final : public CFrameClass {
    enum { TRAY, PAGES };
    static constexpr Coord2f SIZE = {256, 256};

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE);
    }

    void OnFrameCreate() {
        FrameIgnoreMouse(
            Create(TRAY,
                   CtlImgProc({UiArtCreateMaterial(UiArtLoadTexture(PICTURE_BOOK_TRAY), GR_TEXFLAG_FADED),
                               SIZE,
                               {1, 0.5f}}),
                   FRAME_STYLE_FILL_PARENT));
        const FrameId pages = Create(PAGES, CtlFrameListProc());
        FrameSetLayer(pages, 1);
        CtlFrameListSetLayoutHandler(pages, [](std::span<const FrameId> icons, const FrameMsgLayout& layout) {
            for (uint32_t i = 0; i < icons.size(); ++i)
                FrameSetPosSize(icons[i],
                                {static_cast<float>(i % COLUMNS) * ICON_SIZE,
                                 layout.size.y - static_cast<float>(i / COLUMNS + 1) * ICON_SIZE},
                                {ICON_SIZE, ICON_SIZE});
        });
        CtlFrameListSetMeasureHandler(pages, [](std::span<const FrameId> icons, Coord2f) {
            const auto rows = static_cast<float>((icons.size() + COLUMNS - 1) / COLUMNS);
            return Coord2f{COLUMNS * ICON_SIZE, rows * ICON_SIZE};
        });
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = SIZE; }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(PAGES), FRAME_MARGINS_CENTER); }
    // Closes the whole book.
    void OnFrameClose(bool& refuse) override {
        refuse = true;
        FrameNotify(m_frame, BOOK_NOTIFY_CLOSE);
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* change : {&BOOK_MSG_BEGIN, &BOOK_MSG_REFRESH}) msg.On(*change, [&] { Refresh(); });
        BkGet().TakeDrop(msg);
    }

private:
    void Refresh() const {
        FrameSetTitle(m_frame, BkGet().GetName());
        TArray<uint32_t> pages;
        for (uint32_t page = 1; page < BkGet().GetPageCount(); ++page) pages.Add(page);
        GmListFollow(Child(PAGES), pages, BkIconProc);
        FrameInvalidateLayout(m_frame);
    }
};

}  // namespace

constinit const TFrameProc<> BkCollectionProc = FrameProcOf<CBkCollection>("BkCollection");
