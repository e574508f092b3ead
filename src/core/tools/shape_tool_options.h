#pragma once

#include <QString>

// Shapes, text and slices.
struct ShapeToolOptions {
    // Text and shapes.
    QString m_strTextFace = QStringLiteral("Arial");
    int m_nShapeFillType = 0;  // 路径, 渐变填充, 颜色填充
    int m_nShapeMode = 0;  // row of the 30-row mode list; this, opacity and smooth edge are for 颜色填充
    int m_nShapeOpacity = 100;
    int m_nPolygonSides = 3;
    int m_nLineWidth = 1;
    int m_bShapeAntiAlias = 0;

    // Slices.
    int m_nSliceAlignV = 0;
    int m_nSliceAlignH = 0;
    int m_nSliceDistributeV = 0;
    int m_nSliceDistributeH = 0;
    int m_nSliceArrange = 0;  // 置为顶层, 前移一层, 后移一层, 置为底层
};
