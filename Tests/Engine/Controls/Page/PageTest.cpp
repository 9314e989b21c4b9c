#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Page/CtlPage.h"
#include "Tests/Engine/Controls/Host.h"

namespace {

// Tabs want the width that their page's code says.
class CTabSkin final : public CFrameClass {
public:
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {static_cast<float>(~FrameGetChildCode(m_frame)), 20};
        Stop();
    }
    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
};
constinit const TFrameProc<> TabSkinProc = FrameProcOf<CTabSkin>("TabSkin");

class CPageSkin final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlPageProc(); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_PAGE_MSG_GET_METRICS, [](bool isStripHidden, CtlPageMetrics& metrics) {
            if (!isStripHidden) metrics.tabSkin = TabSkinProc();
            metrics.spaceBelowTabs = 3;
        });
    }
};
constinit const TFrameProc<> PageSkinProc = FrameProcOf<CPageSkin>("PageSkin");

class PageTest : public HostTest {
protected:
    static void AddPages(FrameId pages, std::initializer_list<uint32_t> codes) {
        for (const uint32_t code : codes)
            CtlPageAddPage(pages, TextEncodeId(TEXT_ID_NUMBER, code), 0, code,
                           CtlBtnProc(Literal(u"Inside")));
    }
    static RectF GetTab(FrameId pages, uint32_t code) {
        return FrameGetScreenRect(FrameGetChild(pages, CtlPageGetBtnCode(code)));
    }
};

TEST_F(PageTest, TabsShowTheirPages) {
    const UiTarget pages = Add(PageSkinProc(), CTL_PAGE_STYLE_HIDE_SINGLE_TAB, RectF{0, 0, 300, 100});
    AddPages(pages, {50});
    EXPECT_FALSE(ui.ShowsText(u"50"));
    EXPECT_EQ(pages.Find("50").GetRect().Height(), 100);
    AddPages(pages, {60, 70});
    EXPECT_EQ(pages.Find("50").GetRect().Height(), 77);
    EXPECT_EQ(GetTab(pages, 50).Width(), 50);

    Heard();
    ui.Wait(0.25f);
    const auto& shown = ui.Spy(CTL_PAGE_NOTIFY_SHOWN);
    CtlPageDisableTab(pages, 70);
    for (const char16_t* tab : {u"50", u"60", u"70"}) ui.ClickAt(ui.FindText(tab).GetPoint());
    CtlPageShowPage(pages, 99);
    EXPECT_EQ(shown, std::vector{60u});
    EXPECT_EQ(CtlPageGetCurrent(pages), 60u);

    uint32_t clickedPage = 0;
    onNotify = [&](const FrameNotifyMsg& notify) {
        notify.On(CTL_PAGE_NOTIFY_PAGE, [&](const FrameNotifyMsg& page) {
            page.On(CTL_BTN_NOTIFY_CLICKED, [&] { clickedPage = page.childCode; });
        });
    };
    ui.FindText(u"Inside").Click();
    EXPECT_EQ(clickedPage, 60u);
    onNotify = nullptr;
}

TEST_F(PageTest, TabsNarrowOrWrap) {
    const UiTarget narrowing = Add(PageSkinProc(), 0, RectF{0, 0, 200, 100});
    const UiTarget wrapping = Add(PageSkinProc(), CTL_PAGE_STYLE_MULTI_ROW, RectF{0, 0, 200, 100});
    const UiTarget roomless = Add(PageSkinProc(), 0, RectF{0, 0, 0.001f, 10});
    for (const FrameId pages : {narrowing, wrapping, roomless}) AddPages(pages, {100, 80, 40});
    ui.Step();
    EXPECT_NEAR(GetTab(narrowing, 80).Width(), 200 / 3.0f, 1);
    EXPECT_NEAR(GetTab(narrowing, 40).Width(), 40, 1);
    EXPECT_EQ(GetTab(wrapping, 80), (RectF{101, 80, 181, 100}));
    EXPECT_EQ(GetTab(wrapping, 40), (RectF{0, 60, 40, 80}));
    EXPECT_EQ(FrameMeasureUnbounded(wrapping).y, FrameMeasureUnbounded(CtlPageGetPage(wrapping, 40)).y + 40);
    EXPECT_LE(GetTab(roomless, 40).Width(), 1);
}

}  // namespace
