#include "Vq/Ui/Widgets/UiStatus.h"

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Gr/Device/GrPerf.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Download/Download.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Pref/UiPref.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr float REFRESH_SECONDS = 1;

bool s_followsDownloads = false;
bool s_isTracking = false;

void EndTracking() {
    if (std::exchange(s_isTracking, false)) DownloadTrackEnd();
}

class CDnStat final : public CFrameClass {
    enum { DOWNLOAD_SIGN };
    enum EQuality : uint32_t { GOOD, FAIR, BAD, UNKNOWN };
    static constexpr Coord2f SIZE = {16, 16};
    static constexpr uint32_t FAIR_FROM_MS = 250, BAD_FROM_MS = 750;
    static constexpr float SIGN_LINGERS_SECONDS = 3;

public:
    struct Shared {
        HFrameImageList lights = UiArtCreateImageList(PICTURE_CONNECTION_QUALITY);
    };

    void OnFrameCreate() {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_HOVER, FRAME_MOUSE_FLAG_DROP | FRAME_MOUSE_FLAG_WHEEL);
        FrameSetTipPlacement(m_frame, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT, FRAME_TIP_RIGHT | FRAME_TIP_TOP);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
        const HGrTexture sign = GrTextureCreateFromFile(PICTURE_DOWNLOADING, GR_TEXTURE_FULL_DETAIL);
        Create(DOWNLOAD_SIGN, CtlImgProc({UiArtCreateMaterial(sign, GR_TEXFLAG_FADED), SIZE}),
               FRAME_STYLE_FILL_PARENT | FRAME_STYLE_HIDDEN);
        m_receivedBytes = DownloadGetProgress();
        OnFrameTimer({});
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = SIZE; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && m_quality != UNKNOWN)
            FrameAddImage(m_frame, update.frameRect, FrameGetShared<Shared>().lights, m_quality,
                          FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameTimer(const FrameMsgTimer&) override {
        FrameSetTimer(m_frame, 0, REFRESH_SECONDS);
        const NetPing ping = NetGameClientGetPing();
        const EQuality quality = !ping.currentMs && !ping.averageMs ? UNKNOWN
                                 : ping.currentMs < FAIR_FROM_MS    ? GOOD
                                 : ping.currentMs < BAD_FROM_MS     ? FAIR
                                                                    : BAD;
        if (std::exchange(m_quality, quality) != quality) FrameClearContent(m_frame);
        FrameSetTip(m_frame, 0, UiTipTextProc(Describe(ping)));
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        m_quietSeconds += update.seconds;
        // Before a cinematic, the loading screen remains after the game view was created, and uses the only
        // tracker.
        if (s_followsDownloads && !s_isTracking && DownloadHasRequested() &&
            !DownloadIsLoadingScreenActive()) {
            m_quietSeconds = 0;
            DownloadTrackBegin(DOWNLOAD_TRACK_STATUS_ICON);
            s_isTracking = true;
        }
        if (s_isTracking && std::exchange(m_receivedBytes, DownloadGetProgress()) != m_receivedBytes)
            m_quietSeconds = 0;
        if (m_quietSeconds >= SIGN_LINGERS_SECONDS && !DownloadHasRequested()) EndTracking();
        FrameShow(Child(DOWNLOAD_SIGN), s_isTracking);
    }

private:
    CodedString Describe(const NetPing& ping) const {
        CodedString text(
            TextEncodeId(TEXT_STATUS_FRAME_RATE, GrPerfCounterGet(GR_COUNTER_FRAMES, GR_PERIOD_LAST_SECOND)));
        const auto add = [&](CodedView paragraph) {
            TextAppendId(text, TEXT_ID_LINE_BREAK);
            TextAppendId(text, TEXT_ID_LINE_BREAK);
            TextAppendCoded(text, paragraph);
        };
        if (m_quality != UNKNOWN) add(TextEncodeId(TEXT_STATUS_PING, ping.currentMs, ping.averageMs));
        if (const NetAddress server = MissionCliGetLoadInfo(); !server.IsEmpty())
            add(TextEncodeId(TEXT_STATUS_SERVER, StrFromUtf8(NetAddressGetHost(server).name)));
        if (const uint64_t kb = m_receivedBytes / 1024; m_receivedBytes)
            add(kb < 1000 ? TextEncodeId(TEXT_STATUS_DOWNLOADED_KB, kb)
                          : TextEncodeId(TEXT_STATUS_DOWNLOADED_MB, kb / 1000, kb / 100 % 10));
        return text;
    }

    EQuality m_quality = UNKNOWN;
    uint64_t m_receivedBytes = 0;
    float m_quietSeconds = INFINITY;
};

class CStClock final : public CFrameClass {
    enum { TEXT };
    enum : uint32_t { MODE_LOCAL = 1, MODE_SERVER };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_PREF_VALUE_CHANGED);
        Create(TEXT, CtlTextProc(),
               FRAME_STYLE_FILL_PARENT | CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER |
                   CTLTEXT_STYLE_SINGLE_LINE);
        FrameSetTextStyle(Child(TEXT), TEXT_STYLE_SMALL);
        CtlTextSetFontFlags(Child(TEXT), GR_FONT_FLAG_OUTLINE | GR_FONT_FLAG_SHADOW);
        Refresh();
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }
    void OnFrameTimer(const FrameMsgTimer&) override { Refresh(); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PREF_VALUE_CHANGED, [&](const UiPrefValue& change) {
            if (change.pref == PREF_VALUE_CLOCK_MODE) Refresh();
        });
    }

private:
    void Refresh() {
        FrameRestartTimer(m_frame, 0, REFRESH_SECONDS);
        const uint32_t mode = PrefGetValue(PREF_VALUE_CLOCK_MODE), flags = OsTimeGetFormatFlags();
        FrameShow(Child(TEXT), mode == MODE_LOCAL || mode == MODE_SERVER);
        CtlTextSetCodedText(Child(TEXT),
                            mode == MODE_SERVER
                                ? ConstTimeFormatClock(MissionCliGetServerTime(), flags | CONST_CLOCK_UTC)
                                : ConstTimeFormatClock(TimeGetFileTime(), flags));
    }
};

}  // namespace

constinit const TFrameProc<> DnStatProc = FrameProcOf<CDnStat>("DnStat");
constinit const TFrameProc<> StClockProc = FrameProcOf<CStClock>("StClock");

void DnStatEnable(bool enable) {
    s_followsDownloads = enable;
    if (!enable) EndTracking();
}
