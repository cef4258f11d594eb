#include "zylui/panels/ConsoleView.h"

#include "ConsoleOutput.h"
#include "zylcore/console/Console.h"
#include "zylcore/console/ConsoleLogFile.h"
#include "zylcore/errors/Error.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/tracing/DebugDatabase.h"
#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/panels/CodeProfilerConsoleView.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::sharedui {

using controls::TreeRowP;
using zylcore::console::ConsoleLogFile;
using zylcore::debug::DebugDatabase;
using zylcore::utility::CheckedDynamicCast;
using zylcore::utility::UTF16to8;
using zylcore::utility::UTF8to16;

namespace {

ConsoleView* instance = nullptr;

// By the letters A to Z whatever their case; all else as it is stored
bool IsKeyLess(UTF8String const& a, UTF8String const& b)
{
    auto const fold = [](char unit) {
        return utility::ToLowerAscii(static_cast<unsigned char>(unit));
    };
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
        [&](char left, char right) { return fold(left) < fold(right); });
}

void FillCell(ui::UI_SubView& cell, UTF8String const& key, ui::UI_SubView* control)
{
    boost::intrusive_ptr<ui::UI_SubView> const held(control);
    cell.DeleteChildren();
    control->UI_SetToolTip(UTF8to16(key), 0); // also what screen readers call its value
    control->UI_SetLocalRectF(cell.UI_GetLocalRectF(false));
    control->UI_SetLayoutBinding(
        Flags<unsigned char>(ui::UI_SubView::kBindRightEdge | ui::UI_SubView::kBindBottomEdge));
    control->UI_Show(true);
    cell.UI_SetLayoutsChildren(true);
    cell.ChildPushBack(held);
    cell.UI_Show(true);
}

controls::UI_StaticText* MakeLabel(UTF8String const& text)
{
    auto* const label = new controls::UI_StaticText;
    label->SetValue(UTF8to16(text));
    label->SetTextTruncation(drawbot::kTruncatePathEllipsis);
    return label;
}

// The editors know their key alone, and may outlive the console.

controls::UI_TextEdit* MakeValueEdit(UTF8String const& key)
{
    auto* const edit = new controls::UI_TextEdit(
        Flags<ULong32>(static_cast<ULong32>(controls::kEditTextFlag_TabToParent)));
    edit->SetValue(UTF8to16(DebugDatabase::Instance().GetEntry(key)));
    edit->NotifyWhenChanged(Callback([key](controls::UI_ControlMessage* message) {
        DebugDatabase::Instance().SetEntry(
            key, UTF16to8(message->GetControlAs<controls::UI_TextEdit>()->GetValue()));
    }));
    return edit;
}

// Leaves the wheel to the list around it.
class VolumeEdit : public controls::UI_NumberEdit {
public:
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        return !event.IsAction(ui::PointerEvent::kActionWheel)
            && UI_NumberEdit::UI_DoMouseEvent(target, event);
    }
};

controls::UI_NumberEdit* MakeVolumeEdit(UTF8String const& category)
{
    auto* const edit = new VolumeEdit;
    edit->SetDecimalPlaces(0);
    edit->SetMinMaxValue(0, 10, zylcore::debug::GetTraceVolume(category));
    edit->NotifyWhenChanged(Callback([category](controls::UI_ControlMessage* message) {
        auto* const changed = message->GetControlAs<controls::UI_NumberEdit>();
        int const volume = changed->GetIntValue();
        zylcore::debug::SetTraceVolume(category, volume);
        changed->SetIntValue(volume); // people may have typed a fraction
    }));
    return edit;
}

} // namespace

Long32 ConsoleView::kMaxLineCount = 500;

