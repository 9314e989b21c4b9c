#include "Vq/Main/Models.h"

#include "Base/File/PendingFile.h"
#include "Engine/Event/Event.h"
#include "Engine/Map/Map.h"
#include "Engine/Model/Model.h"

namespace {

constexpr FileId EFFECTS_FILE = 0x325AF;

// The views that show models drive their clock.
class Models {
public:
    Models() {
        ModelSetKeepUnusedData(true);
        ModelImpostorsInit();
        LoadEffects();
    }
    ~Models() {
        MapDestroy();  // its props are the last models
        ModelImpostorsRelease();
        ModelShutdown();
    }

private:
    // At the first start the file may still be on its way.
    void LoadEffects() {
        if (!m_effects || m_effects->Wait() != FILE_READY) return;
        ModelEffectsLoad(EFFECTS_FILE);
        m_effects.reset();
    }

    std::optional<CPendingFile> m_effects{EFFECTS_FILE};
    EventHandler m_onTick = EventRegister(EVENT_TICK, [this] { LoadEffects(); });
};

}  // namespace

Result<ModuleState> ModelsStart() { return std::make_shared<Models>(); }
