/*
 * Edits one note in a window that stays open beside other work, and removes notes. A note is
 * looked up by its position each time, as the layer's list may change while the window is open.
 * Store writes the text and leaves the position as a property of the view, from which
 * OnNotesClearCurrent learns what to remove. Changes are announced through the document, which
 * also lets open windows notice that their note is gone.
 */
#include "ui/tools/navigate/note_dialog.h"

#include <QScreen>
#include <QVBoxLayout>
#include <algorithm>

#include "ui/canvas/view.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/text_field.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kSize(300, 200);

auto NoteAt(CLayerImage& layer, QPoint position) {
    return std::ranges::find(layer.notes, position, &Note::position);
}

// The view remembers for each layer where the note lies that was written last, as a property of this name.
QByteArray CurrentNoteOf(const CLayerImage& layer) {
    return "currentNote" + QByteArray::number(layer.id);
}

}  // namespace

void CZhushiDlg::Open(CVEMOView& view, QPoint position, QPoint onScreen) {
    for (QDialog* window : view.findChildren<QDialog*>(Qt::FindDirectChildrenOnly)) {
        auto* open = dynamic_cast<CZhushiDlg*>(window);
        // A closed window is deleted only later, so a hidden one may still be among the children.
        if (!open || !open->isVisible()) continue;
        if (&open->m_layer == &view.GetDocument()->CurrentLayer() && open->m_position == position) {
            open->raise();
            return open->activateWindow();
        }
    }
    auto* dialog = new CZhushiDlg(view, position);
    const QRect screen = view.screen()->availableGeometry();
    // Keeps the window from running over the right and bottom edges: with a right edge of 1919, x
    // is at most 1619.
    dialog->move(std::min(onScreen.x(), screen.right() - kSize.width()),
                 std::min(onScreen.y(), screen.bottom() - kSize.height()));
    dialog->show();
    dialog->activateWindow();
}

CZhushiDlg::CZhushiDlg(CVEMOView& view, QPoint position)
    : QDialog(&view), m_view(view), m_layer(view.GetDocument()->CurrentLayer()), m_position(position) {
    setWindowTitle(u"注释"_s);
    setAttribute(Qt::WA_DeleteOnClose);
    resize(kSize);
    const auto note = NoteAt(m_layer, position);
    const bool isNew = note == m_layer.notes.end();
    auto* text = new TextField(isNew ? QString() : note->text);
    text->setTabChangesFocus(true);
    text->moveCursor(QTextCursor::End);
    auto* column = new QVBoxLayout(this);
    column->addWidget(text);
    column->addWidget(OkCancel(this));
    text->setFocus();

    const CVEMODoc* document = view.GetDocument();
    connect(this, &QDialog::accepted, this, [this, text] { Store(text->toPlainText()); });
    connect(this, &QDialog::finished, this, [this, document] { document->disconnect(this); });
    // m_layer is a reference and would dangle once the layer is gone; rejecting drops the text
    // without storing it.
    connect(document, &CVEMODoc::LayerAboutToGo, this, [this](const CLayerImage* layer) {
        if (layer == &m_layer) reject();
    });
    connect(document, &CVEMODoc::OverlaysChanged, this, [this, isNew] {
        // A new note is not in the list before it is stored, so its absence must not close the
        // window.
        if (!isNew && NoteAt(m_layer, m_position) == m_layer.notes.end()) reject();
    });
}

void CZhushiDlg::Store(const QString& text) {
    if (const auto note = NoteAt(m_layer, m_position); note != m_layer.notes.end())
        note->text = text;
    else
        m_layer.notes.push_back({m_position, text});
    m_view.setProperty(CurrentNoteOf(m_layer), m_position);
    m_view.GetDocument()->TellOverlaysChanged();
}

void OnNotesClearCurrent(CVEMOView& view) {
    CLayerImage& layer = view.GetDocument()->CurrentLayer();
    if (layer.notes.empty()) return;
    const auto current = NoteAt(layer, view.property(CurrentNoteOf(layer)).toPoint());
    // An unset property reads as (0, 0), which could match a real note there, hence the test for
    // validity. The fallback to the last note relies on the list not being empty, as checked
    // above.
    const bool isKnown = view.property(CurrentNoteOf(layer)).isValid() && current != layer.notes.end();
    layer.notes.erase(isKnown ? current : layer.notes.end() - 1);
    view.GetDocument()->TellOverlaysChanged();
}

void OnNotesClearAll(CVEMOView& view) {
    view.GetDocument()->CurrentLayer().notes.clear();
    view.GetDocument()->TellOverlaysChanged();
}
