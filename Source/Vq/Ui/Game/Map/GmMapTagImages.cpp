#include "Vq/Ui/Game/Map/GmMapTagImages.h"

#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Game/Map/Assets.h"

namespace {

constexpr GmMapTagArt Centered(const PictureAsset& picture, float side, Coord2f empty, bool isGlow = false) {
    return {picture, {side, side}, {empty.x, empty.y, empty.x, empty.y}, {side / 2, side / 2}, isGlow};
}
constexpr GmMapTagArt Plaque(const PictureAsset& picture) {
    return {picture, {64, 64}, {8, 2, 8, 2}, {30, 40}};
}
// A pin's point stands on the place.
constexpr GmMapTagArt Pin(const PictureAsset& picture, bool isGlow = false) {
    return {picture, {32, 32}, {2, 0, 2, 0}, {16, 2}, isGlow};
}
constexpr bool GLOW = true;

constexpr GmMapTagArt
    // The oldest world
    TOWN = Plaque(PICTURE_TAG_TOWN),
    ARENA = Plaque(PICTURE_TAG_ARENA), HALL = Plaque(PICTURE_TAG_HALL), MEETING = Plaque(PICTURE_TAG_MEETING),
    OUTPOST = {PICTURE_TAG_OUTPOST, {32, 32}, {3, 2, 3, 2}, {15, 20}},
    BEACON = Centered(PICTURE_TAG_BEACON, 128, {40, 27}),
    QUAY = {PICTURE_TAG_QUAY, {128, 128}, {15, 15, 23, 23}, {64, 64}},
    SMALL_QUAY = Centered(PICTURE_TAG_QUAY_SMALL, 64, {10, 10}),
    STORY = Centered(PICTURE_TAG_STORY, 128, {40, 27}),
    STORY_GLOW = Centered(PICTURE_TAG_STORY_GLOW, 128, {40, 27}, GLOW),
    STORY_WON = Centered(PICTURE_TAG_STORY_WON, 128, {40, 27}),
    STORY_MASTERED = Centered(PICTURE_TAG_STORY_MASTERED, 128, {40, 27}), PIN = Pin(PICTURE_TAG_PINS),
    PIN_GLOW = Pin(PICTURE_TAG_PINS_GLOW, GLOW),
    // The far coast
    FAR_TOWN = Centered(PICTURE_TAG_FAR_TOWN, 128, {30, 30}),
    FAR_ARENA = Centered(PICTURE_TAG_FAR_ARENA, 128, {28, 22}),
    FAR_OUTPOST = Centered(PICTURE_TAG_FAR_OUTPOST, 64, {7, 2}),
    FAR_CHALLENGE = Centered(PICTURE_TAG_FAR_CHALLENGE, 128, {28, 22}),
    FAR_STORY = Centered(PICTURE_TAG_FAR_STORY, 128, {30, 30}),
    FAR_GLOW = Centered(PICTURE_TAG_FAR_GLOW, 128, {30, 30}, GLOW),
    FAR_FIRST = Centered(PICTURE_TAG_FAR_FIRST, 128, {30, 30}),
    FAR_SECOND = Centered(PICTURE_TAG_FAR_SECOND, 128, {30, 30}),
    FAR_THIRD = Centered(PICTURE_TAG_FAR_THIRD, 128, {30, 30}),
    FAR_HOLDER = Centered(PICTURE_TAG_FAR_HOLDER, 64, {16, 13}),
    // Two later worlds
    BORDER_TOWN = Centered(PICTURE_TAG_BORDER_TOWN, 128, {20, 20}),
    BORDER_ARENA = Centered(PICTURE_TAG_BORDER_ARENA, 128, {18, 18}),
    BORDER_OUTPOST = Centered(PICTURE_TAG_BORDER_OUTPOST, 128, {36, 36}),
    BORDER_CHALLENGE = Centered(PICTURE_TAG_BORDER_CHALLENGE, 128, {23, 16}),
    BORDER_STORY = Centered(PICTURE_TAG_BORDER_STORY, 128, {18, 18}),
    BORDER_FIRST = Centered(PICTURE_TAG_BORDER_FIRST, 128, {18, 18}),
    BORDER_SECOND = Centered(PICTURE_TAG_BORDER_SECOND, 128, {18, 18}),
    BORDER_THIRD = Centered(PICTURE_TAG_BORDER_THIRD, 128, {18, 18}),
    UNDER_TOWN = Centered(PICTURE_TAG_UNDER_TOWN, 128, {20, 20}),
    UNDER_OUTPOST = Centered(PICTURE_TAG_UNDER_OUTPOST, 128, {36, 36}),
    UNDER_SIGHT = Centered(PICTURE_TAG_UNDER_SIGHT, 128, {21, 21}),
    UNDER_CHALLENGE = Centered(PICTURE_TAG_UNDER_CHALLENGE, 128, {23, 16}),
    UNDER_STORY = Centered(PICTURE_TAG_UNDER_STORY, 128, {18, 18}),
    UNDER_FIRST = Centered(PICTURE_TAG_UNDER_FIRST, 128, {18, 18}),
    UNDER_SECOND = Centered(PICTURE_TAG_UNDER_SECOND, 128, {18, 18}),
    UNDER_THIRD = Centered(PICTURE_TAG_UNDER_THIRD, 128, {18, 18}),
    LATE_GLOW = Centered(PICTURE_TAG_LATE_GLOW, 128, {18, 18}, GLOW),
    // Places that stand for another, and what can be cleared of foes
    PASSAGE = Centered(PICTURE_TAG_PASSAGE, 128, {17, 17}),
    PASSAGE_GLOW = Centered(PICTURE_TAG_PASSAGE_GLOW, 128, {17, 17}, GLOW),
    SMALL_PASSAGE = Centered(PICTURE_TAG_PASSAGE, 64, {8, 8}),
    SMALL_PASSAGE_GLOW = Centered(PICTURE_TAG_PASSAGE_GLOW, 64, {8, 8}, GLOW),
    RIFT = Centered(PICTURE_TAG_RIFT, 64, {0, 0}), SMALL_RIFT = Centered(PICTURE_TAG_RIFT, 32, {0, 0}),
    DEPTHS = Centered(PICTURE_TAG_DEPTHS, 64, {16, 9}), DUNGEON = Centered(PICTURE_TAG_DUNGEON, 64, {12, 12}),
    // In hard mode
    HARD_COUNTRY = {PICTURE_TAG_HARD_COUNTRY, {256, 64}, {}, {128, 56}},
    HARD_DEPTHS = Centered(PICTURE_TAG_HARD_DEPTHS, 64, {16, 9}),
    HARD_DUNGEON = Centered(PICTURE_TAG_HARD_DUNGEON, 64, {12, 12}),
    HARD_STORY = Centered(PICTURE_TAG_HARD_STORY, 128, {18, 18}),
    HARD_GLOW = Centered(PICTURE_TAG_HARD_GLOW, 128, {18, 18}, GLOW),
    HARD_FIRST = Centered(PICTURE_TAG_HARD_FIRST, 128, {18, 18}),
    HARD_SECOND = Centered(PICTURE_TAG_HARD_SECOND, 128, {18, 18}),
    HARD_THIRD = Centered(PICTURE_TAG_HARD_THIRD, 128, {18, 18}),
    HARD_MASTERED = Centered(PICTURE_TAG_HARD_MASTERED, 128, {18, 18});

constexpr uint32_t PASSAGES[] = {MISSION_PASSAGE, MISSION_STAIR},
                   RIFTS[] = {MISSION_FIRST_RIFT, MISSION_SECOND_RIFT, MISSION_THIRD_RIFT};

class CTagImages {
public:
    explicit CTagImages(const GmMapTagState& state) : m_state(state) {}

