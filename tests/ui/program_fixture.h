/*
 * Starts the complete main window and offers short ways to open pictures, reach the active
 * document and send mouse events to its canvas. The accessors look up the active document on each
 * call, so their results change when another document or layer becomes current, and they need a
 * document to be open. Drag and Click go through Send, which turns canvas pixels into viewport
 * positions by At.
 */
#pragma once

#include <QApplication>
#include <QMouseEvent>
#include <QTest>
#include <cmath>

#include "core/picture/picture.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/program.h"
#include "ui/shell/main_frame.h"

// The whole program in a window of a known size, for tests that use it as a person would.
struct Program {
    Program() {
        AddAllRooms(frame);
        frame.resize(1400, 900);
        frame.show();
    }
    // Closes document after document without the question about unsaved changes, which nobody
    // would answer here.
    ~Program() {
        while (CVEMODoc* document = frame.ActiveDocument()) frame.CloseWithoutAsking(document);
    }

    CVEMOView& Add(const QImage& picture, const QString& title = QStringLiteral("test")) {
        CVEMOView* view = frame.AddDocument(std::make_unique<CVEMODoc>(picture, title));
        // Lets pending layout and paint events run, so that the view has its place before
        // positions are worked out from it.
        QApplication::processEvents();
        return *view;
    }
    CVEMODoc& Document() { return *frame.ActiveDocument(); }
    CVEMOView& View() { return *frame.ActiveView(); }
    CLayerImage& Layer() { return Document().CurrentLayer(); }
    ToolOptions& Options() { return frame.Tools().options; }
    QRgb Pixel(int x, int y) { return Layer().picture.pixel(x, y); }

    // Real mouse events on the canvas, at canvas pixels.
    QPoint At(QPoint canvas) {
        // Aims at the middle of the pixel and rounds down. At full size the middle of pixel 10 is
        // 10.5, which rounding up would put on pixel 11.
        const QPointF middle = View().Map().ToView(QPointF(canvas) + QPointF(0.5, 0.5));
        return QPoint(static_cast<int>(std::floor(middle.x())), static_cast<int>(std::floor(middle.y())));
    }
    void Send(QEvent::Type type, QPoint canvas, Qt::MouseButtons buttons, Qt::KeyboardModifiers keys = {}) {
        QWidget* target = View().viewport();
        const QPointF at = At(canvas);
        // Qt names no button for a move; the buttons held are passed separately and are already
        // none at a release.
        const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, at, target->mapToGlobal(at), button, buttons, keys);
        QApplication::sendEvent(target, &event);
    }
    void Drag(const std::vector<QPoint>& way, Qt::KeyboardModifiers keys = {}) {
        // The way needs at least one point. With just one there is no move, only a press and a
        // release in the same place.
        Send(QEvent::MouseButtonPress, way.front(), Qt::LeftButton, keys);
        for (size_t i = 1; i < way.size(); ++i) Send(QEvent::MouseMove, way[i], Qt::LeftButton, keys);
        Send(QEvent::MouseButtonRelease, way.back(), Qt::NoButton, keys);
    }
    void Click(QPoint canvas) { Drag({canvas}); }
    void DoubleClick(QPoint canvas) {
        Click(canvas);
        // Qt sends the double click in place of the second press, so only a release follows it.
        Send(QEvent::MouseButtonDblClick, canvas, Qt::LeftButton);
        Send(QEvent::MouseButtonRelease, canvas, Qt::NoButton);
    }

    CMainFrame frame;
};
