#include "Tests/Vq/ClientStage/ClientStage.h"

#include <ctime>

#include "Engine/Gr/Ddi/DdiServices.h"
#include "Engine/Gr/Dx9/Dx9Driver.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Sandbox/Content/Paint/Png.h"
#include "Tests/UiTest/UiStage.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Ui/Link/UiLink.h"

namespace {

constexpr char HOME_VARIABLE[] = "TESSARINE_HOME";

// A real driver, but for what would be drawn on a screen that nobody looks at: without a GPU, that is
// nearly all of a test's time.
class CThriftyDriver final : public IDdiDriver {
public:
    EGrInterface interface = GR_INTERFACE_GLES3;
    Coord2u size = {};
    bool isWatched = false;
    double seconds = 0;

    EDdiResult Execute(uint32_t deviceId, std::span<const DdiCommand> commands) override {
        const double began = ClientStageGetThreadSeconds();
        TArray<DdiCommand> kept;
        for (const DdiCommand& command : commands) {
            if (const auto* create = std::get_if<DdiCmdCreateContext>(&command))
                m_textures = &create->services->textures;
            if (const auto* target = std::get_if<DdiCmdSetTarget>(&command))
                m_isOnScreen = IsScreen(target->textureId);
            kept.Add(command);
            if (auto* batch = std::get_if<DdiCmdDrawBatch>(&kept[kept.Count() - 1]);
                batch && m_isOnScreen && !isWatched)
                batch->draws = {};
        }
        const EDdiResult result = GetReal().Execute(deviceId, kept);
        seconds += ClientStageGetThreadSeconds() - began;
        return result;
    }
    std::optional<GrAdapterInfo> GetAdapter(uint32_t adapter) override {
        return GetReal().GetAdapter(adapter);
    }
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t adapter, uint32_t index) override {
        return GetReal().GetDisplayMode(adapter, index);
    }

private:
    // Or its stand-in for post-processing.
    bool IsScreen(uint32_t texture) const {
        return texture == DDI_INVALID_ID || m_textures->GetInfo(texture).dims == size;
    }

    IDdiDriver& GetReal() {
        if (interface == GR_INTERFACE_DX9) return m_dx9;
        return m_gles3;
    }

    CGles3Driver m_gles3;
    CDx9Driver m_dx9;
    IDdiTextures* m_textures = nullptr;
    bool m_isOnScreen = true;
} s_driver;

void SetSize(Coord2u pixels) {
    if (!pixels.x || !pixels.y) return;
    s_driver.size = pixels;
    GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_WIDTH, pixels.x);
    GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_HEIGHT, pixels.y);
}

void SetSwitches(std::vector<std::string> switches) {
    switches.push_back("-nosound");
    std::vector<char*> arguments;
    for (std::string& each : switches) arguments.push_back(each.data());
    ParamReset();
    ASSERT(ParamParse(arguments));
}

FrameId GetPregame(FrameId game) {
    constexpr uint32_t pregameCode = 5;
    return FrameGetChild(game, pregameCode);
}

}  // namespace

CClientStageGround::CClientStageGround(const ClientStageDesc& desc, const std::string& folder)
    : m_interface(desc.interface) {
    setenv(HOME_VARIABLE, folder.c_str(), 1);
    SetSwitches(desc.switches);
    AlertSetUnattended();
    PrefLoadProfile(desc.preferences);
    PropContextGet()->GetRandom().Init(1);

    IDdiDriver* const blind = desc.driver ? desc.driver : &m_recorder;
    s_driver.interface = m_interface;
    DdiDriverRegister(m_interface, desc.draws ? &s_driver : blind);
    m_screen = GrDeviceCreate(m_interface);
    ASSERT(m_screen);
    GrDeviceSetMode(GR_MODE_HIDDEN);
    GrTextureLimitUpdates(false);
    SetSize(desc.size);
    InputPost(INPUT_WINDOW_SIZE, desc.size);
    InputPost(INPUT_WINDOW_DPI, {96, 96});

    m_onResize = EventRegister(INPUT_WINDOW_SIZE, SetSize, INT_MAX);
    // Files that are on their way arrive first, so that no test depends on the disk's speed.
    const auto onStep = [this] {
        m_recorder.Clear();
        UiStageLoadTexts();
        GrTextureFinishLoads();
    };
    m_onStep = EventRegister(EVENT_TICK, onStep, INT_MAX);
}

CClientStageGround::~CClientStageGround() {
    m_screen.Close();
    DdiDriverRegister(m_interface, nullptr);
    GrTextureLimitUpdates(true);
    while (InputPoll()) {
    }
    ParamReset();
    unsetenv(HOME_VARIABLE);
}

CClientStage::CClientStage(const ClientStageDesc& desc)
    : CGameStage({.hasNoClient = true, .recording = desc.recording}),
      CClientStageGround(desc, m_stateFolder),
      ui([this](uint32_t ms) {
          loop.Advance(ms);
          loop.Settle();
          context.Step();
      }),
      m_draws(desc.draws) {
    UiBrowserSet([this](std::string_view address) {
        openedAddresses.emplace_back(address);
        return true;
    });
    ASSERT(m_modules.emplace().Start(
        {loop, sandbox->GetServersForClient(desc.isByPortal), desc.screens, m_screen}));
    Settle();
    ui.Step();
}

CClientStage::~CClientStage() {
    m_modules.reset();
    loop.Settle();
    UiBrowserSet({});
}

void CClientStage::Choose(const Character& character) {
    const NetLoginResult login = LogIn(*sandbox->accounts->Get(character.account));
    ASSERT(login.result == NET_SUCCESS);
    FrameNotify(GetPregame(GetGameFrame()), UI_PREGAME_NOTIFY_LOGGED_IN, login);
    constexpr uint32_t conciseTextOfferCode = 7;
    FrameDestroy(FrameGetChild(GetGameFrame(), conciseTextOfferCode));
    ui.Step();
}

void CClientStage::BeginPlay(const Character& character, uint32_t mission) {
    const NetCharacterInfo info = NetGameClientFindCharacter(character.info.name).value();
    FrameNotify(GetPregame(GetGameFrame()), UI_PREGAME_NOTIFY_PLAY,
                {info.id, info.name, info.summary, {}, mission});
}

Character CClientStage::Play(std::u16string_view name, uint32_t mission, uint32_t profession) {
    const Character character = MakeCharacter(name, profession);
    Choose(character);
    BeginPlay(character, mission);
    WaitForGame();
    return character;
}

void CClientStage::WaitForGame() {
    constexpr uint32_t loadingCode = 0, longStepMs = 250;
    ui.WaitFor([] { return UiGetState() == UI_STATE_GAME; });
    // Few steps, since each may draw the whole map.
    for (int step = 0; step < 40 && FrameGetChild(GetGameFrame(), loadingCode); ++step) ui.Step(longStepMs);
}

FrameId CClientStage::GetGameFrame() const {
    return FrameFindChild(FrameFindChild(FrameGetRoot(), u"Root"), u"Game");
}

void CClientStage::Photograph(std::string_view name) {
    if (!m_draws) return;
    Watch(true);
    ASSERT(PngWrite(StrPrintf("Build/Gallery/%s.png", name), ui.Picture()));
    Watch(false);
}

void CClientStage::Watch(bool isWatched) { s_driver.isWatched = isWatched; }
double CClientStage::GetDriverSeconds() const { return s_driver.seconds; }

double ClientStageGetThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
