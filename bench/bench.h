#pragma once

#include <QImage>
#include <functional>
#include <string>

#include "core/picture/picture.h"

// One program a room prints one table: what people wait for, beside a plain copy of the same picture. Both
// run by turns, so that they meet the same machine, and the best of several runs counts.

constexpr int kWidth = 6000, kHeight = 4000;  // a camera's 24 million pixels

// Soft slopes with a little noise, as a photo has them. Each number gives another one.
const QImage& Photo(int number = 1);

// Copies the photo into a picture whose memory has been used before: the measure of everything.
void CopyPhoto(QImage& to);

// The most that a row should take: so many times what it stands beside, or so many milliseconds. 0 is no
// limit.
struct Most {
    double times = 0;
    double milliseconds = 0;
};

using Work = std::function<void()>;

// What a row is compared with when a copy of the picture says nothing.
struct Measure {
    std::string name;
    Work work;
    bool byTheClock = false;  // compares the time that passes: for work that two processes share
};

// Rows come in groups, in the order in which they are added.
void Group(const std::string& title);

// A change of a photo. Every run begins with the photo as it was.
void Change(const std::string& name, const Most& most, const std::function<void(QImage&)>& change);

// Any other work. `prepare` comes before every run and is not timed.
void Row(const std::string& name, const Most& most, const Work& work, const Work& prepare = {},
         const Measure& beside = {});

// Ends the program when something that is timed did not work.
void Must(bool done);

// Each program adds its rows here.
void AddRows();
