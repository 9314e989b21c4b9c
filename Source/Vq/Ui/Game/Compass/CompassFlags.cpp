#include "Vq/Ui/Game/Compass/CompassFlags.h"

#include "Base/Rtl/Math.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

const CharHero* FindHero(uint32_t command) {
    const std::span heroes = CharCliGetHeroes();
    return command - 1 < std::min<size_t>(heroes.size(), COMPASS_FLAGS - 1) ? &heroes[command - 1] : nullptr;
}

bool LeadsOthers() {
    return PartyCliIsLeader() &&
           (!PartyCliGetHenchmen(PARTY_OWN).empty() || !PartyCliGetHeroes(PARTY_OWN).empty());
}

// They stand on a ring that is a little wider than the disc, and count clockwise from the lower left.
constexpr float RING_INNER = 0.385f, RING_OUTER = 0.525f;
constexpr float ANGLES[] = {-0.66f, -0.33f, 0, 0.33f, 0.66f};  // radians, from straight below

}  // namespace

AgentId CompassFlagGetHero(uint32_t command) {
    const CharHero* hero = FindHero(command);
    return hero ? hero->agent : 0;
}

std::optional<AgentPoint> CompassFlagGet(uint32_t command) {
    if (!command) return CharCliPartyFlagGet();
    const CharHero* hero = FindHero(command);
    return hero ? hero->flag : std::nullopt;
}

bool CompassFlagIsAvailable(uint32_t command) {
    if (MissionCliGetMap() != MISSION_MAP_GAME || command >= COMPASS_FLAGS) return false;
    return command ? FindHero(command) != nullptr : !CharCliGetHeroes().empty() || LeadsOthers();
}

void CompassFlagPlace(uint32_t command, const std::optional<AgentPoint>& point) {
    if (!command) return CharCliPartyPlaceFlag(point);
    if (const AgentId hero = CompassFlagGetHero(command)) CharCliHeroPlaceFlag(hero, point);
}

void CompassFlagClearAll() {
    for (uint32_t command = 0; command < COMPASS_FLAGS; ++command)
        if (CompassFlagGet(command)) CompassFlagPlace(command, {});
}

void CompassFlagShowAll() {
    for (uint32_t command = 0; command < std::min(COMPASS_FLAGS, AV_FLAGS); ++command)
        if (const std::optional<AgentPoint> flag = CompassFlagGet(command))
            AvFlagSet(command, *flag);
        else
            AvFlagClear(command);
}

bool CompassButtonsAreWanted() { return CompassFlagIsAvailable(0); }

std::optional<uint32_t> CompassButtonFind(const CompassDisc& disc, Coord2f framePoint) {
    const Coord2f offset = disc.GetOffsetOf(framePoint);
    const float radius = std::hypot(offset.x, offset.y);
    if (radius < RING_INNER || radius > RING_OUTER || offset.y >= 0) return {};
    const float angle = std::atan2(offset.x, -offset.y), half = (ANGLES[1] - ANGLES[0]) / 2;
    for (uint32_t button = 0; button < std::size(ANGLES); ++button)
        if (std::abs(angle - ANGLES[button]) < half) return button;
    return {};
}

RectF CompassButtonGetRect(const CompassDisc& disc, uint32_t button) {
    constexpr float HALF = 0.0625f, RADIUS = (RING_INNER + RING_OUTER) / 2;
    const float angle = ANGLES[button];
    const Coord2f middle = disc.FromOffset(Coord2f{std::sin(angle), -std::cos(angle)} * RADIUS);
    const float half = HALF * disc.side;
    return {middle.x - half, middle.y - half, middle.x + half, middle.y + half};
}
