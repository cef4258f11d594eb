/*
 * Checks which cursor Windows shows after cursors are picked by number or made from an image. The
 * tests act through the resource manager or DisplayCursorFromImage, then read the thread's current
 * cursor back with GetCursor. They compare either its handle, to see whether a cursor was reused,
 * or its size and hot spot, to see which picture was chosen. Scale, settings and the image cache
 * are shared through the fixture's manager, so the order of steps within a test matters.
 */
#include "zylui/resources/Cursors.h"

#include "support/NodeTest.h"
#include "zylcore/errors/Error.h"
#include "zylui/drawbot/ImageP.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"

namespace zylui::utility {
namespace {

// What a cursor looks like to the system
struct Look {
    // The types match those of BITMAP and ICONINFO, so GetLook can fill the struct in braces
    // without a narrowing conversion.
    LONG width, height;
    DWORD hotX, hotY;

    bool operator==(Look const& other) const
    {
        return std::tie(width, height, hotX, hotY)
            == std::tie(other.width, other.height, other.hotX, other.hotY);
    }
    // Lets a failed EXPECT_EQ print readable values, such as "32 x 32 at 8, 8".
    friend std::ostream& operator<<(std::ostream& out, Look const& look)
    {
        return out << look.width << " x " << look.height << " at " << look.hotX << ", "
                   << look.hotY;
    }
};

class CursorsTest : public ui::NodeTest {
protected:
    // The current cursor outlives a single test, so each one starts from the arrow and can't pass
    // on a cursor left by the one before.
    CursorsTest() { SetCursor(LoadCursorW(nullptr, IDC_ARROW)); }

    static HINSTANCE GetTestModule()
    {
        HINSTANCE module = nullptr;
        // With this flag the second argument is an address inside the wanted module, not a name.
        // The type information of this class lies in the test's own module.
        GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
            reinterpret_cast<LPCWSTR>(&typeid(CursorsTest)), &module);
        return module;
    }

    static Look GetLook(HCURSOR cursor)
    {
        // GetIconInfo hands out new bitmaps that the caller must delete, hence the two
        // DeleteObject calls. The size is taken from the colour bitmap, so a monochrome cursor,
        // which has none, would read as 0 x 0.
        ICONINFO info = {};
        GetIconInfo(cursor, &info);
        BITMAP bitmap = {};
        GetObjectW(info.hbmColor, sizeof bitmap, &bitmap);
        DeleteObject(info.hbmColor);
        DeleteObject(info.hbmMask);
        return {bitmap.bmWidth, bitmap.bmHeight, info.xHotspot, info.yHotspot};
    }

