# Says where GTK's text view puts the letters of each line that it reads, broken to the width given in
# pixels: their left and top, in the order of the text.
import sys
import gi

gi.require_version("Gtk", "3.0")
from gi.repository import Gtk

settings = Gtk.Settings.get_default()
for name, value in ("antialias", 1), ("hinting", 1), ("hintstyle", "hintslight"), ("rgba", "none"):
    settings.set_property("gtk-xft-" + name, value)
style = Gtk.CssProvider()
style.load_from_data(b"textview { font: 12px Roboto; }")
view = Gtk.TextView(wrap_mode=Gtk.WrapMode.WORD_CHAR)
view.get_style_context().add_provider(style, Gtk.STYLE_PROVIDER_PRIORITY_USER)
view.set_size_request(int(sys.argv[1]) + 1, 600)  # with the caret
window = Gtk.OffscreenWindow()
window.add(view)
window.show_all()
buffer = view.get_buffer()

for line in sys.stdin.read().splitlines():
    buffer.set_text(line)
    while Gtk.events_pending():
        Gtk.main_iteration()
    places = [view.get_iter_location(buffer.get_iter_at_offset(i)) for i in range(len(line))]
    print(*(f"{place.x} {place.y}" for place in places))
