#include "ui/tools/selection_options.h"

void SoftenSelection(CObjSelect& selection, int feather, int antiAlias) {
    const int radius = feather > 0 ? feather : antiAlias ? 3 : 0;
    // A selection that is too small for it stays hard.
    if (selection.IsValid() && radius > 1) static_cast<void>(selection.Feather(radius).Ok());
}
