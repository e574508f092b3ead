/*
 * Resizes the current layer from a dialog of height, width and resolution. Each keystroke is tried
 * on a copy of m_size and shown in the other fields; Finish then enters the text into m_size
 * itself and keeps the reason if it is refused. Whatever reads or changes m_size for good, such as
 * a unit, the tie or OK, calls Finish first. On OK the layer is resampled as one step, and the
 * selection ends if the size really changed.
 */
#include "core/transform/image_size.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialog>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QMessageBox>
#include <QPushButton>
#include <QRegularExpressionValidator>
#include <QTimer>
#include <array>
#include <utility>

#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The other numbers follow each digit that is typed; an entry is judged only when it is finished.
class CImageSizeDlg : public QDialog {
  public:
    explicit CImageSizeDlg(const CommandContext& context)
        : QDialog(&context.frame), m_context(context), m_size(context.document->CurrentLayer().picture) {
        const CVEMODoc& document = *context.document;
        setWindowTitle(document.LayerCount() > 1 ? u"图像大小 - %1"_s.arg(document.CurrentLayer().name)
                                                 : u"图像大小"_s);
        m_grid->setSizeConstraint(QLayout::SetFixedSize);
        for (const ImageSize::Side side : {ImageSize::Height, ImageSize::Width})
            AddField(side, side == ImageSize::Height ? u"高度"_s : u"宽度"_s, ImageSize::UnitNames(),
                     [=, this](int row) { m_size.units[side] = static_cast<ImageSize::Unit>(row); });
        auto* tied = new QCheckBox(u"约束比例"_s);
        tied->setChecked(m_size.tied);
        connect(tied, &QCheckBox::toggled, this, [this](bool on) {
            // The entry being typed belongs to the old setting, so it is taken in before the tie
            // changes.
            Finish();
            m_size.tied = on;
        });
        m_grid->addWidget(tied, m_grid->rowCount(), 1, 1, 2);
        AddField(kResolution, u"分辨率"_s, {u"像素/英寸"_s, u"像素/厘米"_s},
                 [this](int row) { m_size.perCentimetre = row == 1; });
        QDialogButtonBox* buttons = OkCancel(this);
        buttons->button(QDialogButtonBox::Cancel)->setFocusPolicy(Qt::TabFocus);  // a click finishes no entry
        m_grid->addWidget(buttons, m_grid->rowCount(), 0, 1, 3);
        Show(m_size);
        m_fields[0]->setFocus();
        m_fields[0]->selectAll();
    }

    void accept() override {
        // Enter in a field sends editingFinished first, so the entry may already be judged here.
        // This Finish then returns at once and leaves the complaint standing, which keeps the
        // dialog open until the timer shows it.
        Finish();
        if (!m_complaint.isEmpty()) return;
        // The new picture, and as much again for its channels and its way to the history's file.
        const QSizeF pixels = m_size.Pixels();
        // Two pictures at four bytes a pixel: 4000 × 3000 asks for 96,000,000 bytes. The numbers
        // are doubles, so the product cannot overflow an int.
        if (!CMainFrame::MakeRoomFor(2 * sizeof(QRgb) * pixels.width() * pixels.height()))
            return m_context.frame.Tell(Status::NoMemory().Reason());
        const QSizeF before = m_context.document->CurrentRect().size();
        // The ratio of new to old size, per axis: 800 pixels to 400 give 0.5. If ReshapeLayer
        // fails, the dialog stays open with its values.
        const auto scale =
            QTransform::fromScale(pixels.width() / before.width(), pixels.height() / before.height());
        if (ReshapeLayer(
                m_context, u"图像大小"_s, [this](const QImage& old) { return m_size.Resampled(old); }, {},
                scale))
            QDialog::accept();
    }

  private:
    static constexpr int kNone = -1, kResolution = 2;  // the other fields are numbered as the sides

