#include "Tests/Vq/Ui/Options/OptionsStage.h"

#include "Base/Rtl/Str.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

FrameId FindNamed(FrameId under, std::u16string_view name) {
    if (FrameGetName(under) == name) return under;
    for (const FrameId child : CtlGetChildren(under))
        if (const FrameId found = FindNamed(child, name)) return found;
    return {};
}

}  // namespace

UiTarget COptionsHands::Reach(std::string_view name) const {
    const FrameId tabs = m_ui.Find("Options/1");
    const FrameId view = CtlPageGetPage(tabs, *CtlPageGetCurrent(tabs));
    const FrameId control = FindNamed(view, StrFromUtf8(name));
    EXPECT_TRUE(control) << name;
    const float below = FrameGetScreenRect(CtlViewGetPage(view)).y1 - FrameGetScreenRect(control).y1;
    CtlViewSetScrollPosV(view, static_cast<int32_t>(below) - 40);
    m_ui.Step();
    return m_ui.Find(name);
}

void COptionsHands::Pick(std::string_view name, size_t item) const {
    const UiTarget list = Reach(name);
    list.Click();
    const FrameId open = FrameGetChild(list, CTL_DROPLIST_LIST);
    ASSERT_TRUE(open) << name;
    m_ui.Wait(0.25f);  // for texts that come late, and to look at it
    CtlListSetTop(open, item);
    m_ui.Step();
    const Coord2f size = FrameGetClientSize(open);
    for (Coord2f point = {size.x / 3, size.y}; point.y > 0; point.y -= 2)
        if (const auto cell = CtlListHitTest(open, point); cell && cell->row == item) {
            m_ui.ClickAt(FrameConvertPoint(open, point - Coord2f{0, 4}, {}));
            return m_ui.Step();
        }
    FAIL() << name << " has no item " << item;
}

void COptionsHands::Slide(std::string_view name, float fraction) const {
    const UiTarget slider = Reach(name);
    const float thumb = CtlSliderGetMetrics(slider).thumbSize.x;
    const RectF rect = slider.GetRect();
    // The thumb walks to a press on the track.
    slider.At({std::lerp(thumb / 2, rect.Width() - thumb / 2, fraction), rect.Height() / 2}).Hover();
    m_ui.MouseDown();
    for (int step = 0; step < 8; ++step) m_ui.Step(300);
    m_ui.MouseUp();
    m_ui.Step();
}

UiScreens OptionsAlone() {
    const UiScreens all = ModulesGetScreens();
    return {.options = all.options, .formFiles = all.formFiles, .setCameraOptions = all.setCameraOptions};
}

void HideWorld(CClientStage& stage) { FrameEnableRender3d(stage.ui.Find("GmView"), false); }
