#pragma once

#include <boost/function.hpp>
#include <boost/intrusive_ptr.hpp>
#include <boost/shared_ptr.hpp>

namespace zylui::ui {

class Theme;

// Answers the current theme. Whoever made the function empties it to cut off all who hold it.
using ThemeSupplier = boost::shared_ptr<boost::function<boost::intrusive_ptr<Theme>()>>;

} // namespace zylui::ui