    ResourceManager const& resources = *manager.GetResourceManager();
};

TEST_F(CursorsTest, SuitTheScreenAsFarAsTheirPicturesDo)
{
    struct {
        char const* name;
        int cursor;
        float scale;
        // Drives both settings for larger pictures. At scale 2, cursor 10 is 64 wide with them on
        // and 32 with them off.
        bool loadsLarger;
        Look look;
    } const cases[] = {
        {"normal screen", 10, 1, true, {32, 32, 8, 8}},
        {"dense screen", 10, 2, true, {64, 64, 16, 16}},
        {"dense screen, larger pictures off", 10, 2, false, {32, 32, 8, 8}},
        {"between, with a picture for it", 21, 1.5f, true, {48, 48, 14, 14}},
        {"between, without one", 10, 1.5f, true, {64, 64, 16, 16}},
        {"text", 1, 1, false, {32, 32, 4, 12}},
        {"small picture on a larger canvas", 26, 2, true, {30, 18, 28, 10}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        manager.SetScaleMatrix({{0, 0}, {c.scale, c.scale}});
        manager.GetCustomSettingsManager()->SetCustomSetting(ui::LOAD_2X_IMAGES, c.loadsLarger);
        manager.GetCustomSettingsManager()->SetCustomSetting(ui::LOAD_3TO2X_IMAGES, c.loadsLarger);
        // The second and third cases differ only in the settings, so an image cached for one must
        // not serve the other.
        manager.GetDrawbotImageResourceCache()->RemoveCachedImage(
            nullptr, "CursorID-" + std::to_string(c.cursor), drawbot::kImageFilePNG);

        // A separate manager for each case keeps a cursor made earlier for the same number and
        // scale from being shown again.
        OS_ResourceManager const fresh(static_cast<OS_ResourceManager const&>(resources));
        fresh.DisplayCursor(c.cursor);
        EXPECT_EQ(GetLook(GetCursor()), c.look);
    }
}

TEST_F(CursorsTest, AreMadeOnceAndFoundInTheLibraryByOtherModules)
{
    resources.DisplayCursor(10);
    auto* const splitter = GetCursor();
    // Moves away from the splitter, so that finding it again later proves something. System
    // cursors are shared, so loading the arrow twice gives the same handle.
    resources.DisplayCursor(5);
    EXPECT_EQ(GetCursor(), LoadCursorW(nullptr, IDC_ARROW));

    OS_ResourceManager const host(GetTestModule());
    for (auto const policy : {ResourceManager::kLoadFromResource, ResourceManager::kLoadFromFile}) {
        // The named picture doesn't exist, under either policy, yet showing 10 must still give the
        // very handle the library made.
        host.MakeCursorFromPNG(10, L"missing", 0, 0, policy);
        host.DisplayCursor(5);
        host.DisplayCursor(10);
        EXPECT_EQ(GetCursor(), splitter);
    }
    host.DisplayCursor(30); // nobody has it
    EXPECT_EQ(GetCursor(), splitter);
}

TEST_F(CursorsTest, FollowTheScaleOfTheInterface)
{
    manager.GetCustomSettingsManager()->SetCustomSetting(ui::LOAD_2X_IMAGES, true);
    // Going back to 1 shows that the larger cursor doesn't stick. The same manager is used
    // throughout, with nothing cleared between the steps.
    for (int const scale : {1, 2, 1}) {
        manager.SetScaleMatrix({{0, 0}, {float(scale), float(scale)}});
        resources.DisplayCursor(10);
        EXPECT_EQ(GetLook(GetCursor()).width, 32 * scale);
    }
}

TEST_F(CursorsTest, OfOneNumberDifferFromModuleToModule)
{
    // Claims to own a picture for cursor 10 but delivers the one for cursor 26, so the two
    // modules' cursors can be told apart by width.
    struct Host : OS_ResourceManager {
        using OS_ResourceManager::OS_ResourceManager;
        bool HasBinary(UTF16String const& name, UTF16String const& type) const override
        {
            return type == L"png" && name == L"CursorID-10";
        }
        void GetBinary(
            UTF16String const&, UTF16String const& type, std::vector<char>* bytes) const override
        {
            ui::UI_NodeManager::GetConst()->GetResourceManager()->GetBinary(
                L"CursorID-26", type, bytes);
        }
    } const host(GetTestModule());
    OS_ResourceManager const library(static_cast<OS_ResourceManager const&>(resources));
    // The library goes first: if cursors were kept by number alone, the host would then get its 32
    // wide one instead of 15.
    library.DisplayCursor(10);
    EXPECT_EQ(GetLook(GetCursor()).width, 32);
    host.DisplayCursor(10);
    EXPECT_EQ(GetLook(GetCursor()).width, 15);
}

TEST_F(CursorsTest, HideOnceWhileThereIsNoImage)
{
    auto const image = manager.GetDrawbotImageResourceCache()->GetImage(
        &resources, nullptr, "CursorID-10", drawbot::kImageFilePNG);
    DisplayCursorFromImage(nullptr, 0, 0);
    // Windows counts hide and show calls. If the second call hid the cursor again, the single show
    // below would not bring it back.
    DisplayCursorFromImage(nullptr, 0, 0);
    EXPECT_FALSE(OS_ResourceManager::IsCursorVisible());
    // A negative coordinate stands for the middle of that axis: -1 becomes 16 on a picture 32
    // wide, while 3 is kept.
    DisplayCursorFromImage(image, -1, 3);
    EXPECT_TRUE(OS_ResourceManager::IsCursorVisible());
    EXPECT_EQ(GetLook(GetCursor()), (Look{32, 32, 16, 3}));
}

TEST_F(CursorsTest, StayWhenTheSystemRefusesAPicture)
{
    constexpr int kWidth = 20000;
    std::vector<DWORD> pixels(kWidth);
    drawbot::BufferImageP image(manager.GetOSDrawSupplier(), kWidth, 1, 4 * kWidth,
        drawbot::kPixelBGRA, pixels.data(), nullptr);
    image.GetMutableImpl()->SetScaleRatio(2); // more pixels than a bitmap can have
    resources.DisplayCursor(10);
    auto* const splitter = GetCursor();
    DisplayCursorFromImage(image.GetMutableImpl(), 0, 0);
    // A failed attempt must leave both the previous cursor and its visibility as they were.
    EXPECT_EQ(GetCursor(), splitter);
    EXPECT_TRUE(OS_ResourceManager::IsCursorVisible());
}

TEST_F(CursorsTest, DataOfAnotherVersionIsRefused)
{
    // Answers every request with a small property list whose only key depends on the name, so no
    // real resource is needed and the module can be null.
    struct Stored : OS_ResourceManager {
        using OS_ResourceManager::OS_ResourceManager;
        bool HasBinary(UTF16String const&, UTF16String const&) const override { return true; }
        void GetBinary(
            UTF16String const& name, UTF16String const&, std::vector<char>* bytes) const override
        {
            std::string const text = "<prop.map><prop.list><prop.pair><key>"
                + std::string(name == L"other" ? "Other" : "ZYL_CursorData")
                + "</key><string>1.1</string></prop.pair></prop.list></prop.map>";
            bytes->assign(text.begin(), text.end());
        }
    } const stored(nullptr);
    // The first has the expected key with version 1.1, the second a different key altogether; both
    // must throw instead of yielding a hot spot.
    EXPECT_THROW(LoadCursorHotSpot(L"newer", stored), zylcore::config::Error);
    EXPECT_THROW(LoadCursorHotSpot(L"other", stored), zylcore::config::Error);
}

} // namespace
} // namespace zylui::utility
