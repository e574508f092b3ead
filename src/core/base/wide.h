#pragma once

// Marks a function whose loops are compiled several times: for every processor and for those with wide
// registers. The right one is chosen when the program starts; the results are the same.
//
// Where its loops call functions that work with fractions, those must be VEMO_INLINE. A loop that calls
// whatever it is handed is marked VEMO_WIDE_CALLS.
#if defined(__GNUC__) && !defined(__clang__) && defined(__x86_64__)
#define VEMO_X86
#define VEMO_WIDE                                                      \
    __attribute__((target_clones("arch=x86-64-v4", "avx2", "default"), \
                   optimize("no-trapping-math", "fp-contract=off")))
#define VEMO_WIDE_CALLS __attribute__((target_clones("avx2", "default")))
#define VEMO_INLINE __attribute__((always_inline)) inline
#else
#define VEMO_WIDE
#define VEMO_WIDE_CALLS
#define VEMO_INLINE inline
#endif
