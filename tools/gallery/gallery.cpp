// Shows every common control in each of its states, to judge them side by side. For development only.
//     vemo_gallery              opens the window
//     vemo_gallery shots FOLDER writes pictures of it there (QT_SCALE_FACTOR=2 for the other scale)

#include <QAbstractItemView>
#include <QAbstractListModel>
#include <QApplication>
#include <QCheckBox>
#include <QDialogButtonBox>
#include <QDir>
#include <QDockWidget>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QMainWindow>
#include <QMenuBar>
#include <QPainter>
#include <QProgressBar>
#include <QPushButton>
#include <QRadioButton>
#include <QSpinBox>
#include <QStatusBar>
#include <QTabWidget>
#include <QTableWidget>
#include <QTextEdit>
#include <QThread>
#include <QToolButton>

#include "core/picture/picture.h"
#include "ui/look/style.h"
#include "ui/look/toolkit_texts.h"
#include "ui/widgets/cell_list.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/color_picker_combo.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/curve_box.h"
#include "ui/widgets/field_row.h"
#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/flat_combo.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/mode_combo.h"
#include "ui/widgets/picture_list.h"
#include "ui/widgets/picture_view.h"
#include "ui/widgets/progress_dialog.h"
#include "ui/widgets/radial_ctrl.h"
#include "ui/widgets/shade_button.h"
#include "ui/widgets/stack_dialog.h"
#include "ui/widgets/tool_bar_ex.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A landscape with a transparent corner.
QImage SamplePicture(int width, int height) {
    QImage picture = NewPicture(width, height);
    const Rows rows = WriteRows(picture);
    // Each call writes row y and nothing else, so the order in which the rows are done makes no
    // difference.
    ForEachRow(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const double u = double(x) / width, v = double(y) / height;
            // The skyline as a fraction of the height, measured from the top. The two sines add at
            // most 0.17 either way, so it stays between 0.43 and 0.77 and both sky and ground are
            // visible in each picture.
            const double hill = 0.6 + 0.12 * std::sin(7 * u) + 0.05 * std::sin(19 * u + 1);
            rows[y][x] = v < hill ? qRgb(int(90 + 120 * v), int(140 + 80 * v), int(200 + 30 * v))
                                  : qRgb(int(70 + 60 * (v - hill)), int(120 - 60 * (v - hill)), 60);
            // Cuts off the top left corner. In a picture 60 wide, the top row is clear for x from
            // 0 to 14, because 15 / 60 is already 0.25.
            if (u + v < 0.25) rows[y][x] = 0;
        }
    });
    return picture;
}

// A circle that is filled when on and a bare outline when off. It stands in for real icons in the
// lists, menus and bars below.
QIcon Marker(bool on) {
    QPixmap pixmap(32, 32);
    // A new pixmap has undefined content, so it must be cleared before the circle is drawn.
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(house::kText, 2));
    painter.setBrush(on ? house::kAccent : Qt::transparent);
    painter.drawEllipse(6, 6, 20, 20);
    return QIcon(pixmap);
}

// Model of twelve rows that gives a CellList something to show for each role. The view reads
// everything through data(), and Click() changes the two members and reports it, so the list
// reacts like a real one.
class SampleRows : public QAbstractListModel {
  public:
    int current = 2;
    // Needs one entry for each row that rowCount() reports, since data() and Click() index it
    // without a check.
    QList<bool> marked = QList<bool>(12, true);

