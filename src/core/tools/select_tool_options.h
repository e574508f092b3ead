#pragma once

// The marquees, lassos and wands.
struct SelectToolOptions {
    enum SizeStyle { FreeSize, KeptRatio, FixedSize };  // what typing a width or height does

    // Marquees.
    int m_nRectMarqueeMode = 0;  // selection modes: new, add, subtract, intersect, exclude
    int m_nRectMarqueeFeather = 0;
    int m_nEllipseMarqueeMode = 0;
    int m_nEllipseMarqueeFeather = 0;
    int m_nFreehandMarqueeMode = 0;
    int m_nFreehandMarqueeFeather = 0;
    int m_nFreehandMarqueeStyle = FreeSize;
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
};
