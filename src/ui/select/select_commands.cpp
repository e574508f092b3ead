#include "ui/select/select_commands.h"

#include "ui/shell/busy.h"
#include "ui/shell/main_frame.h"

namespace {

CommandHandler Change(void (*change)(CLayerImage&)) {
    return [change](const CommandContext& context) {
        const BusyCursor busy;
        change(context.document->CurrentLayer());
        context.document->TellSelectionChanged();
    };
}

}  // namespace

void AddSelectCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kSelectAll, Change([](CLayerImage& layer) {
        if (layer.selection.IsValid()) layer.lastSelection = layer.selection;
        layer.selection.SelectRect(layer.Bounds(), Combine::New, layer.Bounds());
    }));
    commands.Handle(kSelectNone, Change([](CLayerImage& layer) {
        if (layer.selection.IsValid()) layer.lastSelection = layer.selection;
        layer.selection.Clear();
    }));
    commands.Handle(kSelectReselect, Change([](CLayerImage& layer) { layer.selection = layer.lastSelection; }));
    commands.Handle(kSelectInverse, Change([](CLayerImage& layer) { layer.selection.Invert(layer.picture.size()); }));
}
