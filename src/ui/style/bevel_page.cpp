/*
 * Builds the form for a bevel in three parts, from top to bottom, with rows tied to fields of the
 * given styles. Handlers write straight into those fields and then call TellChanged, while
 * functions given to Follow bring rows in line with the values. The lambdas hold references, so
 * the styles must outlive the page.
 */
#include <QCheckBox>
#include <QLayout>

#include "ui/style/effect_pages.h"
#include "ui/style/point_box.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/picture_file_row.h"

using namespace Qt::Literals::StringLiterals;

CStyleBevelPage::CStyleBevelPage(LayerStyles& styles) {
    AddStructure(styles.bevel);
    AddLight(styles.bevel);
    AddTexture(styles.bevel, styles.pattern);
}

void CStyleBevelPage::AddStructure(Bevel& bevel) {
    // For rows that are tied to no field: they are shown with a fixed value, and the text tells
    // the user that they have no effect.
    const auto addUnread = [this](ValueRow* row) {
        EnableIfRead(row, false, u"此项对浮雕不起作用"_s);
        Add(row);
    };
    Heading(u"结构"_s);
    List(u"样式"_s, bevel.style, {u"外斜面"_s, u"内斜面"_s, u"浮雕效果"_s, u"枕状浮雕"_s});
    List(u"方法"_s, bevel.technique, {u"平滑"_s, u"雕刻清晰"_s, u"雕刻柔和"_s});
    addUnread(new ValueRow(u"深度"_s, 1, 1000, 100, u"%"_s));
    Color(u"方向"_s, bevel.baseColor)->Field()->setToolTip(u"点击选择浮雕的基本色"_s);
    Number(u"大小"_s, bevel.size, 0, 250, u"像素"_s);
    addUnread(new ValueRow(u"硬化"_s, 0, 16, 0, u"像素"_s));
    Number(u"综合透明度"_s, bevel.opacity, 0, 255);
}

void CStyleBevelPage::AddLight(Bevel& bevel) {
    const auto addMode = [this](const QString& label, int& mode, QRgb& color, int& opacity) {
        ModeAndColor(label, mode, color);
        ValueRow* row = Number(u"透明度"_s, opacity, 0, 255);
        // `mode` is itself a reference to a field of the bevel, so the capture stays good after
        // addMode returns. In mode 0 the opacity has no effect.
        Follow([row, &mode] { EnableIfRead(row, mode != 0, u"模式为“正常”时不起作用"_s); });
    };
    Heading(u"阴影与光泽"_s);
    AddPointRow(*this, u"角度"_s, bevel.light, QRectF(0, 0, 1, 1));
    auto* antiAlias = new QCheckBox(u"消除锯齿"_s);
    connect(antiAlias, &QCheckBox::clicked, this, [this, &bevel](bool on) {
        bevel.antiAlias = on;
        TellChanged();
    });
    ContourButton(u"光泽等高线"_s, u"斜面和浮雕"_s, bevel.contour)->layout()->addWidget(antiAlias);
    addMode(u"高光模式"_s, bevel.highlightMode, bevel.highlightColor, bevel.highlightOpacity);
    addMode(u"阴影模式"_s, bevel.shadowMode, bevel.shadowColor, bevel.shadowOpacity);
    Number(u"中心区加光度"_s, bevel.centreLight, 0, 255);
}

void CStyleBevelPage::AddTexture(Bevel& bevel, QImage& texture) {
    auto* box = new QCheckBox(u"纹理"_s);
    // clicked comes only from the user, so setChecked below doesn't ask for a picture again.
    connect(box, &QCheckBox::clicked, this, [this, &bevel, &texture](bool on) {
        const QImage chosen = on ? AskForPicture(window()) : QImage();
        // Unticking and giving up the choice both leave a null picture, which turns the texture
        // off but keeps the earlier image in `texture`.
        bevel.textured = !chosen.isNull();
        if (bevel.textured) texture = chosen;
        TellChanged();
    });
    Add(QString(), box);
    ValueRow* scale = Number(u"缩放"_s, bevel.textureScale, 1, 200, u"%"_s);
    ValueRow* depth = Number(u"深度"_s, bevel.textureDepth, -255, 255);
    Follow([=, &bevel] {
        // The tick is taken from the bevel, not from the click, so a choice given up doesn't count
        // as ticked.
        box->setChecked(bevel.textured);
        for (ValueRow* row : {scale, depth}) EnableIfRead(row, bevel.textured, u"勾选“纹理”后才起作用"_s);
    });
}
