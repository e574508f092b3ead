// One photo takes on all six aspects of another.

#include "bench.h"
#include "core/imitate/imitation.h"

void AddRows() {
    Group("Imitation");
    Row("statistics of the reference", {.milliseconds = 500},
        [] { Must(!ImitationStats::Of(Photo(2)).hues.IsEmpty()); });
    // The first three aspects are merely switched on. The last three also take a number, so the
    // two rows differ in nothing but grey, step and light.
    const auto all = [](const std::string& name, int grey, int step, int light) {
        const ImitationOptions options{{true}, {true}, {true}, {true, grey}, {true, step}, {true, light}};
        Change("all six: " + name, {.milliseconds = 3000}, [options](QImage& photo) {
            // Both rows come from this one lambda and share the static, so the reference is built
            // once, by whichever runs first.
            static const ImitationReference reference(Photo(2));
            ImitatePicture(photo, reference, options);
        });
    };
    all("raised, diffused, texture", 1, 1, 2);
    all("lowered, strengthened, cracked plaster", 3, 2, 3);
}
