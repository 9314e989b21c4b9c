// A guild's tabard in messages.
#pragma once

#include "Vq/Const/ConstTabard.h"

struct GuildMsgTabard {
    static constexpr uint32_t STYLES = 14;

    uint8_t backgroundColor, patternColor, emblemColor, shape, pattern;
    uint16_t emblem;
    uint8_t style;

    bool IsValid() const { return style < STYLES; }
    GuildTabard Get() const {
        return {backgroundColor, patternColor, emblemColor, shape, pattern, emblem, style};
    }
};
