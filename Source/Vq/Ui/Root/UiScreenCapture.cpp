#include "Vq/Ui/Root/UiScreenCapture.h"

#include <bitset>

#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Os/Worker.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Map/Map.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Root/IUiRoot.h"

namespace {

struct Written {
    TMsgText<16> name = {};  // of the file, since recordings keep it; empty after a failure
};
constexpr TEventMessage<Written> EVENT_SCREENSHOT_WRITTEN{0x5C00};

Result<std::string> Write(const CImage& screen, const std::string& folder, bool wantsBmp) {
    // Two workers could otherwise choose the same name.
    static std::mutex oneAtATime;
    const std::scoped_lock lock(oneAtATime);

    const auto writeAs = [&](const std::string& path, EGrFormat format) {
        CImage converted(format, screen.GetDims(), 1);
        ImgBlt(converted, screen);
        return GrImageWriteFile(path, converted);
    };
    const std::string jpeg = TRY(UiScreenGetFileName(folder)), bmp = PathSetExtension(jpeg, ".bmp");
    if (!wantsBmp && writeAs(jpeg, GR_FORMAT_XRGB8888)) return jpeg;
    TRY(writeAs(bmp, GR_FORMAT_RGB888));
    return bmp;
}

std::string GetFolder() { return PathCombine(InGetUserDataPath(), "Screens"); }

void Tell(const Written& written) {
    const std::u16string path = StrFromUtf8(PathCombine(GetFolder(), StrToUtf8(written.name)));
    CommCliPostCodedText(COMM_TYPE_NOTICE, written.name.IsEmpty()
                                               ? TextEncodeId(TEXT_SCREENSHOT_FAILED)
                                               : TextEncodeId(TEXT_SCREENSHOT_SAVED, path));
}

}  // namespace

class CUiScreenCapture::CBestLook {
    static constexpr uint32_t BEST = 3;
    struct Detail {
        uint32_t reflections, terrain, shadows, droppedTextureLevels;
    };

public:
    explicit CBestLook(bool withUi) : m_withUi(withUi) {
        if (!m_withUi) IUiShow(false);
        FrameShowCursor(false);
        ModelDisableImpostors(true);
        Apply({BEST, BEST, std::max(m_before.shadows, BEST), 0});
    }
    ~CBestLook() {
        if (!m_withUi) IUiShow(true);
        FrameShowCursor(true);
        ModelDisableImpostors(false);
        Apply(m_before);
    }

private:
    static void Apply(const Detail& detail) {
        MapSetPref(MAP_PREF_REFLECTIONS, detail.reflections);
        MapSetPref(MAP_PREF_TEX_QUALITY, detail.terrain);
        AvPrefSet(AV_PREF_SHADOW_DETAIL, detail.shadows);
        for (const EGrMode mode : {GR_MODE_FULLSCREEN, GR_MODE_WINDOWED})
            GrDeviceSetMetric(mode, GR_METRIC_TEXTURE_DETAIL, detail.droppedTextureLevels);
        MapApplyPrefs();
    }

    const bool m_withUi;
    const Detail m_before = {MapGetPref(MAP_PREF_REFLECTIONS), MapGetPref(MAP_PREF_TEX_QUALITY),
                             AvPrefGet(AV_PREF_SHADOW_DETAIL), GrDeviceGetMetric(GR_METRIC_TEXTURE_DETAIL)};
};

CUiScreenCapture::CUiScreenCapture() : m_onWritten(EventRegister(EVENT_SCREENSHOT_WRITTEN, Tell)) {}
CUiScreenCapture::~CUiScreenCapture() = default;

void CUiScreenCapture::Begin(bool withUi) {
    if (m_look) return;
    m_look = std::make_unique<CBestLook>(withUi);
    m_onEndFrame = FrameSubscribe(FRAME_MSG_END_FRAME, [this] { Save(); });
}

void CUiScreenCapture::Save() {
    const Coord2u dims = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
    const auto screen =
        ImgDimsAreValid(dims) ? std::make_shared<CImage>(GR_FORMAT_ARGB8888, dims, 1) : nullptr;
    if (screen && GrDeviceReadBack(*screen)) {
        WorkerPost([screen, folder = GetFolder(), wantsBmp = ParamGetFlag(PARAM_FLAG_BMP)] {
            const Result<std::string> path = Write(*screen, folder, wantsBmp);
            if (!path) LogPrintf(LOG_PLAYER, "The screenshot can't be saved: %s", path.Error());
            EventPost(EVENT_SCREENSHOT_WRITTEN, {path ? StrFromUtf8(PathGetFileName(*path)) : u""});
        });
    } else {
        Tell({});
    }
    m_look.reset();
    m_onEndFrame.reset();
}

Result<std::string> UiScreenGetFileName(const std::string& folder) {
    constexpr uint32_t numbers = 1000;
    TRY(PathCreateDirectory(folder));
    std::bitset<numbers> isUsed;
    uint32_t next = 1;
    for (const PathEntry& entry : PathFindFiles(PathCombine(folder, "vq???.???"), PATH_FIND_FILES)) {
        std::string_view digits = PathGetFileName(entry.path).substr(2, 3);
        const uint32_t number = StrToUnsigned(digits).value_or(0) % numbers;
        isUsed[number] = true;
        next = std::max(next, number + 1);
    }
    if (next == numbers)
        for (next = 1; next < numbers && isUsed[next];) ++next;
    if (next == numbers) return Fail("%s holds as many as it can", folder);
    return PathCombine(folder, StrPrintf("vq%03u.jpg", next));
}
