#include "ui/vector/text_box.h"

#include <QApplication>
#include <QInputMethod>
#include <QKeyEvent>
#include <algorithm>

#include "core/vector/text_line_manager.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QString kOpen = u"TextBox"_s;  // the name of a box until it is closed
constexpr int kMargin = 3;
constexpr int kBlinkTime = 500;  // milliseconds

// What the field takes for the two. With Ctrl, a sign is none.
bool Deletes(const QKeyEvent& key) {
    const bool isBackspace = key.key() == Qt::Key_Backspace && !(key.modifiers() & ~Qt::ShiftModifier);
    return isBackspace || key.matches(QKeySequence::Delete);
}
bool WritesSign(const QKeyEvent& key) {
    constexpr QChar kSpace = u' ', kDelete = u'\x7f';
    const QChar first = key.text().isEmpty() ? QChar() : key.text()[0];
    return first >= kSpace && first != kDelete && !(key.modifiers() & Qt::ControlModifier);
}

}  // namespace

CTxtRichEdit::CTxtRichEdit(CVEMOView& view) : TextField(view.viewport()), m_view(view) {
    setObjectName(kOpen);
    setFrameShape(NoFrame);
    setLineWrapMode(NoWrap);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    setAcceptDrops(false);
    viewport()->setAutoFillBackground(false);
    Line().ForgetRemoved();
    setPlainText(Line().Text());
    moveCursor(QTextCursor::End);
    connect(document(), &QTextDocument::contentsChange, this,
            [this](int first, int, int added) { m_changeEnd = first + added; });
    connect(this, &QPlainTextEdit::textChanged, this, &CTxtRichEdit::TakeText);
    connect(this, &QPlainTextEdit::cursorPositionChanged, this, &CTxtRichEdit::TakeSelection);
    connect(this, &QPlainTextEdit::selectionChanged, this, &CTxtRichEdit::TakeSelection);
    connect(&view, &CVEMOView::MapChanged, this, &CTxtRichEdit::ShowLine);
    connect(&m_blink, &QTimer::timeout, this, [this] {
        m_caretShown = !m_caretShown;
        viewport()->update(m_caret);
    });
}

CTxtRichEdit& CTxtRichEdit::Open(CVEMOView& view) {
    auto* box = new CTxtRichEdit(view);
    box->TakeSelection();
    box->show();
    view.setFocusProxy(box);
    box->setFocus();
    return *box;
}

CTxtRichEdit* CTxtRichEdit::Of(const CVEMOView* view) {
    return view ? view->viewport()->findChild<CTxtRichEdit*>(kOpen, Qt::FindDirectChildrenOnly) : nullptr;
}

void CTxtRichEdit::Close(CVEMOView& view) {
    CTxtRichEdit* box = Of(&view);
    if (!box) return;
    view.setFocusProxy(nullptr);
    // Some input methods hand over what is being composed only when the keys go.
    if (box->hasFocus()) QGuiApplication::inputMethod()->commit();
    // The window may be about to get the keys from a dialog.
    if (box->window()->focusWidget() == box) view.setFocus();
    // It may be the caller, so it goes later; without its name it no longer touches the line.
    box->setObjectName({});
    box->hide();
    box->deleteLater();
    view.GetDocument()->Texts().Tidy();
    view.GetDocument()->TellOverlaysChanged();
}

void CTxtRichEdit::FinishComposing(CVEMOView& view) {
    CTxtRichEdit* box = Of(&view);
    if (!box) return;
    if (box->hasFocus()) QGuiApplication::inputMethod()->commit();
    box->clearFocus();
}

void CTxtRichEdit::Leave(CVEMOView& view) {
    if (CTxtRichEdit* box = Of(&view)) box->Line().isLeftOpen = true;
    Close(view);
}

void CTxtRichEdit::ComeBack(CVEMOView& view) {
    const bool wasLeftOpen = view.GetDocument()->Texts().TakeLeftOpen();
    if (CTxtRichEdit* box = Of(&view))
        box->TakeStyle();
    else if (wasLeftOpen)
        Open(view);
}

CTextLine& CTxtRichEdit::Line() const {
    return *m_view.GetDocument()->Texts().Current();
}

void CTxtRichEdit::TakeText() {
    if (objectName() != kOpen) return;
    const QString text = toPlainText().replace(u'\t', u' ');
    if (text == Line().Text()) return;
    m_view.ShowHint({});  // it may lie over the text
    if (text.count(u'\n') < Line().Text().count(u'\n')) m_styled = {};  // the caret may be in another row
    const int caret = m_isUndoing ? m_changeEnd : textCursor().position();
    Line().SetText(text, caret, m_view.Host().Tools().options.text);
    TakeSelection();
}

void CTxtRichEdit::TakeSelection() {
    if (objectName() != kOpen) return;
    const QTextCursor caret = textCursor();
    Line().SelectRange(caret.selectionStart(), caret.selectionEnd());
    // An edit moves both cursors alike: what is typed anew keeps the style that was chosen for it.
    if (caret.position() != m_styled.position() || caret.anchor() != m_styled.anchor()) TakeStyle();
    m_styled = caret;
    ShowLine();
}

void CTxtRichEdit::TakeStyle() {
    ToolSettings& tools = m_view.Host().Tools();
    const TextStyle style = Line().StyleAt(textCursor().position(), tools.options.text);
    if (style == tools.options.text) return;
    tools.options.text = style;
    tools.TellChanged();
}

