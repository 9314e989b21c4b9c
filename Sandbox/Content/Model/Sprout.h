// A small figure for tests, and an example of a ModelDesc. ModelFiles.h has its ids.
#pragma once

class CCatalog;

void SproutListFiles(CCatalog& catalog);
