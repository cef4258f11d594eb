#include "archives/Catalogue.h"

#include "zylui/archives/ButtonAdapters.h"
#include "zylui/archives/ContainerAdapters.h"
#include "zylui/archives/NumberAdapters.h"
#include "zylui/archives/PictureAdapters.h"
#include "zylui/archives/PopupAdapters.h"
#include "zylui/archives/TextAdapters.h"
#include "zylui/archives/ViewAdapters.h"

namespace zylui::ui {

void MakeCatalogue()
{
    GetUI_NodeAdapter();
    GetUI_SubViewAdapter();
    GetUI_ControlViewAdapter();
    GetUI_InteractiveControlViewAdapter();
    GetUI_TransformSubViewAdapter();
    GetUI_TextEditAdapter();
    GetUI_TextEditSingleAdapter();
    GetUI_TextEditMultiAdapter();
    GetUI_TextEditMultiWithScrollAdapter();
    GetUI_ClearButtonTextEditAdapter();
    GetUI_LayoutViewAdapter();
    GetUI_PathBarAdapter();
    GetUI_NumberEditAdapter();
    GetUI_StaticTextAdapter();
    GetUI_TextCrawlAdapter();
    GetUI_RadioGroupAdapter();
    GetUI_ButtonAdapter();
    GetUI_RadioButtonAdapter();
    GetUI_TextButtonAdapter();
    GetUI_PopupAdapter();
    GetUI_PopupListBoxAdapter();
    GetUI_PicturePopupAdapter();
    GetUI_PopupEditAdapter();
    GetUI_CheckboxAdapter();
    GetUI_AnglePickerAdapter();
    GetUI_KnobAdapter();
    GetUI_PictureButtonAdapter();
    GetUI_PictureTextButtonAdapter();
    GetUI_OwnerDrawButtonAdapter();
    GetUI_HotTextAdapter();
    GetUI_HotTextNumberAdapter();
    GetUI_DividerAdapter();
    GetUI_SliderTAdapter();
    GetUI_ScrollBarAdapter();
    GetUI_ScrollBarVerticalAdapter();
    GetUI_ScrollBarHorizontalAdapter();
    GetUI_SliderAdapter();
    GetUI_SliderHotTextNumberAdapter();
    GetUI_ScrollViewAdapter();
    GetUI_SectionViewAdapter();
    GetUI_StaticImageAdapter();
    GetUI_ProgressBarAdapter();
    GetUI_ArrangementViewAdapter();
    GetUI_TabStopAdapter();
    GetUI_DisclosureTriangleButtonAdapter();
    GetUI_TabWellAdapter();
    GetUI_SplitterViewAdapter();
    GetUI_OutlineBoxAdapter();
    GetUI_LockButtonAdapter();
    GetUI_LinkButtonAdapter();
    GetUI_ListBoxAdapter();
    GetUI_TabContainerAdapter();
    GetUI_TabViewAdapter();
    GetUI_LevelMeterAdapter();
    GetUI_MultiColumnTreeAdapter();
    GetUI_PickWhipButtonAdapter();

    // Nobody asks for these by anything but their name.
    static UI_TextEditPasswordAdapter const password(GetUI_TextEditAdapter(), true, false);
    static UI_GridViewAdapter const gridView(GetUI_SubViewAdapter(), false, true);
    static ShortcutFieldAdapter const shortcutField(GetUI_InteractiveControlViewAdapter(), true);
}

} // namespace zylui::ui