    int rowCount(const QModelIndex&) const override { return 12; }
    QVariant data(const QModelIndex& index, int role) const override {
        const int row = index.row();
        switch (role) {
            case Qt::DisplayRole:
                // Row 1 has a name too long for its cell, to show how it is cut.
                return row == 1 ? u"一个名字很长很长的图层，放不下时末尾省略"_s : u"图层 %1"_s.arg(row);
            case Qt::DecorationRole:
                return Marker(marked[row]);
            case CellList::ThumbnailRole:
                // Row 0 alone has a picture. The others return an empty value, so both kinds of
                // row can be compared.
                return row == 0 ? QVariant(SamplePicture(60, 40)) : QVariant();
            case CellList::LabelRole:
                // Rows 8 to 11 get a worded label with their own count, so row 9 reads 组2, while
                // the rows before show their plain number.
                return row > 7 ? u"组%1"_s.arg(row - 7) : QString::number(row);
            case CellList::CurrentRole:
                return row == current;
            default:
                return {};
        }
    }
    // A click on the marker flips it, and a click on any cell, the marker included, also makes the
    // row current.
    void Click(int row, CellList::Cell cell) {
        if (cell == CellList::Marker) marked[row] = !marked[row];
        current = row;
        // Reports all rows, because the row that was current before has to be redrawn as well as
        // the new one.
        emit dataChanged(index(0), index(11));
    }
};

// The callers pass a layout that is still empty and fill it afterwards. Once the layout belongs to
// the group, widgets added to it become children of the group and are deleted with it.
QGroupBox* Group(const QString& title, QLayout* layout) {
    auto* group = new QGroupBox(title);
    group->setLayout(layout);
    return group;
}

QWidget* Values() {
    auto* rows = new QVBoxLayout;
    auto* page = Group(u"数值行"_s, rows);
    rows->addWidget(new ValueRow(u"亮度"_s, -100, 100, 0, u"%"_s));
    auto* contrast = new ValueRow(u"对比度"_s, -100, 100, 0, u"%"_s);
    contrast->SetValue(45);
    rows->addWidget(contrast);
    // A range with fractions, set to 7.5, so that a value with a decimal place is seen next to the
    // whole ones.
    auto* radius = new ValueRow(u"模糊半径"_s, 0.1, 20, 1, u"像素"_s, 1);
    radius->SetValue(7.5);
    rows->addWidget(radius);
    auto* off = new ValueRow(u"阈值"_s, 0, 255, 128);
    off->setEnabled(false);
    rows->addWidget(off);
    rows->addWidget(new FieldRow(u"混合模式"_s, new ModeCombo(ModeList::WithDissolve)));
    // Three swatches in one field: an opaque colour, one with an alpha of 128 out of 255, and a
    // disabled one.
    auto* swatch = new QWidget;
    auto* line = new QHBoxLayout(swatch);
    line->addWidget(new ColorSwatch(qRgb(200, 90, 40)));
    auto* clear = new ColorSwatch(qRgba(40, 90, 200, 128));
    clear->SetWithAlpha(true);
    line->addWidget(clear);
    auto* dull = new ColorSwatch(qRgb(60, 160, 70));
    dull->setEnabled(false);
    line->addWidget(dull);
    line->addStretch();
    rows->addWidget(new FieldRow(u"颜色"_s, swatch));
    auto* filters = new QWidget;
    auto* both = new QHBoxLayout(filters);
    // The same list twice, usable and disabled, side by side.
    for (const bool enabled : {true, false}) {
        auto* list = new CColorPickerCombo;
        list->AddColor(qRgb(236, 138, 0), u"加温滤镜"_s);
        list->AddColor(qRgb(0, 109, 255), u"冷却滤镜"_s);
        list->setEnabled(enabled);
        both->addWidget(list);
    }
    rows->addWidget(new FieldRow(u"滤镜"_s, filters));
    rows->addStretch();
    return page;
}

