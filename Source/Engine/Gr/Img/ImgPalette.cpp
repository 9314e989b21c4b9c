#include "Engine/Gr/Img/ImgPalette.h"

#include "Base/Rtl/Array.h"

namespace {

// Colour space is cut into cells that overlap by half, so that a colour finds its near neighbours in the cell
// whose middle it is nearest to. Cell k holds the channel values from 16k to 16k + 31.
constexpr uint32_t CELLS = 15;

constexpr uint32_t GetNearestCell(uint32_t value) { return ((value + 8) >> 4) - (value > 7) - (value > 247); }

struct Entry {
    uint8_t index;
    uint8_t channels[3];  // red, green, blue
};
using Entries = TArray<Entry>;

uint32_t GetDistance(const Entry& entry, const uint32_t (&color)[3]) {
    uint32_t sum = 0;
    for (uint32_t c = 0; c < 3; ++c) {
        const int difference = static_cast<int>(entry.channels[c]) - static_cast<int>(color[c]);
        sum += static_cast<uint32_t>(difference * difference);
    }
    return sum;
}

Entries FilterByCell(const Entries& entries, uint32_t channel, uint32_t cell) {
    Entries found;
    for (const Entry& entry : entries)
        if (entry.channels[channel] / 16 - cell < 2) found.Add(entry);
    return found;
}

// For cells that hold no entry. Of equals the last one counts.
Entry FindNearest(const Entries& entries, const uint32_t (&color)[3]) {
    Entry nearest = entries[0];
    for (const Entry& entry : entries)
        if (GetDistance(entry, color) <= GetDistance(nearest, color)) nearest = entry;
    return nearest;
}

}  // namespace

ImgPalInverse::ImgPalInverse(const ImgPalette& palette)
    : m_indices(std::make_unique<uint8_t[]>(TRANSPARENT + 1)) {
    Entries opaque;
    uint32_t clearest = 0;
    for (uint32_t i = 0; i < palette.size(); ++i) {
        const uint32_t color = palette[i];
        if (color >> 24 < palette[clearest] >> 24) clearest = i;
        if (color >> 31)
            opaque.Add({static_cast<uint8_t>(i),
                        {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8),
                         static_cast<uint8_t>(color)}});
    }
    std::fill_n(m_indices.get(), TRANSPARENT + 1, static_cast<uint8_t>(clearest));
    if (opaque.IsEmpty()) return;

    Entries cells[CELLS][CELLS][CELLS];
    for (uint32_t red = 0; red < CELLS; ++red) {
        const Entries byRed = FilterByCell(opaque, 0, red);
        for (uint32_t green = 0; green < CELLS; ++green) {
            const Entries byGreen = FilterByCell(byRed, 1, green);
            for (uint32_t blue = 0; blue < CELLS; ++blue) {
                Entries& cell = cells[red][green][blue];
                cell = FilterByCell(byGreen, 2, blue);
                if (cell.IsEmpty())
                    cell.Add(FindNearest(opaque, {red * 16 + 16, green * 16 + 16, blue * 16 + 16}));
            }
        }
    }
    for (uint32_t key = 0; key < TRANSPARENT; ++key) {
        const uint32_t color[3] = {ImgPrecWiden(8, 5, key >> 11), ImgPrecWiden(8, 6, key >> 5 & 63),
                                   ImgPrecWiden(8, 5, key & 31)};
        const Entries& near =
            cells[GetNearestCell(color[0])][GetNearestCell(color[1])][GetNearestCell(color[2])];
        const Entry* best = near.data();
        for (const Entry& entry : near)
            if (GetDistance(entry, color) < GetDistance(*best, color)) best = &entry;
        m_indices[key] = best->index;
    }
}

bool ImgPalHasAlpha(const ImgPalette& palette) {
    return std::any_of(palette.begin(), palette.end(), [](uint32_t color) { return color >> 24 != 255; });
}
