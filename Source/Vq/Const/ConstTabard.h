// The design of a guild's cape, and the files of its pictures.
#pragma once

#include "Base/File/FilePath.h"

// As received from the server, so any field may be out of range.
struct GuildTabard {
    uint32_t backgroundColor = 0, patternColor = 0, emblemColor = 0;  // packed guild colours
    uint32_t shape = 0, pattern = 0, emblem = 0;
    uint32_t style = 0;  // the colour of the trim; 0 for none

    bool operator==(const GuildTabard&) const = default;
};

constexpr uint32_t GUILD_TABARD_SHAPES = 9, GUILD_TABARD_PATTERNS = 32, GUILD_EMBLEMS = 174;
constexpr FileId GUILD_TABARD_FILES = 0x212000;

constexpr uint32_t ConstGuildGetTabardShapeCount() { return GUILD_TABARD_SHAPES; }
constexpr uint32_t ConstGuildGetTabardPatternCount() { return GUILD_TABARD_PATTERNS; }
constexpr uint32_t ConstGuildGetEmblemCount() { return GUILD_EMBLEMS; }
// The last two emblems aren't offered to guilds.
constexpr uint32_t ConstGuildGetValidEmblemCount() { return GUILD_EMBLEMS - 2; }

// For an index beyond the table, these functions return the first entry.

struct GuildTabardShape {
    FileId cloth, trim;
};
constexpr GuildTabardShape ConstGuildGetTabardShape(uint32_t index) {
    const FileId cloth = GUILD_TABARD_FILES + 2 * (index < GUILD_TABARD_SHAPES ? index : 0);
    return {cloth, cloth + 1};
}
// The first pattern and the first emblem stand for none, and have no file.
constexpr FileId ConstGuildGetTabardPattern(uint32_t index) {
    return index && index < GUILD_TABARD_PATTERNS ? GUILD_TABARD_FILES + 0x40 + index : 0;
}
constexpr FileId ConstGuildGetEmblem(uint32_t index) {
    return index && index < GUILD_EMBLEMS ? GUILD_TABARD_FILES + 0x100 + index : 0;
}