// Each grid row holds one kind of control and each column one of its states. The column counter
// therefore starts again at 0 before each loop, and a new state must fit the four columns that the
// progress bar spans.
QWidget* Buttons() {
    auto* grid = new QGridLayout;
    auto* page = Group(u"按钮、选框和输入"_s, grid);
    auto* main = new QPushButton(u"确定"_s);
    main->setDefault(true);
    auto* off = new QPushButton(u"不可用"_s);
    off->setEnabled(false);
    auto* on = new QPushButton(u"按下"_s);
    on->setCheckable(true);
    on->setChecked(true);
    int column = 0;
    for (QPushButton* button : {main, new QPushButton(u"取消"_s), on, off})
        grid->addWidget(button, 0, column++);

    column = 0;
    // Each entry makes a check box and a radio button with the same text and state, one below the
    // other. The four entries cover checked and unchecked, first usable and then disabled.
    for (const auto& [text, checked, enabled] :
         {std::tuple{u"预览"_s, true, true}, std::tuple{u"等比"_s, false, true},
          std::tuple{u"灰色"_s, true, false}, std::tuple{u"灰色"_s, false, false}}) {
        auto* check = new QCheckBox(text);
        check->setChecked(checked);
        check->setEnabled(enabled);
        grid->addWidget(check, 1, column);
        auto* holder = new QWidget;  // radio buttons of one parent exclude each other
        auto* radio = new QRadioButton(text, holder);
        (new QHBoxLayout(holder))->addWidget(radio);
        radio->setChecked(checked);
        radio->setEnabled(enabled);
        grid->addWidget(holder, 2, column++);
    }

    auto* number = new QSpinBox;
    number->setRange(0, 1000);
    number->setValue(300);
    number->setSuffix(u" 像素"_s);
    auto* fixed = new QSpinBox;
    fixed->setEnabled(false);
    auto* text = new QLineEdit(u"未标题-1"_s);
    auto* empty = new QLineEdit;
    empty->setPlaceholderText(u"名称"_s);
    column = 0;
    // The list type is spelled out because the fields have different classes, from which no common
    // element type could be deduced.
    for (QWidget* field : std::initializer_list<QWidget*>{number, fixed, text, empty})
        grid->addWidget(field, 3, column++);

    auto* flat = new CFlatComboBox;
    flat->addItems({u"平面列表"_s, u"第二行"_s});
    auto* list = new QComboBox;
    list->addItems({u"普通列表"_s, u"第二行"_s});
    auto* editable = new QComboBox;
    editable->setEditable(true);
    editable->addItems({u"66.7%"_s, u"100%"_s});
    auto* dull = new QComboBox;
    dull->addItem(u"不可用"_s);
    dull->setEnabled(false);
    column = 0;
    for (QComboBox* field : std::initializer_list<QComboBox*>{flat, list, editable, dull})
        grid->addWidget(field, 4, column++);

    column = 0;
    // The first two entries differ in text and checked state but share a pattern, so the look of a
    // pressed button can be compared directly.
    for (const auto& [text, pattern, checked, enabled] :
         {std::tuple{u"自由"_s, 6, false, true}, std::tuple{u"曲线"_s, 6, true, true},
          std::tuple{u"光条"_s, 7, false, true}, std::tuple{u"灰色"_s, 6, false, false}}) {
        auto* shade = new CShadeButton(text);
        shade->setCheckable(true);
        shade->SetShade(pattern, 8, 30, 0, 0);
        shade->setChecked(checked);
        shade->setEnabled(enabled);
        grid->addWidget(shade, 5, column++);
    }
    auto* bar = new QProgressBar;
    bar->setTextVisible(false);
    bar->setValue(60);
    grid->addWidget(bar, 6, 0, 1, 4);
    return page;
}

// A gradient with three stops, one of them chosen; stops on one side or on both.
CGradientCtrl* SampleGradient(bool bothSides) {
    auto* control = new CGradientCtrl;
    // A reference to the control's own gradient, so the pegs set below go straight into what it
    // shows.
    CGradient& gradient = control->GetGradient();
    gradient.SetStartPeg(qRgb(40, 20, 90), 0);
    gradient.SetEndPeg(qRgb(255, 240, 200), 0);
    // The last two stops lie close together on purpose of showing crowded pegs: on a bar 300
    // pixels long, 0.03 of the length leaves them 9 pixels apart.
    for (const auto& [color, position] :
         {std::pair{qRgb(180, 40, 90), 0.35f}, std::pair{qRgb(240, 120, 40), 0.6f},
          std::pair{qRgb(250, 190, 80), 0.63f}})
        gradient.AddPeg(color, position, 0);
    control->SetSelIndex(1);
    control->SetPegSide(GradientBar::LeftOrBottom, bothSides);
    return control;
}

