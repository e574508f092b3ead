/*
 * Turns a few colour stops into colours for positions from 0 to 1. Stops are added and moved
 * through SetPeg, which holds their values to range and sorts again, so lookups can rely on sorted
 * positions and valid method rows. An index can be out of date after such an edit, while an id
 * still finds its stop. ColourAt picks the segment around a position and calls its method;
 * quantization and the background colour are applied by its callers.
 */
#include "core/base/gradient.h"

#include <algorithm>
#include <atomic>
#include <cmath>

namespace {

int NextId() {
    // Atomic, so that stops made on several threads still get different ids.
    static std::atomic<int> last{0};
    return ++last;
}

float HeldPosition(float position) {
    return position > 0 ? std::min(position, 1.0f) : 0.0f;  // what is no number counts as 0
}

int HeldMethod(int method) {
    // ColourAt indexes the table of methods without a check, so a number from outside has to be
    // held to a valid row here.
    return std::clamp(method, 0, kGradientMethods - 1);
}

}  // namespace

CPeg::CPeg() : m_id(NextId()) {}

CGradient::CGradient() {
    m_end.color = qRgb(255, 255, 255);
    m_end.position = 1;
}

const CPeg* CGradient::Find(int index) const {
    if (index >= 0 && index < GetPegCount()) return &m_pegs[index];
    switch (index) {
        case kStartPeg:
            return &m_start;
        case kEndPeg:
            return &m_end;
        case kBackgroundPeg:
            return &m_background;
        default:
            return nullptr;
    }
}

bool CGradient::HasPeg(int index) const {
    return Find(index) != nullptr;
}

CPeg CGradient::GetPeg(int index) const {
    // An index that names no stop yields a default one with a fresh id, which IndexFromId won't
    // find.
    const CPeg* peg = Find(index);
    return peg ? *peg : CPeg();
}

int CGradient::IndexFromId(int id) const {
    for (int i = 0; i < GetPegCount(); ++i)
        if (m_pegs[i].GetId() == id) return i;
    return kNoPeg;
}

void CGradient::SortPegs() {
    // Stable, so stops at the same position keep their order and a new one lands behind those
    // already there.
    std::stable_sort(m_pegs.begin(), m_pegs.end(),
                     [](const CPeg& a, const CPeg& b) { return a.position < b.position; });
}

int CGradient::AddPeg(QRgb color, float position, int method) {
    m_pegs.emplace_back();
    return SetPeg(GetPegCount() - 1, color, position, method);
}

int CGradient::SetPeg(int index, QRgb color, float position, int method) {
    auto* peg = const_cast<CPeg*>(Find(index));
    if (!peg) return kNoPeg;
    peg->color = color;
    peg->method = HeldMethod(method);
    if (index < 0) return kNoPeg;
    // Sorting can leave another stop where peg points, so the id is read first and then used to
    // find the new index.
    const int id = peg->GetId();
    peg->position = HeldPosition(position);
    SortPegs();
    return IndexFromId(id);
}

int CGradient::Split(float position) {
    const int index = AddPeg(ColourSeenAt(position), position, 0);
    const bool isLast = index == GetPegCount() - 1;
    // Splitting at 0.4 between stops at 0.2 and 0.6 gives index 1, which takes the method of stop
    // 0. Behind the last stop the end's method rules, so that one is copied.
    m_pegs[index].method = isLast ? m_end.method : GetPeg(index > 0 ? index - 1 : kStartPeg).method;
    return index;
}

void CGradient::SetPegMethodAndAlpha(int index, int method, int alpha) {
    const CPeg peg = GetPeg(index);
    const int opacity = std::clamp(alpha, 0, 255);
    SetPeg(index, (peg.color & 0xffffffu) | static_cast<QRgb>(opacity) << 24, peg.position, method);
}

void CGradient::RemovePeg(int index) {
    if (index >= 0 && index < GetPegCount()) m_pegs.erase(m_pegs.begin() + index);
}

void CGradient::SetStartPeg(QRgb color, int method) {
    SetPeg(kStartPeg, color, 0, method);
}

