/*
 * Checks that JSON text and the trees of boost::any values that stand for it turn into each other
 * without loss. One test writes a tree and reads it back, others read damaged text or look up
 * members, and the last one writes trees at and beyond the limit of depth. Reading and writing
 * share that limit, so what the writer accepts the reader takes too.
 */
#include "zylcore/errors/Error.h"
#include "zylcore/serialization/Serialization.h"

#include <boost/make_shared.hpp>
#include <gtest/gtest.h>
#include <limits>

namespace zylcore::serialization {
namespace {

UTF8String Nested(int levels)
{
    // Nested(2) gives "[[]]", an array whose one element is an empty array.
    return UTF8String(levels, '[') + UTF8String(levels, ']');
}

TEST(SerializationTest, ValuesComeBackAsTheKindThatTheyWere)
{
    boost::any object = Object();
    AddToObject(object, "unsigned", std::numeric_limits<unsigned long long>::max());
    AddToObject(object, "signed", std::numeric_limits<long long>::min());
    AddToObject(object, "double", 2.0);
    // The float is widened here and narrowed again below, which gives 0.1f back only if the writer
    // puts out enough digits.
    AddToObject(object, "float", double(0.1f));
    AddToObject(object, "bool", false);
    AddToObject(object, "text", UTF8String("\"\u00e4\\\n"));
    AddToObject(object, "null", boost::any());
    boost::any root = Array();
    AppendToArray(root, object);
    AppendToArray(root, Array());

    auto const read = JSONParse(GetJSONUTF8String(root));

    auto const& array = boost::any_cast<Array const&>(*read);
    ASSERT_EQ(array.size(), 2u);
    EXPECT_TRUE(boost::any_cast<Array const&>(array[1]).empty());
    auto const& members = boost::any_cast<Object const&>(array[0]);
    // A lookup gives a pointer, which is null for a missing key. The member "null" is there, so it
    // can be dereferenced, and holds an empty value.
    auto const member = [&](char const* key) { return *GetVariantInObject(members, key); };
    EXPECT_EQ(boost::any_cast<unsigned long long>(member("unsigned")),
        std::numeric_limits<unsigned long long>::max());
    EXPECT_EQ(boost::any_cast<long long>(member("signed")), std::numeric_limits<long long>::min());
    EXPECT_EQ(boost::any_cast<double>(member("double")), 2.0);
    EXPECT_EQ(float(boost::any_cast<double>(member("float"))), 0.1f);
    EXPECT_FALSE(boost::any_cast<bool>(member("bool")));
    EXPECT_EQ(boost::any_cast<UTF8String>(member("text")), "\"\u00e4\\\n");
    EXPECT_TRUE(member("null").empty());
}

TEST(SerializationTest, WhatIsNotThereIsNullAndWhatIsOfAnotherKindRaises)
{
    auto const root = JSONParse(R"({"a": {"b": 1}})");

    EXPECT_EQ(boost::any_cast<unsigned long long>(
                  *GetVariantInObject(GetVariantInObject(root, "a"), "b")),
        1u);
    EXPECT_FALSE(ObjectHasProperty(boost::any_cast<Object const&>(*root), "b"));
    // The inner lookup finds no "b" and gives null, which the outer one passes on. Below, "b"
    // inside "a" is found but holds a number, and that raises.
    EXPECT_FALSE(GetVariantInObject(GetVariantInObject(root, "b"), "b"));
    EXPECT_THROW(GetVariantInObject(GetVariantInObject(GetVariantInObject(root, "a"), "b"), "c"),
        boost::bad_any_cast);
    EXPECT_THROW(AppendToArray(*root, 1.0), boost::bad_any_cast);
}

TEST(SerializationTest, DamagedTextRaisesAnError)
{
    // The limit lies between 100 levels, which are read, and 101, which raise the same error as
    // broken syntax, a number too large for a double or a byte that is not UTF-8.
    EXPECT_NO_THROW(JSONParse(Nested(100)));
    for (UTF8String const& text : {UTF8String(), UTF8String("{\"a\": 1"), UTF8String("[1,]"),
             UTF8String("[] []"), UTF8String("[1e999]"), UTF8String("\"\xff\""), Nested(101),
             UTF8String(1'000'000, '[')}) {
        try {
            JSONParse(text);
            ADD_FAILURE() << text.substr(0, 20);
        } catch (config::Error const& error) {
            EXPECT_EQ(error.GetCode(), 42);
        }
    }
}

TEST(SerializationTest, WhatIsWrittenCanBeReadAgain)
{
    boost::any value = Array();
    // Starts at one level and adds 99, which makes the 100 that may still be written. One more
    // array around it has to raise.
    for (int levels = 1; levels < 100; ++levels)
        value = Array{value};
    EXPECT_EQ(GetJSONUTF8String(value), Nested(100));
    EXPECT_THROW(GetJSONUTF8String(Array{value}), config::Error);

    auto const object = boost::make_shared<boost::any>(Object());
    auto& members = boost::any_cast<Object&>(*object);
    members["itself"] = object;
    EXPECT_THROW(GetJSONUTF8String(*object), config::Error);
    // Breaks the circle of the object that owns itself, which would otherwise never be freed.
    members.clear();
}

} // namespace
} // namespace zylcore::serialization
