// What happens to items outside their windows: they come and go in the bags, are thrown on the ground, taken
// apart and improved. Each joins the game view by a row of its own (GmFeature.h).
#pragma once

#include <memory>

class IGmView;

void GmBagsJoin(IGmView& view);
// Asks first when others might take what wasn't meant for them.
std::shared_ptr<void> GmDropJoin(IGmView& view);
// Where the server waits for an answer and the window for it is missing, it gets a refusal.
std::shared_ptr<void> GmKitsJoin(IGmView& view);
