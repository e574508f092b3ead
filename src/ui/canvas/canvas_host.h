#pragma once

#include <QRgb>
#include <QString>

class ToolSettings;

// What a view needs of the window that it lies in.
class CanvasHost {
  public:
    virtual ToolSettings& Tools() = 0;

    virtual bool ShowGrid() const = 0;
    virtual bool ShowRulers() const = 0;
    virtual QRgb WorkspaceColor() const = 0;

    // Whether `factor` times the pictures of all documents can be had; the user is told when not.
    virtual bool HasMemoryFor(double factor) = 0;
    virtual void Tell(const QString& text) = 0;

  protected:
    ~CanvasHost() = default;
};
