# A window of GTK that writes down what keys do there. A field has the shortcut that ran and the text
# that came, up to the space bar, and a line has the fields up to the Pause key.
import gi

gi.require_version("Gdk", "3.0")
gi.require_version("Gtk", "3.0")
from gi.repository import Gdk, Gtk

PAUSE, SPACE = 127, 65
CTRL, ALT = Gdk.ModifierType.CONTROL_MASK, Gdk.ModifierType.MOD1_MASK
MODIFIERS = {"Ctrl+": CTRL, "Alt+": ALT, "Ctrl+Alt+": CTRL | ALT}

# Where GTK has other characters than X: for brackets and a sign of mathematics older ones, and for
# two Arabic letters on one key their common shape, which no search finds. It has no per mille sign.
CHARACTERS = str.maketrans(
    {"\u2329": "⟨", "\u232A": "⟩", "≅": "∼", "ﻻ": "لا", "ﻷ": "لأ", "ﻹ": "لإ", "ﻵ": "لآ"}
)
PER_MILLE = 0xAD5
ACCENTS = ["ʼ", " ʽ", "ˍ"]  # X writes them only with a letter

line = []


def press(window, event):
    is_shortcut = window.activate_key(event)
    if event.hardware_keycode == PAUSE:
        print("".join(line), flush=True)
        line.clear()
    elif event.keyval == PER_MILLE:
        line.append("‰")
    elif not is_shortcut:
        method.filter_keypress(event)
    if event.hardware_keycode == SPACE:
        if line[-1] in ACCENTS:
            line.pop()
        line.append("\t")
    return True


method = Gtk.IMContextSimple()
method.connect("commit", lambda _, text: line.append(text.translate(CHARACTERS)))

shortcuts = Gtk.AccelGroup()
for prefix, modifiers in MODIFIERS.items():
    for character in map(chr, range(ord("!"), ord("~") + 1)):
        if not character.isupper():
            run = lambda *_, name=prefix + character.upper(): line.append(name) or True
            # Some layouts, such as that for Urdu, have characters by their Unicode.
            for key in Gdk.unicode_to_keyval(ord(character)), 0x1000000 + ord(character):
                shortcuts.connect(key, modifiers, 0, run)

window = Gtk.Window(title="gtk")
window.add_accel_group(shortcuts)
window.connect("key-press-event", press)
window.show()
method.set_client_window(window.get_window())
Gtk.main()
