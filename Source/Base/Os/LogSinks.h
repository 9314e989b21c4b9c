// Where the log's lines go. Each returns the sink for LogRemoveSink.
#pragma once

#include <string>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Result.h"

// Every line is in the file at once, so none is lost when the program ends badly. An old log is overwritten.
Result<int> LogToFile(const std::string& path);
int LogToTerminal(ELogSeverity least = LOG_DEBUG);
