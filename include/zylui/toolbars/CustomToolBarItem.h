#pragma once

#include "zylui/toolbars/PictureToolBarItem.h"
#include "zylui/toolbars/UI_CustomControlWrapper.h"

namespace zylui::controls {

// A tool that is a control of the host's. While people edit the bar, a button stands for it.
class ZYLUI_API CustomToolBarItem : public PictureToolBarItem {
public:
    using CreateFunction = boost::shared_ptr<
        boost::function<boost::intrusive_ptr<UI_CustomControlWrapper>(ULong32 const&)>>;
    using GetControlHeightFunction = boost::shared_ptr<boost::function<void(ULong32, float&)>>;

    // The function is asked once. Without a control the tool is an empty place.
    CustomToolBarItem(UTF16String const& toolBarID, utility::ResourceManager const* resources,
        utility::DrawbotImageResourceCache* images, CreateFunction create, ULong32 toolID);

    CreateFunction const& GetCreateFunction_() const { return mCreate; }
    void SetGetControlHeightFunction(GetControlHeightFunction const&) { } // the bar asks it

    // ToolBarItem
    bool IsEnabled() override { return !mControl || mControl->UI_IsEnabled(); }
    void Enable(bool enable) override;
    void SetInactiveEdges(float top, float bottom, float left, float right) override;
    void SetEditingMode(bool editing) override;

    // PictureToolBarItem
    void SetControlSize(RectT<float> const& size) override;

protected:
    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override { UI_Node::UI_Draw(drawbot); }
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    boost::intrusive_ptr<UI_CustomControlWrapper> mControl; // may be null
    CreateFunction const mCreate;
    InactiveEdges mInactiveEdges;
    bool mWasControlEnabled = true; // as it was told last
    bool mWasShown = true; // before people edit the bar
};

} // namespace zylui::controls