    TArray<GmMapTagImage> Take() {
        const bool isCommon = m_state.isSmall || m_state.flags & MISSION_FLAG_BY_PORT;
        if (m_state.flags & MISSION_FLAG_TRAVEL_TO_SUCCESSOR)
            AddPassage();
        else if (m_state.world >= WORLDS_WITH_MISSIONS)
            AddUnknown();
        else if (isCommon)
            AddCommon();
        else if (m_state.world == WORLD_FAR_COAST)
            AddFar();
        else if (m_state.world == WORLD_BORDER)
            AddBorder();
        else if (m_state.world == WORLD_UNDER)
            AddUnder();
        else
            AddCommon();
        return std::move(m_images);
    }

private:
    void Add(const GmMapTagArt& art, uint32_t cell = 0) { m_images.Add({MAP_TAG_ART, &art, cell}); }
    void AddPulse(const GmMapTagArt& art, uint32_t cell = 0) {
        m_images.Add({MAP_TAG_ART, &art, cell, true});
    }
    void AddPlate(const GmMapTagArt& art) { Add(art, m_state.isHovered); }
    void AddUnknown() { m_images.Add({MAP_TAG_UNKNOWN, nullptr, m_state.isHovered}); }
    void AddHolder() {
        if (m_state.faction == MISSION_FACTION_NONE) return;
        m_images.Add({MAP_TAG_HOLDER, &FAR_HOLDER, m_state.isHovered});
        m_images.Add({MAP_TAG_EMBLEM, nullptr, m_state.isHovered});
    }

