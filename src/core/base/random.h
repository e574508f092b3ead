#pragma once

#include <cstdint>

// The one source of chance: small, seedable, values 0 to 32767. It is always handed in, so that a preview
// and its final result can use the same seed.
class Random {
  public:
    explicit Random(uint32_t seed = 1) : m_state(seed) {}

    int Next() {
        m_state = m_state * 214013u + 2531011u;
        return static_cast<int>((m_state >> 16) & 0x7fff);
    }
    // 0 … n - 1; 0 for an n below 1.
    int Below(int n) { return n < 1 ? 0 : Next() % n; }

    // A generator for one row of a picture, so that rows can be worked on side by side with a result that
    // does not depend on their order.
    Random ForRow(int row) const {
        uint32_t seed = m_state ^ (static_cast<uint32_t>(row) * 2654435761u + 0x9e3779b9u);
        seed ^= seed >> 15;
        seed *= 2246822519u;
        seed ^= seed >> 13;
        return Random(seed);
    }

  private:
    uint32_t m_state;
};
