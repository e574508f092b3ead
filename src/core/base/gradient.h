#pragma once

#include <QRgb>
#include <array>
#include <optional>
#include <vector>

#include "core/base/gradient_methods.h"

// A colour stop of a gradient.
class CPeg {
  public:
    CPeg();  // opaque black at 0

    QRgb color = qRgb(0, 0, 0);
    float position = 0;  // 0 … 1
    int method = 0;      // of the segment that begins here: a row of GradientMethods()

    // Names the stop while it moves among the others. Copies have the id of their source.
    int GetId() const { return m_id; }

  private:
    int m_id;
};

// A colour gradient: stops sorted by position between a start stop at 0 and an end stop at 1, and a
// background stop whose colour can take the place of the very first one. It is used through its tables of
// colours.
class CGradient {
  public:
    // Wherever a stop is asked for by index, 0 and up are the sorted stops and these are the others.
    static constexpr int kNoPeg = -1;
    static constexpr int kEndPeg = -2;
    static constexpr int kStartPeg = -3;
    static constexpr int kBackgroundPeg = -4;
    static constexpr int kSmooth = -1;
    static constexpr int kMostSteps = 300;

    CGradient();  // black to white, without stops between them

    int GetPegCount() const { return static_cast<int>(m_pegs.size()); }
    // Whether the index names a stop; kNoPeg does not.
    bool HasPeg(int index) const;
    CPeg GetPeg(int index) const;
    int IndexFromId(int id) const;  // among the sorted stops; kNoPeg when it is gone

    // Positions are held to 0 … 1. Both return the index of the stop after sorting; the start, end and
    // background stops keep their places, and for them SetPeg returns kNoPeg.
    int AddPeg(QRgb color, float position, int method);
    int SetPeg(int index, QRgb color, float position, int method);
    // Adds a stop in the colour that is seen at its place, with the method of the segment that it splits.
    int Split(float position);
    void SetPegMethodAndAlpha(int index, int method, int alpha);
    void RemovePeg(int index);

    void SetStartPeg(QRgb color, int method);
    void SetEndPeg(QRgb color, int method);
    void SetBackgroundPeg(QRgb color, int method);
    QRgb GetStartPegColour() const { return m_start.color; }
    QRgb GetEndPegColour() const { return m_end.color; }

    void SetUseBackground(bool use) { m_useBackground = use; }
    bool GetUseBackground() const { return m_useBackground; }
    // 1 … 300 steps of one colour each, or kSmooth.
    void SetQuantization(int steps);
    int GetQuantization() const { return m_quantization; }
    // The method of a gradient without stops, and of the colours that new stops are proposed.
    void SetMethod(int method);
    int GetMethod() const { return m_method; }

    // `count` colours from the start towards the end. Entry i is the colour at i / count, so that the end
    // itself is never reached.
    std::vector<QRgb> BuildColourTable(int count) const;
    std::array<QRgb, 256> BuildColourTable256() const;
    // The colour that a new stop at this place is proposed: by the gradient's method, whatever those of its
    // stops are. Black outside 0 … 1.
    QRgb ColourFromPosition(float position) const;
    // What the tables show at this place.
    QRgb ColourSeenAt(float position) const;

    // The sorted stop whose segment holds a position: kStartPeg before the first stop, kNoPeg after the last.
    int IndexFromPos(float position) const;

  private:
    const CPeg* Find(int index) const;
    void SortPegs();
    // Each stop's own method counts unless one is given for all.
    QRgb ColourAt(float position, std::optional<int> method = {}) const;
    void FillColourTable(QRgb* table, int count) const;

    CPeg m_background;
    CPeg m_start;
    CPeg m_end;
    std::vector<CPeg> m_pegs;
    bool m_useBackground = false;
    int m_quantization = kSmooth;
    int m_method = kCosineMethod;
};
