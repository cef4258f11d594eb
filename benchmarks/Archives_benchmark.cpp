// What it costs to read a panel from an archive, beside the bare XML parser and beside painting the
// result once.

#include "zylcore/proplist/Utils.h"
#include "zylui/archives/ButtonAdapters.h"
#include "zylui/archives/UI_NodeArchive.h"
#include "zylui/archives/ViewAdapters.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>
#include <expat.h>

namespace {

using namespace zylui;
using namespace zylui::ui;

// An empty subclass is enough here, as the benchmarks only need an instance that they can own.
class Manager : public OS_NodeManager { };

struct Scene {
    // Both members are constructed before this body runs, so GDI+ and the manager exist by the
    // time the desktop and the window class are set up.
    Scene()
    {
        platform::UseHeadlessDesktop();
        OS_Window::UI_Initialize(nullptr);
    }
    // Declared before the manager, so that it is constructed first and destroyed last.
    utility::StartupShutdownGdiPlus const gdiplus;
    Manager manager;
};

// A thousand buttons in a view
UTF8String WriteButtons()
{
    using Tag = boost::intrusive_ptr<UI_NodeTag>;
    Tag const root = GetUI_SubViewAdapter()->CreateObject();
    root->GetNode()->UI_SetLocalRectF({0, 0, 4000, 500});
    // Keeps a reference to every tag until the archive has been written, since the view is handed
    // only the plain node pointers.
    std::vector<Tag> buttons;
    for (int i = 0; i < 1000; ++i) {
        buttons.push_back(GetUI_TextButtonAdapter()->CreateObject());
        // The cast is unchecked and relies on this adapter making text buttons.
        auto& button = static_cast<controls::UI_TextButton&>(*buttons.back()->GetNode());
        button.SetText(L"Button " + std::to_wstring(i));
        // Forty columns of 100 by 20 fill the root exactly: button 41 lands at x 100, y 20, and
        // the 25 rows end at 500.
        button.UI_SetLocalRectF({i % 40 * 100.f, i / 40 * 20.f, 90, 18});
        button.UI_Show(true);
        root->GetNode()->ChildPushBack(&button);
    }
    UI_NodeArchive archive;
    archive.BuildFromRootNode(root, nullptr);
    return archive.GetAsXML();
}

void BareParser(benchmark::State& state)
{
    Scene const scene;
    // Written before the loop, so that making the XML is not timed.
    UTF8String const xml = WriteButtons();
    for (auto _ : state) {
        // A parser that has been given its final buffer takes no further document, so each pass
        // creates its own.
        XML_Parser const parser = XML_ParserCreate("UTF-8");
        // The handlers do nothing, but expat still has to call them, which belongs to the cost of
        // parsing.
        XML_SetElementHandler(
            parser, [](void*, char const*, char const**) {}, [](void*, char const*) {});
        XML_SetCharacterDataHandler(parser, [](void*, char const*, int) {});
        XML_Parse(parser, xml.data(), static_cast<int>(xml.size()), 1);
        XML_ParserFree(parser);
    }
}
BENCHMARK(BareParser)->Unit(benchmark::kMillisecond);

void ReadList(benchmark::State& state)
{
    Scene const scene;
    UTF8String const xml = WriteButtons();
    for (auto _ : state) {
        // A new list in each pass, so that every read fills an empty one.
        PropList list;
        zylcore::proplist::utils::ReadPropList(xml, list);
    }
}
BENCHMARK(ReadList)->Unit(benchmark::kMillisecond);

void BuildTree(benchmark::State& state)
{
    Scene const scene;
    PropList list;
    // Parsed once ahead of the loop, which leaves only the building of nodes to be timed.
    zylcore::proplist::utils::ReadPropList(WriteButtons(), list);
    for (auto _ : state) {
        NamedNodeMap names;
        UI_NodeArchive archive;
        archive.BuildFromPropList(list, names, NodeClassFactory());
    }
}
BENCHMARK(BuildTree)->Unit(benchmark::kMillisecond);

void PaintTree(benchmark::State& state)
{
    Scene const scene;
    NamedNodeMap names;
    UI_NodeArchive archive;
    archive.BuildFromXML(WriteButtons(), names, NodeClassFactory());
    auto const* const supplier = scene.manager.GetOSDrawSupplier();
    // As large as the root view, so all the buttons lie on the surface.
    drawbot::SurfaceP surface(supplier, 4000, 500, false);
    drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());
    for (auto _ : state)
        (*archive.NodeBegin())->GetNode()->UI_Draw(&drawbot);
}
BENCHMARK(PaintTree)->Unit(benchmark::kMillisecond);

} // namespace
