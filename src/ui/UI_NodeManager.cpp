#include "zylui/ui/UI_NodeManager.h"

#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "HandDownSurroundings.h"
#include "TypingKeeper.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/errors/Error.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/OS_EditTextT.h"
#include "zylui/drawbot/OSSupplier.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/UI_Node.h"
#include "zylui/ui/UI_OSSubViewAdapter.h"
#include "zylui/ui/UI_ToolTipManager.h"

namespace zylui::ui {

namespace {

HINSTANCE GetOwnModule()
{
    static char const anchor = 0; // lies in this library
    HMODULE module = nullptr;
    GetModuleHandleExW(
        GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT,
        reinterpret_cast<LPCWSTR>(&anchor), &module);
    return module;
}

} // namespace

UI_NodeManager* UI_NodeManager::S_NodeManagerP = nullptr;

UI_NodeManager::UI_NodeManager()
{
    mResourceManager.Reset(new utility::OS_ResourceManager(GetOwnModule()));
    mCustomSettings.Reset(new CustomSettingsManager);
    mMainThread = zylcore::threads::RegisterCurrentThreadAsMainThread();
    mImageCacheP0.Reset(new utility::DrawbotImageResourceCache);
    mToolTipManager.Reset(new UI_ToolTipManager);
    mOSDrawSupplier.Reset(drawbot::NewOSSupplier());
    HandDownSurroundings();
    Set(this);
}

UI_NodeManager::~UI_NodeManager()
{
    zylcore::config::ErrorManager::Get().Run([this] { EndInputCapture(true); });
    Set(nullptr);
    CaptureKeeper::Get() = {};
    FocusKeeper::Get() = {};
    TypingKeeper::Get() = {};
}

utility::ResourceManager const* UI_NodeManager::GetResourceManager() const
{
    if (!mResourceManager)
        zylcore::config::ThrowError(zylcore::config::ErrorLevel::kError,
            "$$$/zylui/utility/Error/ResourceUtils/UnableToAccessResource="
            "Unable to access resource.",
            105, 20, true);
    return mResourceManager.Get();
}

utility::DrawbotImageResourceCache* UI_NodeManager::GetDrawbotImageResourceCache() const
{
    return mImageCacheP0.Get();
}

drawbot::ImageInterface* UI_NodeManager::GetImage(drawbot::SupplierInterface const* supplier,
    UTF8String const& name, drawbot::ImageFileType type) const
{
    ZYL_REQUIRE(mImageCacheP0.Get());
    return mImageCacheP0->GetImage(GetResourceManager(), supplier, name, type).get();
}

boost::shared_ptr<zylcore::threads::AsyncEventLoopAdaptor> UI_NodeManager::GetExecutor() const
{
    // Not the registration: other threads may keep this longer than the manager lives.
    return boost::make_shared<zylcore::threads::AsyncEventLoopAdaptor>();
}

void UI_NodeManager::TerminateDrawing()
{
    mImageCacheP0.Reset();
}

void UI_NodeManager::InstallEditTextCreationFunction(EditTextCreationFunction function)
{
    mEditTextCreation = function;
}

void UI_NodeManager::CreateEditText(Flags<ULong32> editFlags, controls::EditTextAlignment alignment,
    UI_Node* parent, boost::intrusive_ptr<UI_Node>& node, controls::OS_EditText*& editText)
{
    if (mEditTextCreation && *mEditTextCreation) {
        CallFunction(mEditTextCreation, editFlags, alignment, parent, node, editText);
        if (node && editText)
            return;
    }
    auto const edit = controls::CreateOSEditText(editFlags, alignment);
    boost::intrusive_ptr<UI_OSSubViewAdapter> const adapter(new UI_OSSubViewAdapter);
    adapter->GetOSViewContainer()->ChildPushBack(edit);
    edit->UI_Show(true);
    node = adapter;
    editText = edit.get();
    parent->ChildPushBack(adapter);
}

void UI_NodeManager::UnregisterFunctions()
{
    mActivationFunctions.Add(nullptr);
    mTextEditFocusFunctions.Add(nullptr);
    mUserResizeFunctions.Add(nullptr);
}

} // namespace zylui::ui
