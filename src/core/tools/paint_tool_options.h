#pragma once

// The brushes, stamps, erasers and fills.
struct PaintToolOptions {
    // Brush; the size serves every tool with a brush.
    int m_nBrushMode = 0;  // rows of ModeList::Pixel; opacities are percents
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
    int m_bBrushFromPicture = 0;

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
    int m_nPencilTextureMode = 0;
    int m_bPencilFromPicture = 0;

    // Colour replacement.
    int m_nColorReplaceMode = 0;      // 颜色, 色相, 饱和度, 亮度
    int m_nColorReplaceSampling = 2;  // 前景色板, 背景色板, 取样一次, 连续
    int m_nColorReplaceTolerance = 32;

    // Stamps and history brushes.
    int m_nPatternStampOpacity = -1;  // negative: as strong as the brush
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
    int m_nBucketTextureMode = 0;
};
