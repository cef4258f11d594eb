#pragma once

#include "zylui/platform/platform.h"
#include "zylui/platform/testing/testdesk.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

// Gives a test windows with names that write down what happens to them: "main focus", "box size
// 30x20". A test may answer a message in its own way; DefWindowProcW answers the others.
class WindowTest : public ::testing::Test {
protected:
    using Heard = std::vector<std::string>;
    using Answer = std::function<LRESULT(HWND, WPARAM, LPARAM)>;

    WindowTest();
    ~WindowTest() override;

    // While the test and what it answers still live.
    void TearDown() override;

    HWND Make(std::string const& name, DWORD style, RECT const& bounds, HWND parent = nullptr,
        DWORD exStyle = 0);
    void On(std::string const& name, UINT message, Answer answer);
    Heard PopHeard() { return std::exchange(mHeard, {}); } // since the last time

    platform::TestDesk desk;

private:
    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    std::string Describe(UINT message, WPARAM wParam, LPARAM lParam) const;
    std::string GetName(HWND window) const;

    static WindowTest* sCurrent;
    std::map<HWND, std::string> mNames;
    std::map<std::pair<std::string, UINT>, Answer> mAnswers;
    std::string mMaking;
    Heard mHeard;
};
