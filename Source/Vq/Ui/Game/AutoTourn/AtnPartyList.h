// The parties of one instance of a tournament, in the order of its stage. On the interactive thread.
//
//     FrameSendMsg(Child(PARTIES), ATN_PARTY_LIST_MSG_SHOW, {tournament, instance, ATN_LAYOUT_PAIRS});
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Ui/Game/AutoTourn/AtnTournament.h"

struct TournamentParty;

// The values of PREF_VALUE_AUTO_TOURN_PARTY_SORT.
enum EAtnLayout : uint8_t { ATN_LAYOUT_PAIRS, ATN_LAYOUT_PLAIN };

struct AtnPartyListShown {
    uint32_t tournament, instance;
    EAtnLayout layout;
};
extern const TFrameProc<> AtnPartyListProc;
inline constexpr TFrameMsg<AtnPartyListShown> ATN_PARTY_LIST_MSG_SHOW;

enum EAtnGroup : uint8_t { ATN_GROUP_ALL, ATN_GROUP_STILL_IN, ATN_GROUP_STANDING };
// Pairs have two shades in turn.
enum EAtnRowMode : uint8_t { ATN_PAIR_1, ATN_PAIR_1_SECOND, ATN_PAIR_2, ATN_PAIR_2_SECOND, ATN_ALONE };
struct AtnRowParam {
    EAtnGroup group;
    EAtnRowMode mode;
    uint32_t party;  // the party's index

    bool operator==(const AtnRowParam&) const = default;
};
TArray<AtnRowParam> AtnPartyListGetRows(std::span<const TournamentParty> parties, EAtnStage stage,
                                        EAtnLayout layout);
