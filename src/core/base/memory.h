#pragma once

#include <cstdint>
#include <new>
#include <stdexcept>

#include "core/base/status.h"

// Memory that can be had without swapping and within the limits of this process and its control group, in
// bytes; 0 when the system does not tell. `system` is the folder that holds /proc and /sys.
uint64_t AvailableMemory(const QString& system = {});

// True also when the system does not tell.
bool IsMemoryLeft(double bytes);

// Each thread reserves 64 MB of addresses for a heap of its own. Where addresses are limited, all share one.
// Called before the first thread starts.
void SpareAddresses();

// Does `work`, and fails where a want of memory would have ended the program.
template <class Function>
Status WhileMemoryLasts(const Function& work) {
    try {
        work();
    } catch (const std::bad_alloc&) {
        return Status::NoMemory();
    } catch (const std::length_error&) {
        return Status::NoMemory();
    }
    return {};
}