    void AddField(int field, const QString& label, const QStringList& units,
                  const std::function<void(int)>& setUnit) {
        auto* edit = m_fields[field] = new QLineEdit;
        edit->setAlignment(Qt::AlignRight);
        // Pixels take a point as well: were it dropped, the digits after it would make the number larger.
        // An input method types it as "。".
        const QRegularExpression digits(u"[0-9]{0,%1}([.。][0-9]{0,4})?"_s.arg(field == kResolution ? 5 : 8));
        edit->setValidator(new QRegularExpressionValidator(digits, edit));
        connect(edit, &QLineEdit::textEdited, this, [=, this] {
            // m_typing still names the field typed in before; its entry is settled first, without
            // overwriting the one that has just received a key.
            if (m_typing != field) Finish(field);
            m_typing = field;
            // Trying on a copy keeps half an entry out of m_size: the 1, 12 and 120 on the way to
            // 1200 each start from the same old values. While an entry is refused, the other
            // fields show m_size.
            ImageSize tried = m_size;
            Show(Enter(tried, field) ? tried : m_size, field);
        });
        connect(edit, &QLineEdit::editingFinished, this, [this] { Finish(); });
        auto* list = new QComboBox;
        list->addItems(units);
        connect(list, &QComboBox::currentIndexChanged, this, [=, this](int row) {
            // The number was typed in the old unit and must be read in it before the unit changes.
            Finish();
            setUnit(row);
            Show(m_size);
        });
        // An empty QGridLayout already reports one row, so the first field has to ask for row 0
        // itself.
        const int row = m_grid->count() == 0 ? 0 : m_grid->rowCount();
        m_grid->addWidget(new QLabel(label), row, 0);
        m_grid->addWidget(edit, row, 1);
        m_grid->addWidget(list, row, 2);
    }

    Status Enter(ImageSize& size, int field) const {
        const double number = m_fields[field]->text().replace(u'。', u'.').toDouble();
        return field == kResolution ? size.SetResolution(number)
                                    : size.SetLength(static_cast<ImageSize::Side>(field), number);
    }

    void Show(const ImageSize& size, int except = kNone) {
        const double numbers[] = {size.Length(ImageSize::Height), size.Length(ImageSize::Width),
                                  size.Resolution()};
        // setText sends no textEdited, so filling in a field does not count as typing. Equal text
        // is left alone, which keeps the cursor and the selection in it.
        for (int field = 0; field <= kResolution; ++field)
            if (const QString text = ImageSize::NumberText(numbers[field]);
                field != except && m_fields[field]->text() != text)
                m_fields[field]->setText(text);
    }

    // The message waits until the key or click that finished the entry is over, which then accepts nothing.
    void Finish(int except = kNone) {
        if (m_typing == kNone) return;
        // m_typing is cleared before the entry is judged, so a second call for the same entry does
        // nothing.
        m_complaint = Enter(m_size, std::exchange(m_typing, kNone)).Reason();
        Show(m_size, except);
        QTimer::singleShot(0, this, [this] {
            // Taking the complaint out shows it once and lets the next OK through. If the dialog
            // has closed in the meantime, nothing is shown.
            const QString complaint = std::exchange(m_complaint, {});
            if (!complaint.isEmpty() && isVisible()) QMessageBox::information(this, windowTitle(), complaint);
        });
    }

    const CommandContext m_context;
    ImageSize m_size;  // without the entry that is being typed
    QGridLayout* m_grid = new QGridLayout(this);
    std::array<QLineEdit*, 3> m_fields;
    int m_typing = kNone;
    QString m_complaint;
};

}  // namespace

void OnImageSize(const CommandContext& context) {
    context.document->PutBackPreviews();
    // The size is asked of the document each time, as the layer may hold another picture after the
    // dialog. Cancelling, or choosing the same size, leaves the selection alone.
    const auto size = [&] { return context.document->CurrentLayer().picture.size(); };
    const QSize before = size();
    CImageSizeDlg(context).exec();
    if (size() != before) EndSelection(context);
}