    void AddPassage() {
        if (std::ranges::count(PASSAGES, m_state.mission)) {
            Add(m_state.isSmall ? SMALL_PASSAGE : PASSAGE);
            AddPlate(m_state.isSmall ? SMALL_PASSAGE_GLOW : PASSAGE_GLOW);
        } else if (std::ranges::count(RIFTS, m_state.mission)) {
            AddPlate(m_state.isSmall ? SMALL_RIFT : RIFT);
        } else {
            AddUnknown();
        }
    }

    void AddCommon() {
        if (m_state.flags & MISSION_FLAG_BY_PORT) return AddPlate(m_state.isSmall ? SMALL_QUAY : QUAY);
        if (m_state.isSmall) return AddPin();
        switch (m_state.icon) {
            case MISSION_TYPE_ARENA:
            case MISSION_TYPE_TEAM_ARENA:
            case MISSION_TYPE_DUEL_HALL: return AddPlate(ARENA);
            case MISSION_TYPE_COUNTRY:
                if (m_state.inHardMode) Add(HARD_COUNTRY, !m_state.isCleared);
                return;
            case MISSION_TYPE_GUILD_HALL: return AddPlate(HALL);
            case MISSION_TYPE_STORY: return AddStory();
            case MISSION_TYPE_OUTPOST: return AddPlate(OUTPOST);
            case MISSION_TYPE_CHALLENGE: return AddPlate(BEACON);
            case MISSION_TYPE_TOWN: return AddPlate(TOWN);
            case MISSION_TYPE_DEPTHS:
                return Add(m_state.inHardMode ? HARD_DEPTHS : DEPTHS, m_state.hasFirstGoal);
            case MISSION_TYPE_DUNGEON:
                return Add(m_state.inHardMode ? HARD_DUNGEON : DUNGEON, m_state.hasFirstGoal);
            case MISSION_TYPE_INTERNATIONAL: return AddPlate(MEETING);
            default: AddUnknown();
        }
    }

    // A kind of pin has several pictures. The mission's number chooses one, so a place always has the same.
    void AddPin() {
        const auto add = [&](uint32_t first, uint32_t end) {
            const uint32_t cell = first + m_state.mission % (end - first);
            Add(PIN, cell);
            if (IsUnfinished()) AddPulse(PIN_GLOW, cell);
        };
        switch (m_state.icon) {
            case MISSION_TYPE_STORY:
            case MISSION_TYPE_LADDER:
            case MISSION_TYPE_TRAINING:
            case MISSION_TYPE_TRIAL: return add(0, 5);
            case MISSION_TYPE_TOWN:
            case MISSION_TYPE_INTERNATIONAL: return add(5, 10);
            case MISSION_TYPE_ARENA:
            case MISSION_TYPE_TEAM_ARENA:
            case MISSION_TYPE_DUEL_HALL: return add(10, 15);
            case MISSION_TYPE_GUILD_HALL: return add(15, 16);
            default: return;
        }
    }

    bool IsUnfinished() const {
        const bool isStory = m_state.icon == MISSION_TYPE_STORY;
        switch (m_state.world) {
            case 0: return isStory && !m_state.hasFirstGoal;
            case WORLD_FAR_COAST: return (isStory || m_state.icon == MISSION_TYPE_LADDER) && !m_state.medal;
            case WORLD_BORDER:
            case WORLD_UNDER: return isStory && !m_state.medal;
            default: return false;
        }
    }

