#include "Tests/Vq/Main/Player/Deeds.h"

#include "Sandbox/Server/Items/Items.h"
#include "Vq/Const/ConstKey.h"

void DeedGive(CSession& session, std::initializer_list<Ware> wares) {
    ItemsGive(session.stage.client.GetPlayer(), wares);
    session.stage.Wait(0.5f);
}
void DeedOpenBags(CSession& session) {
    session.stage.Command(CONST_KEY_PANEL_ALL_BAGS);
    session.stage.Wait(0.5f);
}

std::span<const Deed> DeedsGetAll() {
    static const TArray<Deed> s_all = [] {
        TArray<Deed> all;
        for (const auto deeds : {DeedsGetOfThings(), DeedsGetOfSkills(), DeedsGetOfPeople()})
            all.Append(deeds);
        return all;
    }();
    return s_all;
}