void CTxtRichEdit::PlaceCaret(QPointF canvas) {
    QTextCursor caret = textCursor();
    caret.setPosition(Line().PositionAt(canvas));
    setTextCursor(caret);
    TakeSelection();
}

// Characters that follow one another are the field's selection too, so that they can be typed over or copied.
void CTxtRichEdit::SelectIn(const QRectF& canvas) {
    Line().SelectIn(canvas);
    const auto runs = Line().SelectedRuns();
    const int end = runs.empty() ? static_cast<int>(Line().Text().size()) : runs.back().second;
    QTextCursor range = textCursor();
    range.setPosition(runs.size() == 1 ? runs[0].first : end);
    range.setPosition(end, QTextCursor::KeepAnchor);
    setTextCursor(range);
    Line().SelectIn(canvas);
    TakeStyle();
    ShowLine();
}

bool CTxtRichEdit::RemoveScattered() {
    if (objectName() != kOpen || textCursor().hasSelection()) return false;
    const auto runs = Line().SelectedRuns();
    // The caret tells the line which of several that are the same have gone. It ends where the first ones
    // were, and what comes there looks like them.
    for (auto run = runs.rbegin(); run != runs.rend(); ++run) {
        QTextCursor range = textCursor();
        range.setPosition(run->first);
        range.setPosition(run->second, QTextCursor::KeepAnchor);
        setTextCursor(range);
        range.removeSelectedText();
    }
    return !runs.empty();
}

QFont CTxtRichEdit::ComposingFont() const {
    QFont font(m_view.Host().Tools().options.text.font.face);
    font.setPixelSize(std::clamp(m_caret.height() * 2 / 3, 12, 72));
    font.setUnderline(true);
    return font;
}

void CTxtRichEdit::ShowLine() {
    if (objectName() != kOpen) return;
    const ViewMap& map = m_view.Map();
    const QLineF caret = Line().CaretAt(textCursor().position(), m_view.Host().Tools().options.text);
    m_caret = QRect(map.ToView(caret.p1()).toPoint(), QSize(2, std::max(4, qRound(caret.dy() * map.zoom))));
    const QFontMetrics metrics(ComposingFont());
    m_composingPlace = QRect(m_caret.topLeft(), QSize(metrics.horizontalAdvance(m_composing),
                                                      std::max(metrics.height(), m_caret.height())));
    QRect place = m_caret;
    if (!m_composing.isEmpty()) place |= m_composingPlace;
    if (Line().Characters().empty())
        place |= QRect(m_caret.topLeft(), QSize(m_caret.height(), m_caret.height()));
    else
        place |= map.ToView(Line().Bounds()).toAlignedRect();
    // No larger than the window needs, and never empty.
    const QMargins margins(kMargin, kMargin, kMargin, kMargin);
    const QRect seen = (place + margins) & (m_view.viewport()->rect() + margins);
    setGeometry(seen.isEmpty() ? QRect(-2, -2, 1, 1) : seen);
    m_caret.translate(-pos());
    m_composingPlace.translate(-pos());
    m_caretShown = true;
    m_blink.start(kBlinkTime);
    if (hasFocus()) QGuiApplication::inputMethod()->update(Qt::ImCursorRectangle);
    m_view.GetDocument()->TellOverlaysChanged();
}

QVariant CTxtRichEdit::inputMethodQuery(Qt::InputMethodQuery query) const {
    const bool asksPlace = query == Qt::ImCursorRectangle || query == Qt::ImAnchorRectangle;
    return asksPlace ? QVariant(m_caret) : QPlainTextEdit::inputMethodQuery(query);
}

// While text is typed, no key is a command.
bool CTxtRichEdit::event(QEvent* event) {
    if (event->type() != QEvent::ShortcutOverride) return QPlainTextEdit::event(event);
    event->accept();
    return true;
}

void CTxtRichEdit::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Escape) {
        m_view.IsPressed() ? m_view.CancelTool() : Close(m_view);
    } else {
        const int revision = document()->revision(), caret = textCursor().position();
        const bool isSign = WritesSign(*event);
        m_isUndoing = event->matches(QKeySequence::Undo) || event->matches(QKeySequence::Redo);
        const bool isRemoved = (isSign || Deletes(*event)) && RemoveScattered();
        if (isSign || !isRemoved) QPlainTextEdit::keyPressEvent(event);
        m_isUndoing = false;
        const bool isEdited = document()->revision() != revision, isMoved = textCursor().position() != caret;
        if (isMoved && !isEdited) Line().ForgetRemoved();
        if (isMoved || isEdited) TakeSelection();  // Ctrl+Z may place the caret last, and tell nobody
    }
    event->accept();  // else an arrow at the end of the text would scroll the picture
}

void CTxtRichEdit::inputMethodEvent(QInputMethodEvent* event) {
    // As early as a selection of the field goes.
    if (!event->preeditString().isEmpty() || !event->commitString().isEmpty()) RemoveScattered();
    QPlainTextEdit::inputMethodEvent(event);
    m_composing = event->preeditString();
    ShowLine();
}

void CTxtRichEdit::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    DrawRubberRect(painter, rect().adjusted(0, 0, -1, -1));
    if (!m_composing.isEmpty()) {
        painter.fillRect(m_composingPlace, Qt::white);
        painter.setFont(ComposingFont());
        painter.setPen(Qt::black);
        painter.drawText(m_composingPlace, Qt::AlignVCenter, m_composing);
    } else if (m_caretShown && hasFocus()) {
        painter.fillRect(m_caret, Qt::white);
        painter.fillRect(m_caret.adjusted(0, 0, -1, 0), Qt::black);
    }
}
