#pragma once

#include <QString>

class CVEMODoc;
class QWidget;

// Shapes and texts that are not merged, and previews, are seen on the canvas, but are in no picture that is
// saved or printed. If the document has some, the user is asked whether to go on with `doing` ("保存",
// "打印").
bool AgreesWithoutLooseObjects(QWidget* window, const CVEMODoc& document, const QString& doing);

// Notes are in no file: says that they go with the document. Empty when it has none.
QString LossByClosing(const CVEMODoc& document);
// The same as a question, for a document that has just been saved.
bool AgreesToClose(QWidget* window, const CVEMODoc& document);
