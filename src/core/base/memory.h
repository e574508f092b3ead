#pragma once

#include <cstdint>
#include <new>
#include <stdexcept>

#include "core/base/status.h"

// Memory that can be had without swapping, in bytes; 0 when the system does not tell.
uint64_t AvailableMemory();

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
