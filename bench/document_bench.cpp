// What a person waits for in a document of three layers.

#include "bench.h"
#include "core/document/compositor.h"
#include "core/document/document.h"
#include "core/picture/look_alike.h"

namespace {

// It lives as long as the program, as the store of its history does.
CVEMODoc& Document() {
    static CVEMODoc* document = [] {
        auto* made = new CVEMODoc(Photo(1), QStringLiteral("bench"));
        for (int i = 2; i < 4; ++i) {
            made->AddLayer(std::make_unique<CLayerImage>(Photo(i), QString::number(i)), QStringLiteral("+"));
            made->CurrentLayer().opacity = 128;
        }
        return made;
    }();
    return *document;
}

// Ten layers of the same picture over a photo.
void ShowTen(const CVEMODoc& document) {
    Compose(document, QRectF(0, 0, kWidth, kHeight), QSize(kWidth, kHeight) / 4, 0xff808080);
}
std::shared_ptr<CVEMODoc> TenOf(const QImage& picture) {
    auto document = std::make_shared<CVEMODoc>(Photo(1), QStringLiteral("ten"));
    for (int i = 0; i < 10; ++i)
        document->AddLayer(std::make_unique<CLayerImage>(picture, QString::number(i)), QStringLiteral("+"));
    return document;
}

void Show(const QRectF& canvas, const QSize& window) {
    Compose(Document(), canvas, window, 0xff808080);
}

}  // namespace

void AddRows() {
    Group("History");
    // The first stroke after a step gives the layer memory of its own.
    Row(
        "first change after a step", {.milliseconds = 50},
        [] { WriteRows(Document().CurrentLayer().picture)[0][0] += 1; },
        [] { Document().AddHistoryStep(QStringLiteral("x")); });
    Row(
        "record a step", {.milliseconds = 50}, [] { Document().AddHistoryStep(QStringLiteral("x")); },
        [] { WriteRows(Document().CurrentLayer().picture)[0][0] += 1; });
    // At its worst: the stroke went from corner to corner and changed nothing.
    static QImage same = Photo();
    Detach(same);
    Row("look for a stroke's change", {.milliseconds = 30},
        [] { Must(LookAlike(Photo(), same, same.rect())); });
    const auto goBack = [](int steps) {
        const int last = static_cast<int>(Document().CurrentLayer().steps.size()) - 1;
        Must(Document().GoToHistoryStep(Document().CurrentIndex(), std::max(0, last - steps)).Ok());
    };
    Row(
        "undo", {.milliseconds = 200}, [=] { goBack(1); }, [=] { goBack(0); });
    // The picture is in a file, and so are those that it shares its unchanged parts with.
    Row(
        "back to a step out of memory", {.milliseconds = 200}, [=] { goBack(8); },
        [=] {
            // What was read ahead of the last run goes first.
            PictureStore::OfThisProcess().Flush();
            goBack(0);
            PictureStore::OfThisProcess().Flush();
            PictureStore::OfThisProcess().SetBudget(0);
        });

    Group("Drawing a window of 1600 x 1000");
    for (const int percent : {25, 64, 100, 400}) {
        const double zoom = percent / 100.0;
        Row("at " + std::to_string(percent) + " %", {.milliseconds = 30},
            [=] { Show(QRectF(100, 100, 1600 / zoom, 1000 / zoom), QSize(1600, 1000)); });
    }
    QImage title = NewPicture(kWidth, kHeight);
    for (int i = 0; i < 600 * 100; ++i) title.setPixel(2000 + i % 600, 1000 + i / 600, 0xffffffff);
    const auto titles = TenOf(title), photos = TenOf(Photo(2));
    PictureStore::OfThisProcess().Flush();
    Row("ten layers with a small thing each", {.times = 1.5}, [=] { ShowTen(*titles); }, {},
        {"ten photos", [=] { ShowTen(*photos); }});
    Row("after a dab of 100", {.milliseconds = 16},
        [] { Show(QRectF(2000, 2000, 150, 100), QSize(150, 100)); });
}