// What can fail comes first: nobody writes into a console that was not made.
ConsoleView::ConsoleView(drawbot::SupplierInterface const* supplier)
    : mLogButton(new controls::UI_TextButton)
    , mTree(new controls::UI_MultiColumnTree(2, /*rowHeight=*/18))
    , mProfilerView(new CodeProfilerConsoleView)
{
    UI_SetClipToSelfEnabled(true);
    if (instance)
        zylcore::config::ThrowError(zylcore::config::ErrorLevel::kError,
            "$$$/zylui/sharedui/Error/ConsoleExists=There is a console already.", 105, 46, true);

    auto const factory = [this](UTF16String const& name) { return CreateCustomNodes(name); };
    mPanel = CheckedDynamicCast<ui::UI_SubView>(ui::UI_NodeBuilder::LoadViewFromXML(
        *ui::UI_NodeManager::Get()->GetResourceManager(), supplier, L"ConsoleView", mNodes, factory)
                                                    .get());
    ChildPushBack(mPanel);
    InitControls();
    mPanel->UI_Show(true);

    mLogButton->SetText(
        utility::LocalizeString("$$$/zylui/sharedui/ConsoleView/CreateLogFile=Create Log File"));
    mLogButton->SetWantsKeyboardFocus(true);
    mLogButton->NotifyWhenChanged(Callback([] {
        UTF16String path;
        auto& log = ConsoleLogFile::GetInstance();
        if (log.GetLogFilePath(path, /*onlyOpen=*/false))
            log.OpenLogFile(zylcore::filesupport::ToNative(path).u8string());
    }));
    ChildPushBack(mLogButton);

    mTree->Init(Flags<ULong32>(static_cast<ULong32>(controls::kScrollViewNoHorizontalScrollBar)));
    mTree->SetSupportUserSelectableRows(false);
    mTree->SetDrawGridLines(/*rows=*/true, /*columns=*/false);
    mTree->SetIndicateFocus(false);
    mTree->SetAutoResizableColumns({1});
    mTree->SetRowVisibilityChangedCallback(
        mHeard.Add([this](TreeRowP row) { OnTreeViewRowVisibilityChanged(row); }));
    ChildPushBack(mTree);
    ChildPushBack(mProfilerView);

    instance = this;
    zylcore::console::Initialize();
    RegisterLocalCommands();
    ConsoleOutput::Get().Open();
}

ConsoleView::~ConsoleView()
{
    if (instance != this)
        return;
    instance = nullptr;
    UnregisterLocalCommands();
    ConsoleOutput::Get().Close();
    zylcore::console::Terminate();
}

ConsoleView* ConsoleView::GetInstance()
{
    return instance;
}

void ConsoleView::InitControls()
{
    auto const connect = [this](char const* id,
                             void (ConsoleView::*handler)(controls::UI_ControlChangedMessage*)) {
        if (auto* const button = dynamic_cast<controls::UI_TextButton*>(GetNodeForID(id).get()))
            button->NotifyWhenChanged(
                mHeard.Add([this, handler](controls::UI_ControlChangedMessage* message) {
                    (this->*handler)(message);
                }));
    };
    connect("ClearButton", &ConsoleView::ClearButtonChanged);
    connect("HelpButton", &ConsoleView::HelpButtonChanged);
    mCommandLine = CheckedDynamicCast<controls::UI_TextEdit>(GetNodeForID("ConsoleIn").get());
    mOutput = CheckedDynamicCast<controls::UI_TextEdit>(GetNodeForID("ConsoleOut").get());
}

boost::intrusive_ptr<ui::UI_Node> ConsoleView::GetNodeForID(UTF8String const& id) const
{
    auto const found = mNodes.find(id);
    return found == mNodes.end() ? nullptr : found->second;
}

void ConsoleView::ClearButtonChanged(controls::UI_ControlChangedMessage* message)
{
    if (message->GetControlAs<controls::UI_TextButton>()->GetValue() != controls::kButtonOff)
        return;
    ClearOutput();
    mCommandLine->UI_GainKeyboardFocus(ui::kFocusRestored); // people go on with their command
}

