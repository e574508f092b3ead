#pragma once

#include <cstdint>

// Memory that can be had without swapping, in bytes; 0 when the system does not tell.
uint64_t AvailableMemory();
