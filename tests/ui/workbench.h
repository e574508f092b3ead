#pragma once

#include <QDockWidget>
#include <QPainter>

#include "core/promises.h"
#include "ui/controls.h"
#include "ui/dialogs.h"

// Tables that follow the controls of bars and panels to what a tool makes.

struct Entry {
    QString label;
    Setting value;
    int nth = 0;  // of the controls with this label
};
using Entries = std::vector<Entry>;
using Shows = std::function<testing::AssertionResult(const QImage& made)>;

// With these controls set, one after the other, the result shows this.
struct Trial {
    Entries entries;
    Shows shows;
};

// A trial is about its last entry: it also fails when the result shows the same without that one. A trial
// without entries says what the start values do.
inline void ExpectTrials(const std::function<QImage(const Entries&)>& make,
                         const std::vector<Trial>& trials) {
    const QImage atStart = make({});
    for (const auto& [entries, shows] : trials) {
        QString named = QStringLiteral("trial:");
        for (const Entry& entry : entries)
            named += u' ' + entry.label + u'=' +
                     std::visit([](const auto& value) { return QVariant(value).toString(); }, entry.value);
        SCOPED_TRACE(named.toStdString());
        EXPECT_TRUE(shows(entries.empty() ? atStart : make(entries)));
        if (entries.empty()) continue;
        const Entries others(entries.begin(), entries.end() - 1);
        EXPECT_FALSE(shows(others.empty() ? atStart : make(others))) << "without the last entry";
    }
}

constexpr QRgb kFore = qRgb(40, 160, 240), kBack = qRgb(240, 220, 20);
constexpr QRgb kGround = qRgb(200, 100, 50), kWhite = qRgb(255, 255, 255), kBlack = qRgb(0, 0, 0);

// The program for many trials.
struct Workbench : Program {
    Workbench() { frame.setUpdatesEnabled(false); }  // painting the window would take most of the time

    // A new document, all options as at the start, and the colours kFore and kBack. The tip is a plain disc.
    void Begin(ToolId tool, const QImage& picture) {
        if (frame.ActiveDocument()) frame.CloseWithoutAsking(&Document());
        Options() = {};
        frame.Tools().nextBias = ToolSettings().nextBias;
        frame.Tools().SetForeground(kFore);
        frame.Tools().SetBackground(kBack);
        Add(picture).SetZoom(1);
        frame.Tools().Choose(tool);
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    QToolBar& Bar() { return *frame.findChild<QToolBar*>(QStringLiteral("OptionBar")); }
    static void Enter(const QWidget& page, const Entries& entries) {
        for (const Entry& entry : entries) Set(page, entry.label, entry.value, entry.nth);
    }
    static void Push(const QWidget& page, const QString& text) {
        auto* button = qobject_cast<QAbstractButton*>(ControlOf(page, text));
        ASSERT_TRUE(button && button->isEnabled()) << text.toStdString();
        button->click();
    }
};

inline QImage With(QImage picture, const QRect& rect, QRgb color) {
    QPainter(&picture).fillRect(rect, QColor(color));
    return picture;
}

// The colour that lies `percent` of the way from one to another.
inline QRgb PartWay(QRgb from, QRgb to, int percent) {
    const auto part = [=](int (*of)(QRgb)) { return of(from) + (of(to) - of(from)) * percent / 100; };
    return qRgba(part(qRed), part(qGreen), part(qBlue), part(qAlpha));
}

// These places have this colour, give or take the rounding.
inline Shows Has(QRgb color, const std::vector<QPoint>& places, int margin = 3) {
    return [=](const QImage& made) {
        for (const QPoint place : places)
            for (const int shift : {0, 8, 16, 24})
                if (!IsNear(made.pixel(place) >> shift & 255, color >> shift & 255, margin))
                    return testing::AssertionFailure()
                           << qPrintable(QString::asprintf("(%d, %d) is %08x and not %08x", place.x(),
                                                           place.y(), made.pixel(place), color));
        return testing::AssertionSuccess();
    };
}

// What differs from `before` fills a box of this size, give or take two pixels.
inline Shows Spans(const QImage& before, int width, int height) {
    return [=](const QImage& made) {
        const QRect box = Difference(before, made).box;
        return testing::AssertionResult(IsNear(box.width(), width, 2) && IsNear(box.height(), height, 2))
               << "it spans " << box.width() << " by " << box.height();
    };
}

inline Shows Equals(const QImage& wanted) {
    return [=](const QImage& made) {
        return testing::AssertionResult(made == wanted) << Difference(wanted, made).count << " pixels differ";
    };
}

inline Shows That(const char* says, std::function<bool(const QImage&)> holds) {
    return [=](const QImage& made) { return testing::AssertionResult(holds(made)) << says; };
}

inline Shows operator&&(Shows one, Shows other) {
    return [=](const QImage& made) {
        const testing::AssertionResult first = one(made);
        return first ? other(made) : first;
    };
}

// Five stripes around a sample, which all lie under a tip of 50 in the middle. From the left: like the sample
// in hue alone, in saturation alone, the sample, like it in brightness alone, and like it in nothing.
constexpr QPoint kOnSample(20, 4);
inline QRgb StripeColor(int stripe) {
    constexpr int kHsv[][3] = {{20, 60, 90}, {200, 190, 90}, {20, 190, 200}, {120, 60, 200}, {280, 120, 140}};
    return QColor::fromHsv(kHsv[stripe][0], kHsv[stripe][1], kHsv[stripe][2]).rgb();
}
inline QImage Stripes() {
    return Painted(40, 9, [](int x, int) { return StripeColor(x / 8); });
}

// The stripes that have changed, as in "x-x--".
inline Shows Touches(const std::string& stripes) {
    return [=](const QImage& made) {
        std::string seen;
        for (int i = 0; i < 5; ++i) seen += made.pixel(8 * i + 4, 4) == StripeColor(i) ? '-' : 'x';
        return testing::AssertionResult(seen == stripes) << "it touches " << seen;
    };
}