void ConsoleView::HelpButtonChanged(controls::UI_ControlChangedMessage* message)
{
    if (message->GetControlAs<controls::UI_TextButton>()->GetValue() != controls::kButtonOff)
        return;
    mCommandLine->UI_GainKeyboardFocus(ui::kFocusRestored);
    zylcore::console::ExecuteCommand(L"con.help", zylcore::utility::streams::Debug());
}

// The output

UTF16OutputStream& ConsoleView::Out()
{
    return ConsoleOutput::Get().GetStream();
}

void ConsoleView::PostBuffer(UTF8String const& piece)
{
    ConsoleOutput::Get().Post(piece);
}

void ConsoleView::DisplayBuffer()
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const displaying(&ConsoleOutput::displaying);
    ConsoleOutput::Slice const slice = ConsoleOutput::Get().Pop();
    if (slice.text.empty())
        return;
    if (slice.isFirst && mDisplayedMessages > kMaxLineCount)
        EmptyOutput_();
    mDisplayedMessages += slice.pieces;
    mOutput->AppendText(UTF8to16(slice.text));
    mOutput->ScrollToEnd();
}

UTF16String ConsoleView::GetOutput() const
{
    for (auto left = ConsoleOutput::Get().CountSlices(); left > 0 && instance == this; --left)
        instance->DisplayBuffer();
    return mOutput->GetValue();
}

void ConsoleView::ClearOutput()
{
    ConsoleOutput::Get().Discard();
    EmptyOutput_();
}

void ConsoleView::EmptyOutput_()
{
    mOutput->SetValue(UTF16String());
    mDisplayedMessages = 0;
}

// Views

void ConsoleView::ShowView(ViewState state)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mViewState = state;
    bool const showsPanel = state == kViewStateConsole || state == kViewStateOutputOnly;
    bool const showsTree = !showsPanel && state != kViewStateProfiler;
    if (showsPanel)
        ShowConsoleControls(state == kViewStateConsole);
    if (showsTree)
        RebuildTreeView();
    if (!showsPanel && mPanel->UI_HasKeyboardFocus(/*leafOnly=*/false))
        mPanel->UI_LoseKeyboardFocus(); // to this view, not to a button of the next one
    mPanel->UI_Show(showsPanel);
    mTree->UI_Show(showsTree);
    mProfilerView->UI_Show(state == kViewStateProfiler);
    mLogButton->UI_Show(state == kViewStateTraceCategoriesWithLog);
    UI_SizeChanged(UI_GetLocalRectF(false)); // where a subclass keeps room for itself
    bool const isLeftByOtherView = UI_HasKeyboardFocus(/*leafOnly=*/true);
    if (state == kViewStateConsole && isLeftByOtherView)
        mCommandLine->UI_GainKeyboardFocus(ui::kFocusRestored);
}

void ConsoleView::ShowConsoleControls(bool show)
{
    if (show) {
        mPanel->UI_Show(true);
        mTree->UI_Show(false);
        mLogButton->UI_Show(false);
    }
    for (char const* const id : {"ClearButton", "HelpButton", "ConsoleCommandText", "ConsoleIn"}) {
        if (auto const control = GetNodeForID(id))
            control->UI_Show(show);
    }
    UI_SizeChanged(UI_GetLocalRectF(false));
}

void ConsoleView::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    LayOut_(bounds);
}

void ConsoleView::LayOut_(RectT<float> const& bounds)
{
    constexpr float kLogButtonHeight = 20;

    if (!mPanel || bounds.IsEmpty())
        return;
    mPanel->UI_SetLocalRectF(bounds);
    PlaceOutput_();

    RectT<float> tree = bounds;
    if (mViewState == kViewStateTraceCategoriesWithLog) {
        mLogButton->UI_SetLocalRectF({bounds.GetOrigin(), {bounds.Width(), kLogButtonHeight}});
        tree = {bounds.Left(), bounds.Top() + kLogButtonHeight, bounds.Width(),
            std::max(0.f, bounds.Height() - kLogButtonHeight)};
    }
    mTree->SetColumnWidth(0, std::min(mKeysWidth, tree.Width() / 2)); // leaves room for the values
    mTree->UI_SetLocalRectF(tree);
    mProfilerView->UI_SetLocalRectF(bounds);
}

