#include "Vq/Ui/Pregame/Create/CharCreate.h"

#include "Base/Rtl/Log.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"
#include "Vq/Ui/Pregame/Msg/PregameMsg.h"
#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"
#include "Vq/Ui/Screen/UiPageChildren.h"
#include "Vq/Ui/Widgets/UiNameCreator.h"

namespace {

enum EChild : uint32_t {
    APPEARANCE,
    BODY_SCALE,
    CAMERA_HELP,
    CHAPTER,
    DOLL,
    ITEM_COLOR,
    MODES,
    NAME,
    PROFESSION,
    SEX,
    STEP_BAR,
    CANCEL,
    CREATE,
    NEXT,
    PREVIOUS,
    TITLE,
    CHILDREN,
    WAITING,
    REFUSAL,
    PLAY_ERROR,
};

template <const CrPanelProc& PROC>
FrameRecipe GetPanel(CrContext* context) {
    return PROC(context);
}
template <auto CAPTION>
FrameRecipe GetButton(CrContext*) {
    return UiCtlBtnProc(TextEncodeId(CAPTION));
}

constexpr uint32_t IN_CHAPTER = UiPages(CREATE_STATE_CHAPTER),
                   IN_PROFESSION = UiPages(CREATE_STATE_PROFESSION), IN_SEX = UiPages(CREATE_STATE_SEX),
                   IN_APPEARANCE = UiPages(CREATE_STATE_APPEARANCE), IN_BODY = UiPages(CREATE_STATE_BODY),
                   IN_NAME = UiPages(CREATE_STATE_NAME);
constexpr uint32_t BACKWARD = UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_CANCEL,
                   FORWARD = UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_DEFAULT;

constexpr TUiPageChild<CrContext*> s_createChildren[] = {
    {APPEARANCE, u"Appearance", IN_APPEARANCE, GetPanel<CrAppearanceProc>},
    {BODY_SCALE, u"BodyScale", IN_BODY, GetPanel<CrBodyScaleProc>},
    {CAMERA_HELP, u"CameraHelp", IN_NAME, GetPanel<CrCameraHelpProc>},
    {CHAPTER, u"Chapter", IN_CHAPTER, GetPanel<CrChapterProc>},
    {DOLL, u"Doll", IN_APPEARANCE | IN_BODY | IN_NAME, GetPanel<CrAppearanceDollProc>},
    {ITEM_COLOR, u"ItemColor", IN_BODY, GetPanel<CrItemColorProc>},
    {MODES, u"Modes", IN_NAME, GetPanel<CrModesProc>},
    {NAME, u"Name", IN_NAME, GetPanel<CrNameProc>, 0, UI_PAGE_CHILD_FOCUS},
    {PROFESSION, u"Profession", IN_PROFESSION, GetPanel<CrProfessionProc>},
    {SEX, u"Sex", IN_SEX, GetPanel<CrSexProc>, 0, UI_PAGE_CHILD_FOCUS},
    {STEP_BAR, u"State", UI_PAGES_ALL, GetPanel<CrStateProc>, 0, 0, 1},
    {CANCEL, u"StateCancel", IN_CHAPTER, GetButton<TEXT_BACK>, BACKWARD, 0, 2},
    {CREATE, u"StateCreate", IN_NAME, GetButton<TEXT_CREATE>, FORWARD, 0, 2},
    {NEXT, u"StateNext", ~IN_NAME, GetButton<TEXT_NEXT>, FORWARD, 0, 2},
    {PREVIOUS, u"StatePrev", ~IN_CHAPTER, GetButton<TEXT_BACK>, BACKWARD, 0, 2},
    {TITLE, u"StateTitle", UI_PAGES_ALL, [](CrContext*) { return UiCtlTextStripProc(); },
     CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER, 0, 1},
};

constexpr struct {
    std::u16string_view form;
    TextId title;
} s_states[CREATE_STATES] = {
    {u"CharCreate-StateChapterSelection", TEXT_CREATE_TITLE_CHAPTER},
    {u"CharCreate-StateProfession", TEXT_CREATE_TITLE_PROFESSION},
    {u"CharCreate-StateSex", TEXT_CREATE_TITLE_SEX},
    {u"CharCreate-StateAppearance", TEXT_CREATE_TITLE_APPEARANCE},
    {u"CharCreate-StateBody", TEXT_CREATE_TITLE_BODY},
    {u"CharCreate-StateName", TEXT_CREATE_TITLE_NAME},
};

class CCharCreate final : public CFrameClass {
public:
    void OnFrameCreate(const UiCharCreateParams& params) {
        m_context.emplace(params.pregame, params.isPvp);
        // A finger beside the controls turns the figure.
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, CR_MSG_STATE_CHANGED, CR_MSG_CAN_CREATE_CHANGED, FRAME_MSG_RENDER,
                         UI_MSG_PROFESSIONS_CHANGED, UI_MSG_ITEM_ADDED, UI_MSG_ITEM_DELETED,
                         UI_MSG_ITEM_REFRESHED, UI_MSG_MISSION_CHAR_CREATED,
                         UI_MSG_MISSION_CHAR_CREATE_FAILED, UI_MSG_QUERY_CREATION_CANCELED,
                         UI_MSG_QUERY_STAY);
        // The model in the scene follows the choices from the first step on.
        Create(DOLL, CrAppearanceDollProc(&*m_context), 0, u"Doll");
        ShowState();
        FrameGamepadRegister(m_frame);
    }

