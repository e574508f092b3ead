#pragma once

#include <QRgb>
#include <QString>
#include <optional>

#include "core/brush/brush_settings.h"

// What the measure tool has found, in pixels and degrees.
struct Measurement {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    double angle = 0;
    int length = 0;
};

// Every option of every tool, as its option bar shows it. Numbers and rows are plain ints, check boxes 0 or
// 1, so that a bar can be bound to them. Tools read these values, never a widget; a change on a bar is stored
// at once.
struct ToolOptions {
    // Marquees.
    int m_nRectMarqueeMode = 0;  // selection modes: new, add, subtract, intersect, exclude
    int m_nRectMarqueeFeather = 0;
    int m_nRectMarqueeStyle = 0;  // 0 stretch to width and height, 1 keep the ratio
    int m_nRectMarqueeWidth = 0;
    int m_nRectMarqueeHeight = 0;
    int m_nEllipseMarqueeMode = 0;
    int m_nEllipseMarqueeFeather = 0;
    int m_nEllipseMarqueeStyle = 0;
    int m_nEllipseMarqueeWidth = 0;
    int m_nEllipseMarqueeHeight = 0;
    int m_nFreehandMarqueeMode = 0;
    int m_nFreehandMarqueeFeather = 0;
    int m_nFreehandMarqueeStyle = 0;  // 正常, 约束长宽比, 固定大小
    int m_nFreehandMarqueeWidth = 0;
    int m_nFreehandMarqueeHeight = 0;
    int m_bRectMarqueeAntiAlias = 0;
    int m_bEllipseMarqueeAntiAlias = 0;
    int m_bFreehandMarqueeAntiAlias = 0;

    // Lassos.
    int m_bLassoAntiAlias = 0;
    int m_bMagneticLassoAntiAlias = 0;
    int m_nLassoMode = 0;
    int m_nLassoFeather = 0;
    int m_nPolygonLassoMode = 0;
    int m_nPolygonLassoFeather = 0;
    int m_nMagneticLassoMode = 0;
    int m_nMagneticLassoFeather = 0;
    int m_nMagneticLassoWidth = 38;
    int m_nMagneticLassoContrast = 32;

    // Wand and quick selection.
    int m_bQuickSelectAntiAlias = 0;
    int m_nMagicWandMode = 0;
    int m_nMagicWandFeather = 0;
    int m_nMagicWandTolerance = 32;
    int m_bMagicWandAntiAlias = 0;
    int m_nQuickSelectMode = 1;  // 新选择, 添加到选区, 从选区中减去
    int m_nQuickSelectFeather = 0;

    // Move.
    int m_bMoveAutoSelect = 1;
    int m_bMoveShowBounds = 1;  // the current layer is framed
    int m_nMoveAlignY = 0;      // none, top, middle, bottom
    int m_nMoveAlignX = 0;      // none, left, centre, right

    // Slices.
    int m_nSliceAlignV = 0;
    int m_nSliceAlignH = 0;
    int m_nSliceDistributeV = 0;
    int m_nSliceDistributeH = 0;
    int m_nSliceArrange = 0;  // 置为顶层, 前移一层, 后移一层, 置为底层

    // Retouching.
    int m_nSpotHealMode = 0;  // row of the 30-row mode list
    int m_bSpotHealBaseColor = 0;
    int m_bSpotHealTexture = 1;
    int m_bSpotHealOriginal = 0;
    int m_nHealingMode = 0;
    int m_bHealingSampled = 1;
    int m_bHealingPattern = 0;
    int m_nPatchMode = 0;
    int m_bPatchSource = 1;
    int m_bPatchDestination = 0;
    int m_bPatchTransparent = 0;
    int m_bPatchUsePattern = 0;
    int m_nRedEyePupilSize = 50;
    int m_nRedEyeDarken = 50;

