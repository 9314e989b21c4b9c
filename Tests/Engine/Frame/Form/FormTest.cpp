#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Engine/Frame/Form/FrameFormTable.h"

namespace {

class Form : public testing::Test {
protected:
    ~Form() override {
        IFrameFormShutdown();
        LogRemoveSink(m_sink);
    }
    static void Load(std::u16string_view text) {
        CProfile profile;
        profile.AddText(text);
        IFrameFormLoad(profile);
    }

    std::vector<std::string> m_log;
    int m_sink = LogAddSink([this](ELogSeverity, std::string_view line) { m_log.emplace_back(line); });
};

}  // namespace

TEST_F(Form, ControlsFollowTheirParent) {
    const struct {
        std::u16string_view keys;
        Coord2i parent;
        RectI expected;
    } cases[] = {
        {u"c = 10, 20, 100, 30, lrt", {500, 400}, {10, 20, 210, 50}},
        {u"c = 10, 20, 100, 30, RTB", {500, 400}, {110, 20, 210, 150}},
        {u"c = 10, 20, 100, 30, LRB", {50, 400}, {10, 120, 11, 150}},
        {u"c = 150, 100, 100, 30", {500, 400}, {200, 150, 300, 180}},
        {u"c = -5, 5, 100, 30, HV", {501, 401}, {195, 190, 295, 220}},
        {u"c = 10, 20, 100, 30, SRT", {50, 50}, {603, 11, 703, 41}},
        {u"ScaleMode = Contain\nc = 10, 20, 100, 30, LRT", {800, 450}, {115, 30, 265, 75}},
    };
    for (const auto& [keys, parent, expected] : cases) {
        IFrameFormShutdown();
        Load(u"[Dlg]\nDefSize = 400, 300\n" + std::u16string(keys));
        const FrameFormSpec& form = *IFrameFormFind(u"DLG");
        const FrameFormRoom room = {parent, {1000, 800}, {7, 9}};
        const Coord2i size = IFrameFormGetSize(form, form.controls[0], room);
        const Coord2i at = IFrameFormGetPosition(form, form.controls[0], room, size);
        EXPECT_EQ((RectI{at.x, at.y, at.x + size.x, at.y + size.y}), expected) << StrPrintf("%s", keys);
    }
    EXPECT_TRUE(m_log.empty());
}

TEST_F(Form, FaultsOfAFileAreLoggedAndTheRestServes) {
    Load(
        u"Setting = 1\n[Dlg]\nScaleMode = contain\nOk = 1, 2, 70000, 4, LT\nOK = 9, 9, 9, 9, LT\n"
        u"Far = 0, 0, 5, 5, RT");
    Load(u"[dlg]\nDefSize = 5, 5");
    FrameLoadForms(FilePath::FromDisk(testing::TempDir() + "none.ini"));
    const FrameFormSpec& form = *IFrameFormFind(u"Dlg");
    EXPECT_EQ(form.scale, FRAME_FORM_SCALE_NONE);
    ASSERT_EQ(form.controls.Count(), 2u);
    EXPECT_EQ(form.controls[0].size, (Coord2i{65535, 4}));
    const char* const expected[] = {"cannot be scaled", "70000",         "key 'OK'",
                                    "'DefSize' width",  "existing form", "Failed to load"};
    ASSERT_EQ(m_log.size(), std::size(expected));
    for (size_t i = 0; i < m_log.size(); ++i)
        EXPECT_NE(m_log[i].find(expected[i]), std::string::npos) << m_log[i];
}
