// Texts and panels about the tournaments. On the interactive thread.
//
//     FrameSendMsg(Child(DETAIL), ATN_DETAIL_MSG_SHOW, GetSelected());
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Protocol/MissionBoardMsg.h"

enum EAtnStage : uint8_t { ATN_ENTERING, ATN_BEFORE_ROUNDS, ATN_PLAYING, ATN_LAST_ROUND };
EAtnStage AtnTournamentGetStage(const MissionMsgTournament& tournament);

CodedView AtnTournamentFormatTitle(const MissionMsgTournament& tournament);
// The description of the tournament, with the names of its fields.
CodedView AtnTournamentFormatDescription(const MissionMsgTournament& tournament);
CodedView AtnTournamentFormatMatch(const MissionMsgTournament& tournament);

// All about one tournament. Empty for an unknown id and for 0.
extern const TFrameProc<> AtnTournamentDetailProc;
inline constexpr TFrameMsg<uint32_t> ATN_DETAIL_MSG_SHOW;

// The page that lists all tournaments. It follows them by itself.
extern const TFrameProc<> AtnTournamentsProc;
inline constexpr TFrameNotify<> ATN_TOURNAMENTS_NOTIFY_CLOSE;
inline constexpr TFrameNotify<uint32_t> ATN_TOURNAMENTS_NOTIFY_VIEW;
