// A dialog for the controls under test, which notes what they tell it.
#pragma once

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/UiTest/UiTest.h"

inline CodedView Literal(TextParam text) { return TextEncodeId(TEXT_ID_LITERAL, text); }

class HostTest : public testing::Test {
    class CHost final : public CFrameClass {
        HostTest* m_test = nullptr;

    public:
        static FrameRecipe Base() { return CtlDefDlgProc(); }
        void OnFrameCreate(HostTest* test) { m_test = test; }
        void OnFrameNotify(FrameNotifyMsg& notify) override {
            if (notify.IsOfEngine()) return;
            std::string& heard = m_test->m_heard;
            heard += (heard.empty() ? "" : " ") + std::to_string(notify.childCode) + ":" +
                     UiNameOf(notify.GetId());
            if (m_test->onNotify) m_test->onNotify(notify);
        }
    };
    static inline const TFrameProc<HostTest*> s_proc = FrameProcOf<CHost>("Host");

    std::string m_heard;
    uint32_t m_count = 0;

public:
    // Child codes count from 0. Without a rectangle the controls stand in a column.
    UiTarget Add(const FrameRecipe& recipe, uint32_t styles = 0, std::optional<RectF> rect = {}) {
        const float top = 590 - 30 * static_cast<float>(m_count);
        const RectF at = rect.value_or(RectF{10, top - 28, 210, top});
        const FrameId frame = FrameCreate(host, styles, m_count++, recipe);
        FrameSetPosSize(frame, {at.x0, at.y0}, at.Size());
        ui.Step();
        return {ui, frame};
    }
    // The notifications since the last call, as "code:NAME code:NAME".
    std::string Heard() { return std::exchange(m_heard, {}); }

    std::function<void(const FrameNotifyMsg&)> onNotify;
    UiTest ui;
    const UiTarget host = ui.Open(s_proc(this), {0, 0, 800, 600});
};
