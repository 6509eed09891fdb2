#pragma once

#include <string>

// Writes the log into this file, too, for whoever has no terminal. The one of the last run stays beside it.
void KeepLogIn(const std::string& path);
