#pragma once

// Healing, patch and red eye; blur, sharpen and smudge; dodge, burn and sponge.
struct RetouchToolOptions {
    // Retouching.
    int m_nSpotHealMode = 0;  // row of ModeList::Pixel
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
};
