// A small figure for tests, and an example of how one is made. Its ids and names are in ModelFiles.h.
#pragma once

class CCatalog;

void SproutListFiles(CCatalog& catalog);
