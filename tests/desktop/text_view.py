# Shows texts in GTK's text view while somebody else works it. Reads lines with "|" at the caret. Writes
# where the letter behind the caret and the first one begin in each, on the screen and a little way into
# them. Then the Pause key writes what a line has become, with "|" or "[" and "]", and goes on to the next line.
import sys
import gi

gi.require_version("Gdk", "3.0")
gi.require_version("Gtk", "3.0")
from gi.repository import Gdk, Gtk

INTO = 3  # pixels

lines = sys.stdin.read().splitlines()
answered = 0


def load(line):
    caret = line.index("|")
    buffer.set_text(line.replace("|", ""))
    buffer.place_cursor(buffer.get_iter_at_offset(caret))
    return caret


def find(offset):
    place, behind = (view.get_iter_location(buffer.get_iter_at_offset(i)) for i in (offset, offset + 1))
    into = INTO if behind.x >= place.x else -INTO
    x, y = view.buffer_to_window_coords(Gtk.TextWindowType.WIDGET, place.x + into, place.y + place.height // 2)
    _, left, top = view.get_window(Gtk.TextWindowType.WIDGET).get_origin()
    return f"{left + x} {top + y}"


def read():
    text = buffer.get_text(*buffer.get_bounds(), True)
    ends = buffer.get_selection_bounds()
    if not ends:
        caret = buffer.get_iter_at_mark(buffer.get_insert()).get_offset()
        return text[:caret] + "|" + text[caret:]
    start, end = (each.get_offset() for each in ends)
    return text[:start] + "[" + text[start:end] + "]" + text[end:]


def answer(_, event):
    global answered
    if event.keyval != Gdk.KEY_Pause:
        return False
    print(read(), flush=True)
    answered += 1
    if answered == len(lines):
        Gtk.main_quit()
    else:
        load(lines[answered])
    return True


def begin(*_):
    for line in lines:
        print(find(load(line)), find(0))
    sys.stdout.flush()
    load(lines[0])


# A busy machine takes its time between the two clicks of a double click.
Gtk.Settings.get_default().set_property("gtk-double-click-time", 10_000)
style = Gtk.CssProvider()
style.load_from_data(b"textview { font: 40px Roboto; }")
window = Gtk.Window(title="theirs")
window.set_default_size(1000, 100)
view = Gtk.TextView()
view.get_style_context().add_provider(style, Gtk.STYLE_PROVIDER_PRIORITY_USER)
buffer = view.get_buffer()
view.connect("key-press-event", answer)
window.connect("map-event", begin)
window.add(view)
window.show_all()
Gtk.main()
