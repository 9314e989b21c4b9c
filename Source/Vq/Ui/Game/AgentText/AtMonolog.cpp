// The speech bubble.

#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/AgentText/Assets.h"
#include "Vq/Ui/Game/AgentText/AtBase.h"
#include "Vq/Ui/Game/Chat/GmChatText.h"
#include "Vq/Ui/Game/Panels/GmAgentTextMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

class CBubble final : public CAtText {
    enum { FADE_OUT };
    static constexpr float WIDTH_MAX = 256, BORDER = 4, TAIL_HEIGHT = 10, TAIL_WIDTH = 8;

public:
    struct Shared {
        HGrMaterial material = UiArtCreateMaterial(UiArtLoadTexture(PICTURE_SPEECH_BUBBLE));
    };

    void OnFrameCreate(const GmSpeech& speech) {
        FrameIgnoreMouse(m_frame);
        Attach(speech.agent, AT_ANCHOR_HEAD, AT_GROUP_AVOID);
        m_isShortened = speech.isShortened;
        if (speech.ms) FrameSetTimer(m_frame, FADE_OUT, static_cast<float>(speech.ms) / 1000);
        m_said.SetCoded(speech.text);
        if (speech.text.IsEmpty()) Prepare();
        FrameRegisterMsg(m_frame, UI_MSG_MARKUP_REFRESH, UI_MSG_CINEMATIC_START);
    }

    void OnFrameTimer(const FrameMsgTimer&) override {
        FrameFadeOpacity(m_frame, 1, 0, 1, FRAME_FADE_DESTROY);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {BORDER, TAIL_HEIGHT, BORDER, BORDER}; }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = FrameMeasureText(m_frame, m_text, {0, 0, WIDTH_MAX, WIDTH_MAX * 4}) + Coord2f{2, 2};
        desired.x = std::max(desired.x, TAIL_WIDTH * 2);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_DECORATION)) AddBubble(update.frameRect);
        if (update.HasLayer(FRAME_CONTENT_TEXT)) FrameAddText(m_frame, m_text, update.clientRect);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MARKUP_REFRESH, [&] { Prepare(); });
        // A bubble from before a cinematic ends with its start.
        msg.On(UI_MSG_CINEMATIC_START, [&] { FrameDestroy(m_frame); });
    }

    std::optional<RectF> Locate(float seconds) override {
        if (!m_text.empty()) return CAtText::Locate(seconds);
        FrameShow(m_frame, false);
        return {};
    }

    // At the screen's edge the bubble's tail still points at the speaker.
    void Place(const RectF& line) override {
        CAtText::Place(line);
        const float shift = m_anchor.x - (line.x0 + line.x1) / 2;
        if (std::abs(shift - m_tailShift) < 2) return;
        m_tailShift = shift;
        FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_DECORATION));
    }

private:
    void Prepare() {
        m_text = GmChatGetSpeech(m_said.Get(), PrefGetChatFilterLevel(), m_isShortened);
        if (!FrameHasTimers(m_frame)) FrameSetTimer(m_frame, FADE_OUT, GmApiEstimateReadingTime(m_text));
        FrameClearContent(m_frame);
        InvalidateSize();
    }

    // The bubble is a nine-slice with one more column for the tail.
    void AddBubble(const RectF& rect) {
        const float middle = (rect.x0 + rect.x1 - TAIL_WIDTH) / 2 + m_tailShift;
        const float tail = std::max(rect.x0 + BORDER, std::min(middle, rect.x1 - BORDER - TAIL_WIDTH));
        const float xs[] = {rect.x0, rect.x0 + BORDER, tail, tail + TAIL_WIDTH, rect.x1 - BORDER, rect.x1};
        const float ys[] = {rect.y1, rect.y1 - BORDER, rect.y0 + TAIL_HEIGHT, rect.y0};
        constexpr float us[] = {0, 0.0625f, 0.4375f, 0.5625f, 0.9375f, 1}, vs[] = {0, 0.0625f, 0.84375f, 1};
        constexpr int columns = std::size(us), rows = std::size(vs);

        TArray<AtVertex> vertices;
        TArray<uint16_t> indices;
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                vertices.Add({{xs[column], ys[row], 0}, {us[column], vs[row]}});
                if (row == rows - 1 || column == columns - 1) continue;
                for (const int corner : {0, 1, columns, 1, columns + 1, columns})
                    indices.Add(static_cast<uint16_t>(row * columns + column + corner));
            }
        const HGrModel model =
            UiArtBuildModel(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices),
                            FrameGetShared<Shared>().material);
        FrameAddModels(m_frame, {&model, 1}, FRAME_CONTENT_DECORATION);
    }

    CFrameText m_said{m_frame, [] {}, [this](bool) { Prepare(); }};
    std::u16string m_text;  // the text that is shown
    bool m_isShortened = false;
    float m_tailShift = 0;  // from the bubble's middle
};

}  // namespace

constinit const TFrameProc<GmSpeech> AtMonologProc = FrameProcOf<CBubble>("AtMonolog");
