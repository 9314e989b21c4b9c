// What the tournaments' window tells of each. On the interactive thread.
//
//     FrameSendMsg(Child(DETAIL), ATN_DETAIL_MSG_SHOW, GetSelected());
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Protocol/MissionBoardMsg.h"

enum EAtnStage : uint8_t { ATN_ENTERING, ATN_BEFORE_ROUNDS, ATN_PLAYING, ATN_LAST_ROUND };
EAtnStage AtnTournamentGetStage(const MissionMsgTournament& tournament);

CodedView AtnTournamentFormatTitle(const MissionMsgTournament& tournament);
// The description, with the fields that are played on.
CodedView AtnTournamentFormatDescription(const MissionMsgTournament& tournament);
CodedView AtnTournamentFormatMatch(const MissionMsgTournament& tournament);

// All that is known of one. With an id that isn't known, or 0, it is empty.
extern const TFrameProc<> AtnTournamentDetailProc;
inline constexpr TFrameMsg<uint32_t> ATN_DETAIL_MSG_SHOW{85};

// The page with all tournaments. It follows them by itself.
extern const TFrameProc<> AtnTournamentsProc;
inline constexpr TFrameNotify<> ATN_TOURNAMENTS_NOTIFY_CLOSE{7};
inline constexpr TFrameNotify<uint32_t> ATN_TOURNAMENTS_NOTIFY_VIEW{8};
