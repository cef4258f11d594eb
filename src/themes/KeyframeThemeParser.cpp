#include "zylui/themes/KeyframeThemeParser.h"

#include "zylui/themes/KeyframeThemeEditor.h"

#include <locale>
#include <optional>
#include <sstream>
#include <type_traits>
#include <utility>

namespace zylui::ui {

namespace {

// Nothing when the attribute is missing or holds no such number
template <class T>
std::optional<T> ReadNumber(
    std::map<UTF16String, UTF16String> const& attributes, UTF16String const& name)
{
    auto const found = attributes.find(name);
    if (found == attributes.end())
        return {};
    std::wistringstream stream(found->second);
    stream.imbue(std::locale::classic());
    // Streams read "-1" as the largest unsigned number.
    if (std::is_unsigned_v<T> && (stream >> std::ws).peek() == L'-')
        return {};
    T value = 0;
    if (!(stream >> value))
        return {};
    return value;
}

} // namespace

KeyframeThemeParser::KeyframeThemeParser(KeyframeThemeEditor& editor)
    : mEditor(editor)
{
}

void KeyframeThemeParser::StartDocument()
{
    TakeBack_();
    mPosition = 0;
    mIsInsideTheme = false;
}

void KeyframeThemeParser::StartElement(UTF16String const& name, Attributes_ const& attributes)
{
    if (name == L"KeyFrame") {
        ReadKeyFrame_(attributes);
    } else if (name == L"Theme") {
        mIsInsideTheme = true;
        mPosition = ReadNumber<float>(attributes, L"t").value_or(mPosition);
    } else if (name == L"FontSize") {
        ReadFontSize_(attributes);
    }
}

void KeyframeThemeParser::EndElement(UTF16String const& name)
{
    if (name != L"Theme")
        return;
    mPosition = 0;
    mIsInsideTheme = false;
}

void KeyframeThemeParser::TakeBack_()
{
    mChanges.clear();
    for (auto const& bringBack : std::exchange(mLostKeys, {}))
        bringBack();
}

void KeyframeThemeParser::EndDocument()
{
    mLostKeys.clear();
    for (auto const& change : std::exchange(mChanges, {}))
        change();
    mEditor.Update();
    mEditor.SetFontSizeScheme(mEditor.GetFontSizeScheme());
}

void KeyframeThemeParser::ReadKeyFrame_(Attributes_ const& attributes)
{
    auto const id = ReadNumber<unsigned long long>(attributes, L"name");
    if (!id)
        return;
    if (mSeenColors.insert(*id).second) {
        mLostKeys.push_back([this, id = *id, track = mEditor.GetColorTrack(*id)] {
            mEditor.SetColorTrack(id, track);
            mSeenColors.erase(id);
        });
        mEditor.ClearColorKeyValue(*id);
    }
    auto const position = mIsInsideTheme ? mPosition : ReadNumber<float>(attributes, L"t");
    auto const value = ReadNumber<float>(attributes, L"v");
    if (!position || !value)
        return;

    auto const hold = attributes.find(L"hold");
    KeyframeThemeEditor::KeyValue const key(ReadNumber<float>(attributes, L"h").value_or(0.0f),
        ReadNumber<float>(attributes, L"s").value_or(0.0f), *value,
        ReadNumber<float>(attributes, L"a").value_or(1.0f),
        hold != attributes.end() && hold->second == L"true");
    mChanges.push_back([this, id = *id, position = *position, key] {
        mEditor.SetColorKeyValue(id, position, key);
    });
}

void KeyframeThemeParser::ReadFontSize_(Attributes_ const& attributes)
{
    auto const id = ReadNumber<unsigned long long>(attributes, L"name");
    auto const size = ReadNumber<float>(attributes, L"size");
    auto const scheme = ReadNumber<unsigned long long>(attributes, L"scheme");
    if (!id || !size || !scheme)
        return;
    mChanges.push_back([this, id = *id, size = *size, scheme = *scheme] {
        mEditor.SetFontSizeSchemeValue(id, scheme, size);
    });
}

} // namespace zylui::ui
