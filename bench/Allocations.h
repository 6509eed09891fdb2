#pragma once

#include <cstdint>

// How often this program has taken memory, for measurements that must not.
int64_t CountAllocations();
