#include "Base/File/PendingFile.h"
#include "Engine/Event/Event.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Gadget/Cli/GadgetCli.h"
#include "Vq/Item/Cli/ItemCli.h"

bool CpsInitialize() {
    ItemCliSetOnChange(CpsRefreshItem);
    GadgetCliSetTabardPainter([](const HGrTexture& texture, const GuildTabard& tabard, uint32_t colorId) {
        CpsBlitTeamColors(texture, CPS_RESOLUTION_FULL, colorId, &tabard);
    });
    const Result<void> loaded = CpsDataLoad(CPS_DATA_FILE);
    if (loaded) return true;
    AlertShow(loaded.Error());
    EventQuit();
    return false;
}

bool CpsIsReady() { return CpsDataGetItem(1) || (!FileIsOnItsWay(CPS_DATA_FILE) && CpsInitialize()); }