    void OnFrameDestroy() override {
        CpsShutdown();
        UiIconShutdown();
    }

    // The form can't express half of the width.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float half = std::floor(layout.size.x / 2);
        if (Child(BODY_SCALE))
            FrameSetPosSize(Child(BODY_SCALE), {half, 0}, {layout.size.x - half, layout.size.y});
    }

    void OnFrameRender(const FrameMsgRender&) override { m_context->Tick(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const EChild child : {CHAPTER, PROFESSION, SEX})
            notify.On(child, CR_NOTIFY_STEP_DONE, [&] { Go(1); });
        notify.On(NEXT, CTL_BTN_NOTIFY_CLICKED, [&] { Go(1); });
        notify.On(PREVIOUS, CTL_BTN_NOTIFY_CLICKED, [&] { Go(-1); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] {
            UiPlaySound(SOUND_CLICK);
            m_isCanceled = true;
            // A character that is still to come must be among the others when these are shown.
            m_sent ? Wait() : FrameNotify(m_frame, UI_CHAR_CREATE_NOTIFY_CANCELED);
        });
        notify.On(CREATE, CTL_BTN_NOTIFY_CLICKED, [&] { RequestCreation(); });
        notify.On(REFUSAL, UI_MSG_BOX_NOTIFY_RETRY, [&] { RequestCreation(); });
        notify.On(REFUSAL, FRAME_NOTIFY_DESTROYED, [&] {
            if (m_isEnabled && !FrameIsDestroying(m_frame)) FrameSetFocus(GetNameEntry());
        });
        notify.On(WAITING, DLG_MSG_NOTIFY_CANCEL,
                  [&] { m_created ? NetGameClientCancel(NET_TRANSACTION_CHARACTER_PLAY) : GiveUp(); });
        for (const auto* closed : {&UI_MSG_BOX_NOTIFY_CLOSED, &UI_MSG_BOX_NOTIFY_RETRY})
            notify.On(PLAY_ERROR, *closed, [&] { FrameNotify(m_frame, UI_CHAR_CREATE_NOTIFY_LOG_OUT); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CR_MSG_STATE_CHANGED, [&] { ShowState(); });
        msg.On(CR_MSG_CAN_CREATE_CHANGED, [&] { EnableAll(m_isEnabled); });
        msg.On(UI_MSG_PROFESSIONS_CHANGED, [&](const UiProfessions& professions) {
            if (professions.agent == CharCliAgentGetControlled())
                m_context->ConfirmProfession(professions.primary);
        });
        msg.On(UI_MSG_ITEM_ADDED, [&](ItemId item) { m_context->ItemAdded(item); });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) { m_context->ItemRemoved(item); });
        msg.On(UI_MSG_ITEM_REFRESHED, [&](ItemId item) {
            m_context->ItemRemoved(item);
            m_context->ItemAdded(item);
        });
        msg.On(UI_MSG_MISSION_CHAR_CREATED, [&](const UiCharacterCreated& created) { OnCreated(created); });
        msg.On(UI_MSG_MISSION_CHAR_CREATE_FAILED, [&](ENetError reason) { OnRefused(reason); });
        msg.On(UI_MSG_QUERY_CREATION_CANCELED, [&](bool& isCanceled) { isCanceled = m_isCanceled; });
        msg.On(UI_MSG_QUERY_STAY, [&](bool& stays) { stays = m_awaitsPlay; });
    }

    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_CHARACTER_PLAY, [&](const NetCharacterPlayResult& answer) {
            m_awaitsPlay = false;
            FrameUnregisterMsg(m_frame, FRAME_MSG_NET);
            FrameDestroy(Child(WAITING));
            if (answer.result == NET_SUCCESS)
                FrameNotify(m_frame, UI_CHAR_CREATE_NOTIFY_CREATED, *m_created);
            else if (answer.result == NET_ERR_CANCELED)
                FrameNotify(m_frame, UI_CHAR_CREATE_NOTIFY_LOG_OUT);
            else
                UiErrorShow(m_frame, PLAY_ERROR, NET_EVENT_CHARACTER_PLAY, answer);
        });
    }

