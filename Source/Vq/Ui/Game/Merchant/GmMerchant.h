// Merchants and their services, which share a window: a feature of the game view (GmFeature.h).
#pragma once

class IGmView;

void GmMerchantJoin(IGmView& view);