// It fills the panel alone, or ends above the command line. Where it begins is up to its owner.
void ConsoleView::PlaceOutput_()
{
    constexpr float kGap = 15; // before the command line

    bool const hasCommandLine = mCommandLine->UI_IsViewVisible();
    bool const fillsPanel = mViewState == kViewStateOutputOnly && !hasCommandLine;
    RectT<float> const inside = mPanel->UI_GetLocalRectF(false);
    RectT<float> output = mOutput->UI_GetLocalRectF(true);
    if (fillsPanel && !mOutputMargins)
        mOutputMargins = {output.Left(), output.Top(), inside.Right() - output.Right(), 0};
    if (fillsPanel)
        output = inside;
    else if (mOutputMargins)
        output = InsetRectByEdges(inside, *std::exchange(mOutputMargins, std::nullopt));
    if (!fillsPanel)
        output.SetBottom(std::max(output.Top(),
            hasCommandLine ? GetNodeForID("ConsoleCommandText")->UI_GetLocalRectF(true).Top() - kGap
                           : inside.Bottom()));
    mOutput->UI_SetLocalRectF(output);
    mOutput->ScrollToEnd(); // the newest line stays in sight
}

// The focus belongs to the command line, where there is one.

void ConsoleView::UI_FocusChanged(ui::FocusChangeReason reason)
{
    if (mCommandLine->UI_IsShown() && UI_HasKeyboardFocus(/*leafOnly=*/true)
        && reason != ui::kFocusFromChild)
        mCommandLine->UI_GainKeyboardFocus(reason);
    UI_SubView::UI_FocusChanged(reason);
}

// The tree of keys with their values

void ConsoleView::RebuildTreeView()
{
    std::list<UTF8String> keys;
    if (ShowsDebugKeys_())
        DebugDatabase::Instance().GetDebugKeys(keys);
    else
        zylcore::debug::GetTraceCategories(keys);
    keys.remove(UTF8String());
    keys.sort(IsKeyLess);

    mRowKeys.clear();
    mTree->RemoveAllRows(/*silent=*/true);
    for (UTF8String const& key : keys)
        mRowKeys[mTree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true)] = key;
    mTree->SortTree();
    mTree->ScrollToTop();
    mKeysWidth = MeasureKeys_();
}

void ConsoleView::OnTreeViewRowVisibilityChanged(TreeRowP row)
{
    auto const found = mRowKeys.find(row);
    auto const keyCell = row->GetCellView(0);
    auto const valueCell = row->GetCellView(1);
    if (found == mRowKeys.end() || !keyCell || !valueCell)
        return;
    UTF8String const key = found->second;
    FillCell(*keyCell, key, MakeLabel(key));
    if (ShowsDebugKeys_())
        FillCell(*valueCell, key, MakeValueEdit(key));
    else
        FillCell(*valueCell, key, MakeVolumeEdit(key));
}

float ConsoleView::MeasureKeys_() const
{
    constexpr float kLeastWidth = 70;
    constexpr float kPadding = 20;

    drawbot::FontP const font(ui::UI_NodeManager::GetConst()->GetOSDrawSupplier(),
        GetThemeFontName(0).c_str(), nullptr,
        GetThemeFontSize(controls::UI_ControlView::DefaultTextSizeId()));
    float width = kLeastWidth;
    for (auto const& entry : mRowKeys)
        width = std::max(width, font->MeasureStringWidth(UTF8to16(entry.second).c_str(), -1));
    return width + kPadding;
}

} // namespace zylui::sharedui