    void AddStory() {
        const bool isHard = m_state.inHardMode;
        if (m_state.hasSecondGoal) Add(isHard ? HARD_SECOND : STORY_MASTERED);
        if (m_state.hasFirstGoal) Add(isHard ? HARD_FIRST : STORY_WON);
        const bool isMastered = m_state.hasFirstGoal && m_state.hasSecondGoal;
        AddPlate(isHard ? isMastered ? HARD_MASTERED : HARD_STORY : STORY);
        if (IsUnfinished()) AddPulse(isHard ? HARD_GLOW : STORY_GLOW);
    }

    // On the later worlds a mission's medal has three stages.
    struct Stages {
        const GmMapTagArt &plate, &first, &second, &third, &glow;
    };
    void AddStages(const Stages& normal) {
        static constexpr Stages HARD = {HARD_STORY, HARD_FIRST, HARD_SECOND, HARD_THIRD, HARD_GLOW};
        const Stages& stages = m_state.inHardMode ? HARD : normal;
        if (!m_state.inHardMode) AddPlate(stages.plate);
        if (m_state.world == WORLD_FAR_COAST) AddHolder();
        if (m_state.medal > 0) Add(stages.first);
        if (m_state.medal > 1) Add(stages.second);
        if (m_state.medal > 2) Add(stages.third);
        if (IsUnfinished()) AddPulse(stages.glow);
        if (m_state.inHardMode) AddPlate(m_state.medal > 2 ? HARD_MASTERED : HARD_STORY);
    }

    void AddFar() {
        const auto addHeld = [&](const GmMapTagArt& art) {
            AddPlate(art);
            AddHolder();
        };
        switch (m_state.icon) {
            case MISSION_TYPE_ARENA:
            case MISSION_TYPE_TEAM_ARENA:
            case MISSION_TYPE_DUEL_HALL: return AddPlate(FAR_ARENA);
            case MISSION_TYPE_COUNTRY:
            case MISSION_TYPE_DUNGEON: return AddCommon();
            case MISSION_TYPE_STORY:
            case MISSION_TYPE_LADDER:
                return AddStages({FAR_STORY, FAR_FIRST, FAR_SECOND, FAR_THIRD, FAR_GLOW});
            case MISSION_TYPE_TRAINING:
            case MISSION_TYPE_TRIAL: return addHeld(FAR_CHALLENGE);
            case MISSION_TYPE_OUTPOST: return addHeld(FAR_OUTPOST);
            case MISSION_TYPE_TOWN: return addHeld(FAR_TOWN);
            default: AddUnknown();
        }
    }

    void AddBorder() {
        switch (m_state.icon) {
            case MISSION_TYPE_ARENA: return AddPlate(BORDER_ARENA);
            case MISSION_TYPE_COUNTRY:
            case MISSION_TYPE_DUNGEON: return AddCommon();
            case MISSION_TYPE_STORY:
                return AddStages({BORDER_STORY, BORDER_FIRST, BORDER_SECOND, BORDER_THIRD, LATE_GLOW});
            case MISSION_TYPE_TRIAL: return AddPlate(BORDER_CHALLENGE);
            case MISSION_TYPE_OUTPOST: return AddPlate(BORDER_OUTPOST);
            case MISSION_TYPE_TOWN: return AddPlate(BORDER_TOWN);
            default: AddUnknown();
        }
    }

    void AddUnder() {
        switch (m_state.icon) {
            case MISSION_TYPE_COUNTRY: return AddCommon();
            case MISSION_TYPE_STORY:
                return AddStages({UNDER_STORY, UNDER_FIRST, UNDER_SECOND, UNDER_THIRD, LATE_GLOW});
            case MISSION_TYPE_TOURNAMENT: return AddPlate(UNDER_SIGHT);
            case MISSION_TYPE_TRIAL: return AddPlate(UNDER_CHALLENGE);
            case MISSION_TYPE_OUTPOST: return AddPlate(UNDER_OUTPOST);
            case MISSION_TYPE_TOWN: return AddPlate(UNDER_TOWN);
            default: AddUnknown();
        }
    }

    const GmMapTagState& m_state;
    TArray<GmMapTagImage> m_images;
};

}  // namespace

TArray<GmMapTagImage> GmMapGetTagImages(const GmMapTagState& state) { return CTagImages(state).Take(); }
