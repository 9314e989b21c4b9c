// The result of a quest or a mission: a turning emblem, notes, and the rewards, which also go into the chat.
// The frame destroys itself after some time; until then it also shows the next result. On the interactive
// thread.
#pragma once

class IGmView;

void GmRewardJoin(IGmView& view);
