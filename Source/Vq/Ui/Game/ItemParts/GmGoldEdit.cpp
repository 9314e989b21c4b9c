#include "Vq/Ui/Game/ItemParts/GmGoldEdit.h"

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Const/ConstGold.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CGoldEdit final : public CFrameClass {
    enum : uint32_t { GOLD_BOX, PLATINUM_BOX, GOLD_COIN, PLATINUM_COIN, GOLD_SPIN, PLATINUM_SPIN };
    static constexpr uint32_t FOLLOWS =
        GOLD_EDIT_STYLE_DEPOSIT | GOLD_EDIT_STYLE_WITHDRAW | GOLD_EDIT_STYLE_CARRIED;

public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate() {
        // The sizes of the fields, which are one more than the digits.
        CtlEditSetMaxLength(Create(GOLD_BOX, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC, u"EditGold"), 4);
        CtlEditSetMaxLength(Create(PLATINUM_BOX, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC, u"EditPlat"), 5);
        for (const auto& [code, name] : {std::pair(GOLD_SPIN, u"SpinGold"), {PLATINUM_SPIN, u"SpinPlat"}})
            CtlScrollSetRange(Create(code, UiCtlScrollProc(), CTL_SCROLL_STYLE_BUTTONS_ONLY, name), {0, 1});
        CreateCoin(GOLD_COIN, GOLD_ICON_GOLD, u"IconGold");
        CreateCoin(PLATINUM_COIN, GOLD_ICON_PLATINUM, u"IconPlat");
        FrameSetForm(m_frame, u"GmGoldEdit");
        Write();
        if (!HasStyle(FOLLOWS)) return;
        Follow(true);
        ReadMax();
    }

    void OnFrameEnable(bool enable) override {
        if (!enable) DropFocus();
        for (const uint32_t part : {GOLD_BOX, PLATINUM_BOX, GOLD_SPIN, PLATINUM_SPIN})
            FrameEnable(Child(part), enable);
    }
    void OnFrameFocus(bool hasFocus) override {
        if (hasFocus) FrameSetFocus(Child(GOLD_BOX));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GOLD_EDIT_MSG_FOLLOW, [&](bool follows) { Follow(follows); });
        msg.On(GOLD_EDIT_MSG_GET_VALUE, [&](uint32_t& value) { value = m_value; });
        msg.On(GOLD_EDIT_MSG_GET_MAX, [&](uint32_t& max) { max = GetMax(); });
        msg.On(GOLD_EDIT_MSG_SET_VALUE, [&](uint32_t value) { Set(value); });
        msg.On(GOLD_EDIT_MSG_SET_TO_MAX, [&] { Set(GetMax()); });
        msg.On(GOLD_EDIT_MSG_SET_MIN, [&](uint32_t min) {
            m_min = min;
            Set(m_value);
        });
        msg.On(GOLD_EDIT_MSG_SET_MAX, [&](uint32_t max) {
            m_max = max;
            Change(m_value);
        });
        for (const auto* news : {&UI_MSG_GOLD_CHANGED, &UI_MSG_STORAGE_GOLD_CHANGED})
            msg.On(*news, [&] { ReadMax(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const auto& [box, spin, unit] :
             {std::tuple(GOLD_BOX, GOLD_SPIN, 1u), {PLATINUM_BOX, PLATINUM_SPIN, GOLD_PER_PLATINUM}}) {
            notify.On(box, CTL_EDIT_NOTIFY_CHANGED, [&] { OnTyped(box); });
            notify.On(box, CTL_EDIT_NOTIFY_BLUR, [&] { Write(); });
            for (const auto* done : {&CTL_EDIT_NOTIFY_ENTER, &CTL_EDIT_NOTIFY_ESCAPE})
                notify.On(box, *done, [&] { DropFocus(); });
            // A scroll bar's lower button scrolls forward. Here it lowers the amount.
            notify.On(spin, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] {
                if (m_value >= unit) Change(m_value - unit);
            });
            notify.On(spin, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { Change(uint64_t{m_value} + unit); });
        }
    }

private:
    void CreateCoin(uint32_t code, uint32_t icon, std::u16string_view name) const {
        const FrameId coin = Create(code, CtlImageListProc({GmGoldGetIcons(), icon}), 0, name);
        FrameSetMouseFlags(coin, FRAME_MOUSE_FLAG_HOVER, 0);
        FrameSetTip(coin, 0, UiTipTextProc(GmGoldGetIconName(icon)));
    }

    void DropFocus() const {
        for (const uint32_t box : {GOLD_BOX, PLATINUM_BOX})
            if (FrameHasFocus(Child(box))) FrameSetFocus({});
    }

    void Follow(bool follows) const {
        const auto follow = [&](const auto&... news) {
            follows ? FrameRegisterMsg(m_frame, news...) : FrameUnregisterMsg(m_frame, news...);
        };
        if (HasStyle(FOLLOWS)) follow(UI_MSG_GOLD_CHANGED);
        if (HasStyle(GOLD_EDIT_STYLE_DEPOSIT | GOLD_EDIT_STYLE_WITHDRAW)) follow(UI_MSG_STORAGE_GOLD_CHANGED);
    }

    void ReadMax() {
        const uint32_t max = HasStyle(GOLD_EDIT_STYLE_DEPOSIT)    ? GmGoldGetDepositable()
                             : HasStyle(GOLD_EDIT_STYLE_WITHDRAW) ? GmGoldGetStorageTakeable()
                                                                  : ItemCliGetGold();
        if (m_max == max) return;
        m_max = max;
        Change(m_value);
        FrameNotify(m_frame, GOLD_EDIT_NOTIFY_MAX, max);
        if (max < m_min) FrameNotify(m_frame, GOLD_EDIT_NOTIFY_UNUSABLE);
    }
    uint32_t GetMax() const { return m_max.value_or(0); }

    void OnTyped(uint32_t box) {
        const std::u16string text = CtlEditGetText(Child(box));
        std::u16string_view digits = text;
        const uint64_t typed = StrToUnsigned(digits).value_or(0);
        const uint64_t value = box == PLATINUM_BOX ? typed * GOLD_PER_PLATINUM + m_value % GOLD_PER_PLATINUM
                                                   : m_value / GOLD_PER_PLATINUM * GOLD_PER_PLATINUM + typed;
        Change(value >= m_min && value <= GetMax() ? value : m_value);
    }

    void Change(uint64_t value) {
        const uint32_t before = m_value;
        Set(value);
        if (m_value != before) FrameNotify(m_frame, GOLD_EDIT_NOTIFY_CHANGED, m_value);
    }
    void Set(uint64_t value) {
        m_value = static_cast<uint32_t>(std::min<uint64_t>(std::max<uint64_t>(value, m_min), GetMax()));
        Write();
    }

    void Write() const {
        for (const uint32_t box : {GOLD_BOX, PLATINUM_BOX}) {
            const uint32_t part = box == GOLD_BOX ? m_value % GOLD_PER_PLATINUM : m_value / GOLD_PER_PLATINUM;
            const std::u16string shown = CtlEditGetText(Child(box)), text = StrPrintf(u"%u", part);
            // What says the right thing already keeps its cursor, and an emptied box waits for more digits.
            const bool isEmptied = !part && shown.empty() && FrameHasFocus(Child(box));
            if (shown != text && !isEmptied) CtlEditSetText(Child(box), text);
        }
    }

    uint32_t m_value = 0, m_min = 0;
    std::optional<uint32_t> m_max;  // none has been read or set yet
};

}  // namespace

constinit const TFrameProc<> GmGoldEditProc = FrameProcOf<CGoldEdit>("GmGoldEdit");