// Small boxes: a curve whose end is being moved, one drawn by hand, and one that can't be used.
QWidget* OtherCurves() {
    auto* page = new QWidget;
    auto* column = new QVBoxLayout(page);
    // The value Points serves as the disabled sample, see setEnabled below, while the other two
    // boxes stay usable.
    for (const CurveBox::Hand hand : {CurveBox::Hand::End, CurveBox::Hand::Draw, CurveBox::Hand::Points}) {
        auto* curve = new CurveBox;
        curve->ShowRamps(false);
        curve->setFixedSize(90, 90);
        curve->SetCurve(ControlCurve({{0, 0}, {180, 90}, {255, 255}}));
        curve->SetHand(hand);
        curve->setEnabled(hand != CurveBox::Hand::Points);
        column->addWidget(curve);
    }
    column->addStretch();
    return page;
}

QWidget* Curves() {
    auto* grid = new QGridLayout;
    auto* page = Group(u"曲线、渐变和角度"_s, grid);
    auto* curve = new CurveBox;
    curve->SetCurve(ControlCurve({{0, 0}, {45, 70}, {200, 180}, {255, 255}}), 2);
    // The large curve spans rows 0 to 3, beside the three dials in rows 0 to 2 and the small
    // curves in the last column. The gradients follow in rows 4 to 6 across all three columns.
    grid->addWidget(curve, 0, 0, 4, 1);
    auto* dial = new CRadialCtrl;
    dial->ShowValueBox(true);
    dial->SetAngle(45);
    grid->addWidget(dial, 0, 1);
    grid->addWidget(new CRadialCtrl, 1, 1);
    auto* dull = new CRadialCtrl;
    dull->ShowValueBox(true);
    dull->setEnabled(false);
    grid->addWidget(dull, 2, 1);
    // Row 3 has no dial and takes the spare height, which keeps the dials together at the top
    // instead of spreading them along the curve.
    grid->setRowStretch(3, 1);
    grid->addWidget(OtherCurves(), 0, 2, 4, 1);
    grid->addWidget(SampleGradient(false), 4, 0, 1, 3);
    grid->addWidget(SampleGradient(true), 5, 0, 1, 3);
    auto* off = SampleGradient(false);
    off->setEnabled(false);
    grid->addWidget(off, 6, 0, 1, 3);
    return page;
}

// The folder must already hold its pictures when this is called, because the list is pointed at it
// and one of its files is chosen at once.
QWidget* Pictures(const QString& folder) {
    auto* grid = new QGridLayout;
    auto* page = Group(u"图片和列表"_s, grid);
    auto* view = new PictureView;
    view->SetPicture(SamplePicture(1200, 800));
    grid->addWidget(view, 0, 0);
    // A small upright picture beside the large landscape one, to see how the view places either
    // shape.
    auto* small = new PictureView;
    small->SetPicture(SamplePicture(40, 90));
    grid->addWidget(small, 0, 1);
    auto* pictures = new PictureList;
    pictures->SetFolder(folder);
    // Comes after SetFolder, since the files are those of that folder. value(1) gives an empty
    // entry instead of failing when there are fewer than two.
    pictures->SetPicture(pictures->Files().value(1));
    grid->addWidget(pictures, 1, 0);
    auto* cells = new CellList;
    auto* rows = new SampleRows;
    // A view doesn't own its model, so the model is made a child of the list and goes away with
    // it.
    rows->setParent(cells);
    cells->setModel(rows);
    // Closes the circle: the list reports the click, the model changes its state, and its
    // dataChanged makes the list redraw.
    QObject::connect(cells, &CellList::CellClicked, rows, &SampleRows::Click);
    grid->addWidget(cells, 1, 1);
    return page;
}

