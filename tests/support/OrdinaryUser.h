#pragma once

#include <gtest/gtest.h>

#include <unistd.h>

// For its time a test that root runs is an ordinary user's, who may not write everywhere.
class ScOrdinaryUser {
public:
    ScOrdinaryUser()
    {
        constexpr uid_t kNobody = 65534;
        EXPECT_EQ(seteuid(mUser == 0 ? kNobody : mUser), 0);
    }
    ~ScOrdinaryUser() { EXPECT_EQ(seteuid(mUser), 0); }
    ScOrdinaryUser(ScOrdinaryUser const&) = delete;
    ScOrdinaryUser& operator=(ScOrdinaryUser const&) = delete;

private:
    uid_t const mUser = geteuid();
};