    // Brush; the size serves every tool with a brush.
    int m_nBrushMode = 0;  // rows of the 30-row mode list; opacities are percents
    int m_nBrushOpacity = 50;
    int m_nBrushSize = 50;
    int m_bAirbrush = 0;
    int m_bBrushBlendColorOnly = 0;
    int m_bBrushBlendChannelOnly = 1;
    int m_bBrushBlendModeOnly = 0;
    int m_nBrushBlendComponent = 0;  // the brush's own copy of the blend page
    int m_nBrushBlendColorSource = 0;
    int m_nBrushBlendColorRange = 32;
    int m_nBrushBlendChannel = 0;
    int m_nBrushTextureMode = 0;

    // Pencil.
    int m_nPencilMode = 0;
    int m_nPencilOpacity = 30;
    int m_bPencilBlendColorOnly = 0;
    int m_bPencilBlendChannelOnly = 1;
    int m_bPencilBlendModeOnly = 0;
    int m_nPencilBlendComponent = 0;  // the pencil's
    int m_nPencilBlendColorSource = 0;
    int m_nPencilBlendColorRange = 32;
    int m_nPencilBlendChannel = 0;

    // Colour replacement.
    int m_nColorReplaceMode = 0;      // 颜色, 色相, 饱和度, 亮度
    int m_nColorReplaceSampling = 2;  // 前景色板, 背景色板, 取样一次, 连续
    int m_nColorReplaceTolerance = 32;

    // Stamps and history brushes.
    int m_nCloneStampMode = 0;
    int m_nCloneStampOpacity = 100;
    int m_nHistoryBrushMode = 0;
    int m_nHistoryBrushOpacity = 50;
    int m_nArtHistoryMode = 0;
    int m_nArtHistoryOpacity = 30;
    int m_nArtHistoryStyle = 0;  // 轻柔, 坚硬, 凹反射, 平面, 块化
    int m_nArtHistoryArea = 10;
    int m_nArtHistoryTolerance = 32;

    // Erasers.
    int m_nEraserMode = 0;  // 前景色, 背景色, 去掉所有颜色
    int m_nEraserOpacity = 100;
    int m_nBgEraserSampling = 1;  // 连续, 单次, 背景色板
    int m_nBgEraserLimits = 1;    // 连续, 不连续, 查找边缘
    int m_nBgEraserTolerance = 32;
    int m_nMagicEraserTolerance = 32;
    int m_nMagicEraserOpacity = 50;

    // Gradient and paint bucket.
    int m_nGradientType = 3;  // linear, rectangular, triangular, polygonal, circular, four-leaf
    int m_nGradientMode = 0;  // row of the 31-row mode list
    int m_nGradientOpacity = 50;
    int m_nBucketSource = 0;  // foreground colour, pattern
    int m_nBucketMode = 0;
    int m_nBucketOpacity = 50;
    int m_nBucketTolerance = 32;

    // Focus and toning.
    int m_nBlurMode = 0;
    int m_nBlurStrength = 100;
    int m_nSharpenMode = 0;
    int m_nSharpenStrength = 100;
    int m_nSmudgeMode = 0;
    int m_nSmudgeStrength = 50;
    int m_nDodgeRange = 0;  // shadows, midtones, highlights
    int m_nDodgeExposure = 50;
    int m_nBurnRange = 0;  // as above
    int m_nBurnExposure = 50;
    int m_nSpongeMode = 0;  // saturate, desaturate
    int m_nSpongeFlow = 50;

    // Text and shapes.
    QString m_strTextFace = QStringLiteral("Arial");
    int m_nShapeFillType = 0;  // 路径, 渐变填充, 颜色填充
    int m_nShapeMode = 0;  // row of the 30-row mode list; this, opacity and smooth edge are for 颜色填充
    int m_nShapeOpacity = 100;
    int m_nPolygonSides = 3;
    int m_nLineWidth = 1;
    int m_bShapeAntiAlias = 0;

    // Samples.
    int m_nEyedropperSample = 0;          // 取样点, 3x3平均, 5x5平均
    std::optional<Measurement> measured;  // nothing before the first measure and after clearing it

    // The pages of the brush panel.
    BrushSettings brush;

    // The two current colours.
    QRgb foreground = 0xffffffff;
    QRgb background = 0xff9b9b9b;
};