private:
    FrameId GetNameEntry() const { return FrameGetChild(Child(NAME), CR_NAME_ENTRY); }

    void ShowState() {
        const ECreateState state = m_context->GetState();
        m_pages.Set(state);
        UiPageChildrenShow(m_frame, s_createChildren, m_pages, &*m_context);
        if (Child(CAMERA_HELP) && NetGameClientPlatformIsSteamDeck()) FrameShow(Child(CAMERA_HELP), false);
        CtlTextSetCodedText(Child(TITLE), TextEncodeId(s_states[state].title));
        FrameSetForm(m_frame, s_states[state].form);
        FrameInvalidateLayout(m_frame);
        EnableAll(m_isEnabled);
    }

    void Go(int32_t steps) {
        UiPlaySound(SOUND_CLICK);
        const uint32_t state = m_context->GetState() + static_cast<uint32_t>(steps);
        if (state < CREATE_STATES) m_context->SetState(ECreateState(state));
    }

    void EnableAll(bool enable) {
        m_isEnabled = enable;
        for (uint32_t code = 0; code < CHILDREN; ++code)
            if (Child(code)) FrameEnable(Child(code), enable && (code != CREATE || m_context->CanCreate()));
    }

    void RequestCreation() {
        UiPlaySound(SOUND_CLICK);
        Wait();
        m_wanted = {UiNameCreatorGetName(GetNameEntry()), m_context->GetAppearanceWord(),
                    m_context->GetPlayMode()};
        if (!m_sent) Send();
    }
    void Send() {
        m_sent = m_wanted;
        MissionCliSendCharCreateInfo(m_sent->name, m_sent->appearance, m_sent->playMode);
    }
    // The server may still create the character.
    void GiveUp() {
        m_wanted.reset();
        m_isCanceled ? FrameNotify(m_frame, UI_CHAR_CREATE_NOTIFY_CANCELED) : StopWaiting();
    }

    void OnRefused(ENetError reason) {
        const std::optional<Request> refused = std::exchange(m_sent, {});
        if (!refused || (!m_wanted && !m_isCanceled)) return;
        if (m_isCanceled) return GiveUp();
        if (m_wanted != refused) return Send();
        GiveUp();
        UiScreenShowCreateError(m_frame, REFUSAL, reason, refused->name);
    }

    void Wait() {
        EnableAll(false);
        FrameDestroy(Child(WAITING));
        Create(WAITING, DlgNetCancelProc());
    }
    void StopWaiting() {
        FrameDestroy(Child(WAITING));
        EnableAll(true);
        if (m_context->GetState() == CREATE_STATE_NAME) FrameSetFocus(GetNameEntry());
    }

    void OnCreated(const UiCharacterCreated& created) {
        const std::optional<Request> made = std::exchange(m_sent, {});
        if (!made) return LogPrintf(LOG_ERROR, "The server has made a character unasked");
        m_context->SetFinished();
        PrefSetString(PREF_STRING_SECURITY_CHARACTER_NAME, created.name);
        if (const auto slot = FrameSendMsg(m_context->GetPregameFrame(), UI_PREGAME_MSG_GET_CREATION_SLOT))
            UiSlotOrderInsert(created.name, *slot);
        if (m_isCanceled || m_wanted != made) {
            // The player had given him up, and finds him among his characters.
            m_isCanceled = false;
            NetGameClientCharacterListRefresh();
            return FrameNotify(m_frame, UI_CHAR_CREATE_NOTIFY_CANCELED);
        }

        m_created = {
            .id = created.id, .name = created.name, .summary = created.summary, .mission = created.mission};
        FrameSendMsg(GetNameEntry(), UI_NAME_CREATOR_MSG_DROP_FOCUS);
        Wait();
        m_awaitsPlay = true;
        FrameBroadcastMsg(UI_MSG_LOGIN_STATE);
        FrameRegisterMsg(m_frame, FRAME_MSG_NET);
        NetGameClientCharacterPlay(m_created->name);
    }

    struct Request {
        std::u16string name;
        uint32_t appearance, playMode;
        bool operator==(const Request&) const = default;
    };
    std::optional<Request> m_sent;    // until the server answers; it makes only one character
    std::optional<Request> m_wanted;  // what the player waits for

    std::optional<CrContext> m_context;
    UiInterfaceState m_pages{CREATE_STATES};
    std::optional<UiPlay> m_created;
    bool m_isEnabled = true;  // false while the player waits for the server
    bool m_awaitsPlay = false;
    bool m_isCanceled = false;
};

}  // namespace

constinit const TFrameProc<UiCharCreateParams> CharCreateProc = FrameProcOf<CCharCreate>("CharCreate");
