// What can be meant in the game: tables with one row for each thing, for whoever adds something to it.
#pragma once

#include "Tests/Vq/Main/Player/Hand.h"

enum EDeedTraits : uint32_t {
    DEED_TYPES = 0x1,   // what is typed meanwhile belongs to it
    DEED_PRESET = 0x2,  // Escape leaves the amount that stands there at first, and buys so many
    DEED_YIELDS = 0x4,  // what she gets is a matter of luck, and stands in no `change`
};

struct Deed {
    std::string_view name;
    // Gives her what it takes, and brings her to where it is done. Her bags are empty, but for the gold.
    void (*prepare)(CSession& session);
    // False when he gave up.
    bool (*act)(CHand& hand);
    // What it changes in the books, as BooksCompare tells it.
    std::string_view change;
    uint32_t traits = 0;
};

std::span<const Deed> DeedsGetAll();
std::span<const Deed> DeedsGetOfThings();
std::span<const Deed> DeedsGetOfSkills();
std::span<const Deed> DeedsGetOfPeople();

// For several of them to prepare with

void DeedGive(CSession& session, std::initializer_list<Ware> wares);
void DeedOpenBags(CSession& session);
template <EFolk FOLK>
void DeedVisit(CSession& session) {
    session.stage.TalkTo(FOLK);
    session.stage.Wait(1);
}
