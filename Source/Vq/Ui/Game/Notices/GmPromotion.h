// A message about a promotion: it has ended, it still lasts for some time, or the player's account needs one.
// On the interactive thread.
#pragma once

class IGmView;

void GmPromotionJoin(IGmView& view);
