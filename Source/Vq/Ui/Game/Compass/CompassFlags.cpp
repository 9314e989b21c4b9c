#include "Vq/Ui/Game/Compass/CompassFlags.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Text/Assets.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Compass/Assets.h"

namespace {

const CharHero* FindHero(uint32_t command) {
    const std::span heroes = CharCliGetHeroes();
    return command - 1 < std::min<size_t>(heroes.size(), COMPASS_FLAGS - 1) ? &heroes[command - 1] : nullptr;
}

bool LeadsOthers() {
    return PartyCliIsLeader() &&
           (!PartyCliGetHenchmen(PARTY_OWN).empty() || !PartyCliGetHeroes(PARTY_OWN).empty());
}

// The buttons lie on a ring around a point below the disc's middle. EDGES are the limits between them, as
// sines of the angle from straight down.
constexpr Coord2f RING_MIDDLE = {0, -0.1f};
constexpr float RING_INNER = 0.359375f, RING_OUTER = 0.484375f;
constexpr float EDGES[] = {-0.520667f, -0.251113f, 0.0528229f, 0.337979f, 0.619561f, 0.887481f};

// The sine of the point's angle from straight down; nothing for a point off the ring.
std::optional<float> FindSine(const CompassDisc& disc, Coord2f framePoint) {
    const Coord2f offset = disc.GetOffsetOf(framePoint) - RING_MIDDLE;
    const float radius = std::hypot(offset.x, offset.y);
    if (radius <= RING_INNER || radius >= RING_OUTER || offset.y >= 0) return {};
    return offset.x / radius;
}

bool IsAnyPlaced() {
    for (uint32_t command = 0; command < COMPASS_FLAGS; ++command)
        if (CompassFlagGet(command)) return true;
    return false;
}

// The pictures overlap: each shows its button where that lies on the ring.
RectF GetRect(const CompassDisc& disc, uint32_t button) {
    constexpr float SIDE = 64, STEP = 32;
    const Coord2f at =
        button == COMPASS_BUTTON_CLEAR ? Coord2f{165, 14} : Coord2f{53 + STEP * float(button), -1};
    const float unit = disc.side / 256;
    const Coord2f corner = disc.FromOffset(RING_MIDDLE - Coord2f{0.5f, 0.5f}) + at * unit;
    return RectF::At(corner, {SIDE * unit, SIDE * unit});
}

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
    if (!MissionCliIsInGameMap() || command >= COMPASS_FLAGS) return false;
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
    const std::optional<float> sine = FindSine(disc, framePoint);
    if (!sine) return {};
    for (uint32_t button = 0; button <= COMPASS_BUTTON_CLEAR; ++button)
        if (*sine > EDGES[button] && *sine < EDGES[button + 1])
            return button == COMPASS_BUTTON_CLEAR && !IsAnyPlaced() ? std::nullopt : std::optional(button);
    return {};
}

// Part of the ring lies over the disc, and doesn't count.
bool CompassFanHolds(const CompassDisc& disc, Coord2f framePoint) {
    return FindSine(disc, framePoint) && !disc.Holds(framePoint);
}

CodedView CompassButtonDescribe(uint32_t button) {
    if (button == COMPASS_BUTTON_CLEAR) return TextEncodeId(TEXT_CANCEL);
    if (CompassFlagGet(button)) return TextEncodeId(TEXT_COMPASS_TAKE_AWAY);
    if (!button) return TextEncodeId(PartyCliIsLeader() ? TEXT_COMPASS_SEND_PARTY : TEXT_COMPASS_SEND_HEROES);
    const AgentId hero = CompassFlagGetHero(button);
    return hero ? TextEncodeId(TEXT_COMPASS_SEND_HERO, CharCliAgentGetName(hero)) : CodedView();
}

void CompassButtonsDraw(FrameId frame, const CompassDisc& disc, const CompassButtonsState& state,
                        uint32_t layer) {
    enum { NORMAL, HOVERED, PLACED, HOVERED_ON, ACTIVE, UNAVAILABLE, CLEAR };
    const auto draw = [&](uint32_t button, uint32_t image) {
        FrameAddImage(frame, GetRect(disc, button), UiArtGetImages<PICTURE_COMPASS_BUTTONS>(), image, layer);
    };
    for (uint32_t command = 0; command < COMPASS_BUTTONS; ++command) {
        const bool isPlaced = CompassFlagGet(command).has_value(), isActive = command == state.command;
        const uint32_t look = !CompassFlagIsAvailable(command) ? UNAVAILABLE
                              : state.hovered == command       ? (isPlaced || isActive ? HOVERED_ON : HOVERED)
                              : isActive                       ? ACTIVE
                              : isPlaced                       ? PLACED
                                                               : NORMAL;
        draw(command, look * COMPASS_BUTTONS + command);
    }
    const uint32_t clear = !IsAnyPlaced() ? 2 : state.hovered == COMPASS_BUTTON_CLEAR ? 1 : 0;
    draw(COMPASS_BUTTON_CLEAR, CLEAR * COMPASS_BUTTONS + clear);
}
