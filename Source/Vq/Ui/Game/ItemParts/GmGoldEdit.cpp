#include "Vq/Ui/Game/ItemParts/GmGoldEdit.h"

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstGold.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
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
        // The boxes take one digit too many, so that a refusal can be explained.
        CtlEditSetMaxLength(Create(GOLD_BOX, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC, u"EditGold"), 5);
        CtlEditSetMaxLength(Create(PLATINUM_BOX, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC, u"EditPlat"), 6);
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
        msg.On(GOLD_EDIT_MSG_GET_MAX, [&](uint32_t& max) { max = m_max.value_or(0); });
        msg.On(GOLD_EDIT_MSG_IS_REFUSED, [&](bool& isRefused) { isRefused = m_refusedBox.has_value(); });
        msg.On(GOLD_EDIT_MSG_SET_VALUE, [&](uint32_t value) {
            Set(value);
            SetRefused({});
        });
        msg.On(GOLD_EDIT_MSG_SET_TO_MAX, [&] {
            Set(m_max.value_or(0));
            SetRefused({});
        });
        msg.On(GOLD_EDIT_MSG_SET_MAX, [&](uint32_t max) {
            m_max = max;
            Change(m_value);
        });
        msg.On(GOLD_EDIT_MSG_SET_MIN, [&](uint32_t min) {
            m_min = min;
            Set(m_value);
        });
        for (const auto news : {UI_MSG_GOLD_CHANGED, UI_MSG_STORAGE_GOLD_CHANGED})
            msg.On(news, [&] { ReadMax(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const auto& [box, spin, unit] :
             {std::tuple(GOLD_BOX, GOLD_SPIN, 1u), {PLATINUM_BOX, PLATINUM_SPIN, GOLD_PER_PLATINUM}}) {
            notify.On(box, CTL_EDIT_NOTIFY_CHANGED, [&] { OnTyped(box); });
            for (const auto done : {CTL_EDIT_NOTIFY_ENTER, CTL_EDIT_NOTIFY_ESCAPE})
                notify.On(box, done, [&] { DropFocus(); });
            // A scroll bar's lower button scrolls forward. Here it lowers the amount.
            notify.On(spin, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] {
                if (m_value >= unit) Step(m_value - unit);
            });
            notify.On(spin, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { Step(uint64_t{m_value} + unit); });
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
        const auto follow = [&](auto... news) {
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

    void OnTyped(uint32_t box) {
        const std::u16string text = CtlEditGetText(Child(box));
        std::u16string_view digits = text;
        const uint64_t typed = StrToUnsigned(digits).value_or(0);
        const uint64_t value = box == PLATINUM_BOX ? typed * GOLD_PER_PLATINUM + m_value % GOLD_PER_PLATINUM
                                                   : m_value / GOLD_PER_PLATINUM * GOLD_PER_PLATINUM + typed;
        const bool isTooLong = box == GOLD_BOX && typed >= GOLD_PER_PLATINUM;
        const bool isAllowed = !isTooLong && value >= m_min && value <= m_max.value_or(0);
        // Says why the digits that were typed don't stay.
        if (value > m_max)
            CommCliPostCodedText(COMM_TYPE_ERROR,
                                 TextEncodeId(TEXT_GOLD_AT_MOST, ItemFormatGold(m_max.value_or(0), true)));
        else if (isTooLong)
            CommCliPostCodedText(COMM_TYPE_ERROR, TextEncodeId(TEXT_GOLD_THOUSANDS));
        // An emptied box stays so while the player goes on typing.
        Change(isAllowed ? value : m_value, isAllowed && text.empty() ? std::optional(box) : std::nullopt);
        SetRefused(isAllowed ? std::nullopt : std::optional(box));
    }
    void Step(uint64_t value) {
        if (Change(value)) SetRefused({});
    }

    void SetRefused(std::optional<uint32_t> box) {
        if (m_refusedBox && m_refusedBox != box) GmAmountMark(Child(*m_refusedBox), false);
        if (box) GmAmountMark(Child(*box), true);
        const bool wasRefused = std::exchange(m_refusedBox, box).has_value();
        if (wasRefused != box.has_value()) FrameNotify(m_frame, GOLD_EDIT_NOTIFY_REFUSED);
    }

    // Returns whether the value has changed.
    bool Set(uint64_t value, std::optional<uint32_t> emptyBox = {}) {
        const uint32_t max = m_max.value_or(0);
        const auto allowed = static_cast<uint32_t>(std::min<uint64_t>(std::max<uint64_t>(value, m_min), max));
        const bool isNew = std::exchange(m_value, allowed) != allowed;
        Write(emptyBox);
        return isNew;
    }
    bool Change(uint64_t value, std::optional<uint32_t> emptyBox = {}) {
        const bool isNew = Set(value, emptyBox);
        if (isNew) FrameNotify(m_frame, GOLD_EDIT_NOTIFY_CHANGED, m_value);
        return isNew;
    }

    // A box that already has the right text isn't written, and keeps its cursor.
    void Write(std::optional<uint32_t> emptyBox = {}) const {
        for (const uint32_t box : {GOLD_BOX, PLATINUM_BOX}) {
            const uint32_t part = box == GOLD_BOX ? m_value % GOLD_PER_PLATINUM : m_value / GOLD_PER_PLATINUM;
            const std::u16string text = StrPrintf(u"%u", part);
            if (box != emptyBox && CtlEditGetText(Child(box)) != text) CtlEditSetText(Child(box), text);
        }
    }

    uint32_t m_value = 0, m_min = 0;
    std::optional<uint32_t> m_max;         // none has been read or set yet
    std::optional<uint32_t> m_refusedBox;  // in which the player has typed too much
};

}  // namespace

void GmAmountMark(FrameId box, bool isRefused) {
    static constexpr uint32_t wrongDigits[] = {1, 1, 1, 1, 1, 1, 1};
    CtlEditSetCharAttributes(box, isRefused ? wrongDigits : std::span<const uint32_t>());
}

constinit const TFrameProc<> GmGoldEditProc = FrameProcOf<CGoldEdit>("GmGoldEdit");
