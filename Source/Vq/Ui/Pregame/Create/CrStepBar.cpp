// The bar with the six steps. It also tells the scene's camera what each step is about.
#include "Vq/Ui/Pregame/Create/CrPanels.h"
#include "Vq/Ui/Pregame/Msg/PregameMsg.h"

namespace {

constexpr float STEP_SIZE = 32;
constexpr TextId LABELS[CREATE_STATES] = {TEXT_CREATE_STEP_CHAPTER, TEXT_CREATE_STEP_PROFESSION,
                                          TEXT_CREATE_STEP_SEX,     TEXT_CREATE_STEP_APPEARANCE,
                                          TEXT_CREATE_STEP_BODY,    TEXT_CREATE_STEP_NAME};

constexpr TFrameMsg<ECreateState> STEP_MSG_SET_CURRENT;
constexpr TFrameNotify<> STEP_NOTIFY_CLICKED;

class CStep final : public CFrameClass {
    enum : uint32_t { LABEL = 1 };
    enum : uint32_t { IMAGE_TICK = 1, IMAGE_EMPTY };

public:
    struct Shared {
        HFrameImageList marks = UiArtCreateImageList(PICTURE_CREATE_STEP_MARKS);
    };

    void OnFrameCreate(ECreateState state) {
        m_state = state;
        Create(
            LABEL, CtlTextProc(TextEncodeId(LABELS[state])),
            FRAME_STYLE_FILL_PARENT | FRAME_STYLE_PARENT_SIZE | CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER);
        FrameSetTextStyle(Child(LABEL), TEXT_STYLE_HEADER1);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {STEP_SIZE + (m_state == m_current ? FrameMeasureUnbounded(Child(LABEL)).x : 0), STEP_SIZE};
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        if (m_state == m_current)
            FrameAddArtFrame(m_frame, update.frameRect, PICTURE_CREATE_STEP, FRAME_CONTENT_BACKGROUND);
        else
            FrameAddImage(m_frame, update.frameRect, FrameGetShared<Shared>().marks,
                          m_state < m_current ? IMAGE_TICK : IMAGE_EMPTY, FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameMouseDown(const FrameMsgMouse&) override { FrameNotify(m_frame, STEP_NOTIFY_CLICKED); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STEP_MSG_SET_CURRENT, [&](ECreateState current) {
            m_current = current;
            FrameShow(Child(LABEL), current == m_state);
            CtlInvalidate(m_frame);
        });
    }

private:
    ECreateState m_state = {}, m_current = {};
};
constinit const TFrameProc<ECreateState> CrStepProc = FrameProcOf<CStep>("CrStep");

class CrState final : public CFrameClass {
public:
    void OnFrameCreate(CrContext* context) {
        m_context = context;
        for (uint32_t state = 0; state < CREATE_STATES; ++state)
            Create(state, CrStepProc(ECreateState(state)), FRAME_STYLE_PARENT_LAYOUT);
        FrameRegisterMsg(m_frame, CR_MSG_STATE_CHANGED, CR_MSG_PROFESSION_CHANGED);
        Refresh();
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawBanner(m_frame, update.size.x, FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float BOTTOM = 11;
        float x = layout.size.x / 2;
        for (uint32_t state = 0; state < CREATE_STATES; ++state)
            x -= FrameMeasureUnbounded(Child(state)).x / 2;
        for (uint32_t state = 0; state < CREATE_STATES; ++state) {
            const Coord2f size = FrameMeasureUnbounded(Child(state));
            FrameSetPosSize(Child(state), {x, BOTTOM}, size);
            x += size.x;
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(STEP_NOTIFY_CLICKED, [&] {
            UiPlaySound(SOUND_CLICK);
            m_context->SetState(ECreateState(notify.childCode));
            Refresh();  // also brings the camera back on the present step
        });
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* change : {&CR_MSG_STATE_CHANGED, &CR_MSG_PROFESSION_CHANGED})
            msg.On(*change, [&] { Refresh(); });
    }

private:
    void Refresh() {
        const ECreateState current = m_context->GetState();
        for (uint32_t state = 0; state < CREATE_STATES; ++state)
            FrameSendMsg(Child(state), STEP_MSG_SET_CURRENT, current);
        m_hasShownCharacter |= current >= CREATE_STATE_APPEARANCE;
        FrameSendMsg(m_context->GetPregameFrame(), UI_PREGAME_MSG_SET_CAMERA, GetCamera(current));
    }

    EUiPregameCamera GetCamera(ECreateState state) const {
        if (state == CREATE_STATE_APPEARANCE) return UI_PREGAME_CAMERA_FACE;
        if (state == CREATE_STATE_BODY) return UI_PREGAME_CAMERA_BODY;
        return m_hasShownCharacter ? UI_PREGAME_CAMERA_SELECTION : UI_PREGAME_CAMERA_SCENE;
    }

    CrContext* m_context = nullptr;
    bool m_hasShownCharacter = false;
};

}  // namespace

constinit const CrPanelProc CrStateProc = FrameProcOf<CrState>("CrState");
