// The module's side of ModelPreload.
#pragma once

// Makes models of the files that have arrived, and lets go of those that were asked for longest ago.
void ModelPreloadUpdate();
void ModelPreloadClear();
