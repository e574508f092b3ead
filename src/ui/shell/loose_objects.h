#pragma once

#include <QString>

class CVEMODoc;
class QWidget;

// Shapes and texts that are not merged, and previews, are seen on the canvas, but are in no picture that is
// saved or printed. If the document has some, the user is asked whether to go on with `doing` ("保存",
// "打印").
bool AgreesWithoutLooseObjects(QWidget* window, const CVEMODoc& document, const QString& doing);
