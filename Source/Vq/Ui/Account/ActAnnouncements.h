// What the message of the day holds: the operator's announcements, the feasts of the year, and this week's
// events. On the interactive thread.
//
//     [Maintenance]                               a section of the operator's file
//     exact = LangEnglish                         all of these must hold,
//     partial = LocAmerica LocEurope              and one of these
//     header = Closed on Monday
//     text = See <a=1 text=https://…>why</a>.
#pragma once

#include "Base/Services/Profile.h"
#include "Engine/Text/CodedString.h"

struct ActAnnouncement {
    CodedString header, text;  // markup
};

void ActAnnouncementsAddFromFile(TArray<ActAnnouncement>& list, const CProfile& file, uint32_t territory,
                                 uint32_t language);
void ActAnnouncementsAddFeasts(TArray<ActAnnouncement>& list, uint64_t fileTime);
// The week's events, by ConstCharGetWeeklyRotationA and B.
void ActAnnouncementsAddWeek(TArray<ActAnnouncement>& list, uint32_t rotationA, uint32_t rotationB);
