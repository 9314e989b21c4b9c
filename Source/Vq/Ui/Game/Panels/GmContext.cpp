#include "Vq/Ui/Game/Panels/GmContext.h"

#include "Vq/Char/Cli/CharCli.h"

namespace {

struct Holder;
Holder* s_context = nullptr;

struct Holder {
    explicit Holder(GmPanels table) : panels(std::move(table)) {
        ASSERT(!s_context);
        s_context = this;
        for (const auto& create : panels.whileLoggedIn) kept.Add(create());
    }
    ~Holder() {
        kept.Clear();
        s_context = nullptr;
    }

    const GmPanels panels;
    GmContext record;
    TArray<std::shared_ptr<void>> kept;
};

const GmHeroCommander* FindCommander(uint32_t GmHeroCommander::*member, uint32_t value) {
    const TArray<GmHeroCommander>& commanders = GmContextGet().heroCommanders;
    const auto found = std::ranges::find(commanders, value, member);
    return found == commanders.end() ? nullptr : &*found;
}

}  // namespace

std::shared_ptr<void> GmContextCreate(GmPanels panels) { return std::make_shared<Holder>(std::move(panels)); }

GmContext& GmContextGet() {
    ASSERT(s_context);
    return s_context->record;
}

const GmHeroCommander* GmHeroCommanderFind(uint32_t hero) {
    return FindCommander(&GmHeroCommander::hero, hero);
}
const GmHeroCommander* GmHeroCommanderGetBySlot(uint32_t slot) {
    return FindCommander(&GmHeroCommander::slot, slot);
}

size_t GmPetGetNumber(AgentId agent) {
    const std::span<const CharPet> pets = CharCliGetPets();
    const auto pet = std::ranges::find(pets, agent, &CharPet::agent);
    return pet == pets.end() ? 0 : CharCliGetHeroes().size() + static_cast<size_t>(pet - pets.begin()) + 1;
}

const GmPanels& GmPanelsGet() {
    static const GmPanels none;
    return s_context ? s_context->panels : none;
}