// A page stack as panels and dialogs have it, in the narrowest and the widest panel.
QWidget* Stack(int width, const QStringList& titles) {
    auto* stack = new CStackDialog;
    for (int i = 0; i < titles.size(); ++i) {
        auto* page = new QWidget;
        auto* rows = new QVBoxLayout(page);
        rows->addWidget(new ValueRow(u"大小"_s, 1, 500, 20, u"像素"_s));
        rows->addWidget(new ValueRow(u"不透明度"_s, 0, 100, 100, u"%"_s));
        rows->addWidget(new FieldRow(u"模式"_s, new ModeCombo(ModeList::Pixel)));
        rows->addStretch();
        stack->AddPage(i, titles[i], page);
    }
    // Chooses the second page, so the selected tab has a neighbour on either side. It relies on at
    // least two titles, and the page numbers are the positions in the list.
    stack->SetPage(1);
    auto* dock = new QDockWidget(u"面板 %1"_s.arg(width));
    dock->setWidget(stack);
    // The width is fixed so that the layout around the panel can't give the tabs more room than
    // the panel is meant to have.
    dock->setFixedWidth(width);
    return dock;
}

// Puts the groups into two columns of two and the page stacks, with three buttons below them, into
// a third column. The buttons open what can't be shown in place, as these dialogs have windows of
// their own.
class Gallery : public QWidget {
  public:
    explicit Gallery(const QString& pictures) {
        setWindowTitle(u"控件"_s);
        auto* grid = new QGridLayout(this);
        grid->addWidget(Values(), 0, 0);
        grid->addWidget(Buttons(), 0, 1);
        grid->addWidget(Curves(), 1, 0);
        grid->addWidget(Pictures(pictures), 1, 1);
        auto* panels = new QVBoxLayout;
        // The tabs get harder to fit and then easier: 11 characters of titles at a width of 260,
        // then 16 at the same width, then 12 at 360.
        panels->addWidget(Stack(260, {u"历史"_s, u"信息"_s, u"直方图"_s, u"导航"_s, u"通道"_s}));
        panels->addWidget(Stack(260, {u"形状"_s, u"纹理"_s, u"混合画笔"_s, u"多重画笔"_s, u"颜色动态"_s}));
        panels->addWidget(Stack(360, {u"图层"_s, u"调整图层"_s, u"填充图层"_s, u"文字"_s}));
        auto* board = new QPushButton(u"颜色板…"_s);
        QObject::connect(board, &QPushButton::clicked, this,
                         [this] { CColorBoardDlg::Ask(this, qRgb(0, 255, 0), true); });
        auto* work = new QPushButton(u"长时间工作…"_s);
        QObject::connect(work, &QPushButton::clicked, this, [this] {
            // Lives until the end of the click, so the same dialog shows both kinds of work: first
            // 101 steps of 20 ms, about two seconds, with a known position, then a job of two
            // seconds that reports none.
            CProgressDlg progress(this, u"正在处理…"_s);
            for (int i = 0; i <= 100; ++i) {
                QThread::msleep(20);
                progress.SetPos(i);
            }
            progress.Run([] { QThread::sleep(2); });
        });
        auto* file = new QPushButton(u"打开…"_s);
        QObject::connect(file, &QPushButton::clicked, this, [this] {
            CFileDialogEx(CFileDialogEx::Open, u"打开"_s, {u"图像 (*.png *.jpg)"_s}, this).exec();
        });
        auto* row = new QHBoxLayout;
        row->addWidget(board);
        row->addWidget(work);
        row->addWidget(file);
        panels->addLayout(row);
        panels->addStretch();
        grid->addLayout(panels, 0, 2, 2, 1);
        // The lower row takes the extra height when the window grows, as the curves and lists gain
        // more from it than the value rows and buttons.
        grid->setRowStretch(1, 1);
    }
};

