// Merchants and their services, which share a window. It joins the game view by a row (GmFeature.h).
#pragma once

class IGmView;

void GmVendorJoin(IGmView& view);
