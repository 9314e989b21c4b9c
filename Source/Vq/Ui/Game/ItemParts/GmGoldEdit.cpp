#include "Vq/Ui/Game/ItemParts/GmGoldEdit.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstGold.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiAmount.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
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
        m_amount.AddBox({PLATINUM_BOX, PLATINUM_SPIN, u"EditPlat", u"SpinPlat", GOLD_PER_PLATINUM});
        m_amount.AddBox({GOLD_BOX, GOLD_SPIN, u"EditGold", u"SpinGold"});
        CreateCoin(GOLD_COIN, GOLD_ICON_GOLD, u"IconGold");
        CreateCoin(PLATINUM_COIN, GOLD_ICON_PLATINUM, u"IconPlat");
        FrameSetForm(m_frame, u"GmGoldEdit");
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
        msg.On(GOLD_EDIT_MSG_GET_VALUE, [&](uint32_t& value) { value = m_amount.Get(); });
        msg.On(GOLD_EDIT_MSG_IS_VALID, [&](bool& isValid) { isValid = m_amount.IsValid(); });
        msg.On(GOLD_EDIT_MSG_GET_MAX, [&](uint32_t& max) { max = m_amount.GetMax(); });
        msg.On(GOLD_EDIT_MSG_SET_VALUE, [&](uint32_t value) { m_amount.Set(value); });
        msg.On(GOLD_EDIT_MSG_SET_TO_MAX, [&] { m_amount.Set(m_amount.GetMax()); });
        msg.On(GOLD_EDIT_MSG_SET_MIN, [&](uint32_t min) { m_amount.SetMin(min); });
        msg.On(GOLD_EDIT_MSG_SET_MAX, [&](uint32_t max) { SetMax(max); });
        for (const auto* news : {&UI_MSG_GOLD_CHANGED, &UI_MSG_STORAGE_GOLD_CHANGED})
            msg.On(*news, [&] { ReadMax(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (m_amount.Take(notify)) OnChanged();
        for (const uint32_t box : {GOLD_BOX, PLATINUM_BOX})
            for (const auto* done : {&CTL_EDIT_NOTIFY_ENTER, &CTL_EDIT_NOTIFY_ESCAPE})
                notify.On(box, *done, [&] { DropFocus(); });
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
        SetMax(max);
        FrameNotify(m_frame, GOLD_EDIT_NOTIFY_MAX, max);
        if (max < m_amount.GetMin()) FrameNotify(m_frame, GOLD_EDIT_NOTIFY_UNUSABLE);
    }
    void SetMax(uint32_t max) {
        const bool wasValid = m_amount.IsValid();
        m_amount.SetMax(max);
        if (wasValid != m_amount.IsValid()) OnChanged();
    }

    void OnChanged() {
        if (m_amount.IsTooMuch())
            CommCliPostCodedText(COMM_TYPE_ERROR,
                                 TextEncodeId(TEXT_GOLD_AT_MOST, ItemFormatGold(m_amount.GetMax(), true)));
        FrameNotify(m_frame, GOLD_EDIT_NOTIFY_CHANGED, m_amount.Get());
    }

    CUiAmount m_amount{m_frame};
};

}  // namespace

constinit const TFrameProc<> GmGoldEditProc = FrameProcOf<CGoldEdit>("GmGoldEdit");