// What the toolkit brings along for the main window: menus, bars, docks, tabs, tables.
class Surroundings : public QMainWindow {
  public:
    Surroundings() {
        QMenu* menu = menuBar()->addMenu(u"文件"_s);
        menu->addAction(u"打开"_s)->setShortcut(QKeySequence::Open);
        menu->addSeparator();
        menu->addAction(u"不可用"_s)->setEnabled(false);
        // A checked entry beside plain, disabled and nested ones, so one picture of the open menu
        // shows all these kinds.
        QAction* grid = menu->addAction(u"网格"_s);
        grid->setCheckable(true);
        grid->setChecked(true);
        menu->addMenu(u"最近打开文件"_s)->addAction(u"图片"_s);
        menuBar()->addMenu(u"编辑"_s)->addAction(u"撤销"_s);

        auto* options = addToolBar(u"选项"_s);
        options->addAction(Marker(false), u"一"_s);
        QAction* on = options->addAction(Marker(true), u"二"_s);
        on->setCheckable(true);
        on->setChecked(true);
        options->addSeparator();
        options->addWidget(new QLabel(u"模式 "_s));
        options->addWidget(new ModeCombo(ModeList::Pixel));
        options->addWidget(new QCheckBox(u"连续"_s));
        auto* tools = new CToolBarEx(u"工具"_s);
        addToolBar(Qt::LeftToolBarArea, tools);
        // The remainder is 0 or 1 in turn, so hollow and filled markers alternate, starting with a
        // hollow one.
        for (int i = 0; i < 5; ++i) tools->addAction(Marker(i % 2), QString::number(i));

        auto* documents = new QTabWidget;
        documents->setDocumentMode(true);
        documents->setTabsClosable(true);
        // The text is read as HTML, so the tag gives two lines.
        auto* text = new QTextEdit(u"一行文字<br>另一行"_s);
        documents->addTab(text, u"照片.jpg"_s);
        documents->addTab(new QWidget, u"未标题-1"_s);
        setCentralWidget(documents);

        auto* stack = new CStackDialog;
        auto* cells = new CellList;
        auto* rows = new SampleRows;
        rows->setParent(cells);
        cells->setModel(rows);
        stack->AddPage(0, u"历史"_s, cells);
        // The code of the first character serves as page number. The four titles begin
        // differently, and none of the codes is 0, which the page above already uses.
        for (const QString& title : {u"信息"_s, u"直方图"_s, u"导航"_s, u"通道"_s})
            stack->AddPage(title[0].unicode(), title, new QWidget);
        auto* first = new QDockWidget(u"信息类"_s);
        first->setWidget(stack);
        addDockWidget(Qt::RightDockWidgetArea, first);
        auto* table = new QTableWidget(4, 2);
        table->setHorizontalHeaderLabels({u"名称"_s, u"大小"_s});
        table->setItem(0, 0, new QTableWidgetItem(u"单元格"_s));
        // The current cell is an empty one below the only filled cell, so the selection and plain
        // text are seen apart.
        table->setCurrentCell(1, 0);
        auto* tabs = new QTabWidget;
        tabs->addTab(table, u"表格"_s);
        tabs->addTab(new QWidget, u"其他"_s);
        auto* second = new QDockWidget(u"面板"_s);
        second->setWidget(tabs);
        // The second panel goes to the same side as the first and shares the height with it, which
        // also brings the divider between docks into view.
        addDockWidget(Qt::RightDockWidgetArea, second);
        statusBar()->showMessage(u"就绪"_s);
        resize(1100, 700);
    }
};