void CGradient::SetEndPeg(QRgb color, int method) {
    SetPeg(kEndPeg, color, 1, method);
}

void CGradient::SetBackgroundPeg(QRgb color, int method) {
    SetPeg(kBackgroundPeg, color, 0, method);
}

void CGradient::SetQuantization(int steps) {
    // Any negative number means smooth; 0 becomes 1 and 500 becomes 300.
    m_quantization = steps < 0 ? kSmooth : std::clamp(steps, 1, kMostSteps);
}

void CGradient::SetMethod(int method) {
    m_method = HeldMethod(method);
}

int CGradient::IndexFromPos(float position) const {
    if (m_pegs.empty()) return kNoPeg;
    if (position < m_pegs.front().position) return kStartPeg;
    // Both ends of a segment count and the lower one wins: with stops at 0.2, 0.5 and 0.8,
    // position 0.5 gives 0.
    for (int i = 0; i + 1 < GetPegCount(); ++i)
        if (m_pegs[i].position <= position && position <= m_pegs[i + 1].position) return i;
    return kNoPeg;
}

// A position equal to a stop's lies in the segment that ends there.
QRgb CGradient::ColourAt(float t, std::optional<int> method) const {
    const auto segment = [t, method](int own, const CPeg& from, const CPeg& to) {
        return GradientMethods()[method.value_or(own)].proc(from.color, to.color, t, from.position,
                                                            to.position);
    };
    if (m_pegs.empty()) return segment(m_method, m_start, m_end);
    // Before the very start there is nothing: a stop that lies there has it to itself.
    if (t == 0 && m_pegs.front().position == 0)
        return std::prev(std::ranges::upper_bound(m_pegs, t, {}, &CPeg::position))->color;
    if (t <= m_pegs.front().position) return segment(m_start.method, m_start, m_pegs.front());
    if (t > m_pegs.back().position) return segment(m_end.method, m_pegs.back(), m_end);
    // Here t lies above the first stop but not above the last, so there are at least two stops and
    // a pair is found.
    const int i = IndexFromPos(t);
    return segment(m_pegs[i].method, m_pegs[i], m_pegs[i + 1]);
}

void CGradient::FillColourTable(QRgb* table, int count) const {
    for (int i = 0; i < count; ++i) {
        if (m_quantization == kSmooth) {
            table[i] = ColourAt(static_cast<float>(static_cast<double>(i) / count));
        } else {
            // The product is taken in 64 bits so that it can't overflow. With 4 steps and 256
            // entries, entries 64 to 127 are step 1 and share the colour at its middle, 0.375.
            const auto step = static_cast<int64_t>(i) * m_quantization / count;
            table[i] = ColourAt(static_cast<float>((step + 0.5) / m_quantization));
        }
    }
    if (m_useBackground && count > 0) table[0] = m_background.color;
}

std::vector<QRgb> CGradient::BuildColourTable(int count) const {
    std::vector<QRgb> table(std::max(count, 0));
    FillColourTable(table.data(), static_cast<int>(table.size()));
    return table;
}

std::array<QRgb, 256> CGradient::BuildColourTable256() const {
    std::array<QRgb, 256> table;
    FillColourTable(table.data(), 256);
    return table;
}

QRgb CGradient::ColourFromPosition(float position) const {
    // Written as a negation so that NaN, which fails both comparisons, gives black too.
    if (!(position >= 0 && position <= 1)) return qRgb(0, 0, 0);
    if (position == 0 && m_useBackground) return m_background.color;
    if (m_quantization == kSmooth) return ColourAt(position, m_method);
    // The very end belongs to the last step.
    const int step = std::min(static_cast<int>(position * m_quantization), m_quantization - 1);
    return ColourAt(static_cast<float>((step + 0.5) / m_quantization), m_method);
}

QRgb CGradient::ColourSeenAt(float position) const {
    constexpr int kFine = 1024;
    // Rounds to the nearest entry: 0.5 gives 512, while 1 gives 1024 and is cut to the last entry
    // below.
    const auto place = static_cast<int>(HeldPosition(position) * kFine + 0.5f);
    return BuildColourTable(kFine)[std::min(place, kFine - 1)];
}
