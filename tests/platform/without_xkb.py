# Runs a program on the display as if its server lacked the extension for keyboards, as some remote
# desktops do.
import contextlib
import os
import socket
import sys
import threading


def carry(source, target):
    with contextlib.suppress(OSError):  # one of them has ended
        while data := source.recv(65536):
            target.sendall(data.replace(b"XKEYBOARD", b"NOT-THERE"))
        target.shutdown(socket.SHUT_WR)


display = os.environ["DISPLAY"].partition(":")[2].partition(".")[0]
listener = socket.create_server(("127.0.0.1", 0))
program = os.getpid()
if os.fork():
    os.environ["DISPLAY"] = "127.0.0.1:%d" % (listener.getsockname()[1] - 6000)
    os.execv(sys.argv[1], sys.argv[1:])

listener.settimeout(1)
while os.getppid() == program:
    try:
        client = listener.accept()[0]
    except TimeoutError:
        continue
    client.settimeout(None)
    server = socket.socket(socket.AF_UNIX)
    server.connect("/tmp/.X11-unix/X" + display)
    for ends in (client, server), (server, client):
        threading.Thread(target=carry, args=ends, daemon=True).start()
