// The menu that chooses where a piece of the player's clothes is visible: in missions, in outposts, always or
// never.
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/InvParts.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

// A piece has two flags, one for missions and one for outposts. The choices are in the order of their signs.
enum EShown : uint32_t { SHOWN_ALWAYS, SHOWN_IN_MISSIONS, SHOWN_IN_OUTPOSTS, SHOWN_NEVER, SHOWN_CHOICES };
constexpr uint32_t SHOWN_BITS[SHOWN_CHOICES] = {3, 1, 2, 0};

constexpr struct {
    TTextId<0, 1> title;
    TextId choices[SHOWN_CHOICES];
} SHOWN_TEXTS[INV_VISIBILITIES] = {
    {TEXT_SHOW_CAPE,
     {TEXT_SHOWN_ALWAYS, TEXT_SHOWN_IN_MISSIONS, TEXT_CAPE_SHOWN_IN_OUTPOSTS, TEXT_CAPE_SHOWN_NEVER}},
    {TEXT_SHOW_HELM, {TEXT_SHOWN_ALWAYS, TEXT_SHOWN_IN_MISSIONS, TEXT_SHOWN_IN_OUTPOSTS, TEXT_SHOWN_NEVER}},
    {TEXT_SHOW_COSTUME,
     {TEXT_COSTUME_SHOWN_ALWAYS, TEXT_SHOWN_IN_MISSIONS, TEXT_SHOWN_IN_OUTPOSTS, TEXT_SHOWN_NEVER}},
    {TEXT_SHOW_COSTUME_HAT,
     {TEXT_COSTUME_SHOWN_ALWAYS, TEXT_SHOWN_IN_MISSIONS, TEXT_SHOWN_IN_OUTPOSTS, TEXT_SHOWN_NEVER}},
};

constexpr GmCtlMenuLook SHOWN_LOOK = {.ground = {.sheet = PICTURE_VISIBILITY_GROUND, .checked = 1},
                                      .signs = {.sheet = PICTURE_VISIBILITY_SIGNS, .checked = 1},
                                      .signStep = 2};

uint32_t GetShownMask(EInvVisibility piece) { return 3u << 2 * piece; }
EShown GetShown(EInvVisibility piece) {
    const uint32_t bits = CharCliGetVisibilityFlags() >> 2 * piece & 3;
    return static_cast<EShown>(std::ranges::find(SHOWN_BITS, bits) - SHOWN_BITS);
}

class CVisibilityTip final : public UiTip {
public:
    explicit CVisibilityTip(EInvVisibility piece) : m_piece(piece) {}

    CodedString GetText() override {
        const auto& [title, choices] = SHOWN_TEXTS[m_piece];
        return CodedString(TextEncodeId(title, TextEncodeId(choices[GetShown(m_piece)])));
    }
    bool OnMessage(FrameMsg& msg) override {
        bool isOther = false;
        msg.On(UI_MSG_VISIBILITY_CHANGED,
               [&](const UiVisibility& change) { isOther = change.changedBits & GetShownMask(m_piece); });
        return isOther;
    }
    TArray<FrameMsgId> GetMessages() override { return {&UI_MSG_VISIBILITY_CHANGED}; }

private:
    const EInvVisibility m_piece;
};

class CVisibilityToggle final : public CUiPanel {
    enum { MENU };

public:
    void OnFrameCreate(EInvVisibility piece) {
        m_piece = piece;
        const FrameId menu = Create(MENU, UiCtlDropMenuProc(GmCtlMenuFaceProc({SHOWN_LOOK, GetShown(piece)})),
                                    FRAME_STYLE_FILL_PARENT);
        FrameSetTip(UiCtlDropMenuGetButton(menu), 0,
                    UiTipFactoryProc([piece] { return std::make_unique<CVisibilityTip>(piece); }));
        FrameRegisterMsg(m_frame, UI_MSG_VISIBILITY_CHANGED);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = SHOWN_LOOK.size; }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
            for (uint32_t choice = 0; choice < SHOWN_CHOICES; ++choice)
                UiCtlDropMenuAdd(Child(MENU),
                                 {.value = choice,
                                  .icon = GmCtlMenuFaceProc({SHOWN_LOOK, choice}),
                                  .text = CodedString(TextEncodeId(SHOWN_TEXTS[m_piece].choices[choice]))});
        });
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t choice) {
            if (choice != GetShown(m_piece))
                CharCliSetVisibilityFlags(SHOWN_BITS[choice] << 2 * m_piece, GetShownMask(m_piece));
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_VISIBILITY_CHANGED, [&](const UiVisibility& change) {
            if (change.changedBits & GetShownMask(m_piece))
                UiCtlDropMenuSetValue(Child(MENU), GetShown(m_piece));
        });
    }

private:
    EInvVisibility m_piece = {};
};

}  // namespace

constinit const TFrameProc<EInvVisibility> InvVisibilityToggleProc =
    FrameProcOf<CVisibilityToggle>("InvVisibilityToggle");
