#pragma once

#include <QSize>

#include "core/vector/shape_look.h"
#include "core/vector/text_style.h"

// Shapes and text.
struct ShapeToolOptions {
    enum FillType { Path, GradientFill, ColorFill };

    TextStyle text;   // of what is typed next
    ShapeLook shape;  // what the shape panel gives the next shape

    // The shape bar.
    int m_nShapeFillType = Path;
    int m_nShapeMode = 0;  // row of ModeList::Shape; this, opacity and smooth edge are for ColorFill
    int m_nShapeOpacity = 100;
    int m_nPolygonSides = 3;
    int m_nLineWidth = 1;
    int m_bShapeAntiAlias = 0;

    // Slices. The sizes are those of the last drag, and not valid before it.
    QSize sliceOnScreen;
    QSize sliceInPicture;
    int m_nSliceAlignV = 0;
    int m_nSliceAlignH = 0;
    int m_nSliceDistributeV = 0;
    int m_nSliceDistributeH = 0;
    int m_nSliceArrange = 0;  // 置为顶层, 前移一层, 后移一层, 置为底层
};
