// The state of a match along the top of the game view: one line, or a text for each of two teams. On the
// interactive thread.
#pragma once

class IGmView;

void ScoreSummaryJoin(IGmView& view);
