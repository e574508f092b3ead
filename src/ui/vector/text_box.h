#pragma once

#include <QTimer>

#include "ui/widgets/text_field.h"

class CTextLine;
class CVEMOView;

// The text box: an edit field over the canvas, through which keys, input methods, the clipboard and undo work
// on the document's current text line. The view draws the characters, as it does without a box; the box shows
// its frame, the caret and what an input method is composing. The mouse goes through it to the tool.
class CTxtRichEdit : public TextField {
    Q_OBJECT

  public:
    // For the current line, in a view that has no box. It takes the keys.
    static CTxtRichEdit& Open(CVEMOView& view);
    static CTxtRichEdit* Of(const CVEMOView* view);  // null when there is none
    // The line stays, unless it is blank. Nothing happens without a box.
    static void Close(CVEMOView& view);
    // What an input method has in hand becomes text. The box lets the keys go until the view gets them again.
    static void FinishComposing(CVEMOView& view);
    // For another tool or document. Whoever comes back from there goes on where they left off: in a text that
    // was being written.
    static void Leave(CVEMOView& view);
    static void ComeBack(CVEMOView& view);

    CTextLine& Line() const;
    void PlaceCaret(QPointF canvas);
    void SelectIn(const QRectF& canvas);
    // After the line was changed from outside.
    void ShowLine();
    // What is typed next gets the style of what is selected, or else of the text at the caret. Page and bar
    // show it.
    void TakeStyle();

    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

  protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

  private:
    explicit CTxtRichEdit(CVEMOView& view);

    // Marked letters that don't follow one another are no selection of the field, which would leave them.
    // False when there are none.
    bool RemoveScattered();
    void TakeText();
    void TakeSelection();
    QFont ComposingFont() const;

    CVEMOView& m_view;
    QTextCursor m_styled;      // where the caret was when it took its style
    bool m_isUndoing = false;  // or redoing: the caret comes after the text
    int m_changeEnd = 0;       // where the last change of the field's text ended
    QString m_composing;
    QRect m_caret;  // in the box
    QRect m_composingPlace;
    QTimer m_blink;
    bool m_caretShown = true;
};
