#pragma once

#include "zylcore/errors/Error.h"

// The code of the error that the action raises, 0 when it raises none.
template <class Action> zylcore::Long32 RaisedCode(Action const& action)
{
    try {
        action();
        return 0;
    } catch (zylcore::config::Error const& error) {
        return error.GetCode();
    }
}