// Takes a picture of a window in the state a user would see, then hides it so that it doesn't get
// in the way of the next one.
void Shoot(QWidget& window, const QString& file) {
    window.show();
    // Runs the event loop by hand, since no exec() is active in this mode. Twenty rounds of 20 ms
    // give layouts, delayed loading and animations at least 400 ms to settle before the picture is
    // taken.
    for (int i = 0; i < 20; ++i) {
        QApplication::processEvents();
        QThread::msleep(20);
    }
    window.grab().save(file);
    window.hide();
}

void WriteShots(const QString& folder, const QString& pictures) {
    QDir().mkpath(folder);
    Gallery gallery(pictures);
    Shoot(gallery, folder + u"/gallery.png"_s);
    Surroundings surroundings;
    Shoot(surroundings, folder + u"/surroundings.png"_s);
    // Finds the first menu of the bar, the one with the shortcut, the disabled entry and the
    // checked entry.
    QMenu* menu = surroundings.menuBar()->findChild<QMenu*>();
    // popup() returns at once, while exec() would wait here for a choice that nobody makes.
    menu->popup(QPoint(10, 10));
    Shoot(*menu, folder + u"/menu.png"_s);
    CColorBoardDlg board;
    board.SetColor(qRgb(0, 230, 60));
    Shoot(board, folder + u"/color_board.png"_s);
    // The same board is used again, now with transparency, so the two pictures differ only in that
    // mode and the colour.
    board.SetWithAlpha(true);
    board.SetColor(qRgba(150, 110, 80, 160));
    Shoot(board, folder + u"/color_board_alpha.png"_s);
    CFileDialogEx open(CFileDialogEx::Open, u"打开"_s, {u"图像 (*.png *.jpg)"_s});
    Shoot(open, folder + u"/open.png"_s);
    ModeCombo modes(ModeList::WithDissolve);
    modes.show();
    modes.showPopup();
    // The open list is a window of its own, so a picture of the combo box wouldn't contain it. The
    // window is reached through the view inside it.
    Shoot(*modes.view()->window(), folder + u"/modes.png"_s);
    CProgressDlg progress(nullptr, u"正在处理…"_s);
    progress.SetPos(40);
    // Grabbed directly, as grab() can draw a widget that was never shown.
    progress.grab().save(folder + u"/progress.png"_s);
}

}  // namespace

// Prepares texts, style and sample files, then either writes the pictures and ends or opens the
// window and waits.
int main(int argc, char** argv) {
    QApplication app(argc, argv);
    ToolkitTexts texts;
    // The application keeps just a pointer, so the translator has to live as long as main. It is
    // installed before any widget is made, so that the first texts already come from it.
    app.installTranslator(&texts);
    ApplyHouseStyle(app);

    const QStringList arguments = app.arguments();
    const QString pictures = QDir::tempPath() + u"/vemo_gallery"_s;
    // Creates the folder and the one inside it in a single call. Both must exist before the files
    // are saved.
    QDir().mkpath(pictures + u"/sub"_s);
    // Nine pictures from upright to wide: number 0 is 60 by 150 and number 8 is 300 by 70. The odd
    // numbers go into the subfolder, so five lie at the top and four below.
    for (int i = 0; i < 9; ++i)
        SamplePicture(60 + 30 * i, 150 - 10 * i)
            .save(pictures + u"/%1%2.png"_s.arg(i % 2 ? u"sub/"_s : QString()).arg(i));
    // A file with a picture's name but plain text inside, to show what the list makes of a file it
    // can't decode.
    QFile broken(pictures + u"/broken.png"_s);
    if (broken.open(QFile::WriteOnly)) broken.write("no picture");
    broken.close();

    // value() returns an empty string when the argument is missing, so a start without arguments
    // opens the window. The folder falls back to the current one in the same way.
    if (arguments.value(1) == u"shots"_s) {
        WriteShots(arguments.value(2, u"."_s), pictures);
        return 0;
    }
    Gallery gallery(pictures);
    gallery.show();
    return app.exec();
}
