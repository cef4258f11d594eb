namespace zylui {}
