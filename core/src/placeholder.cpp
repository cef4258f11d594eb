namespace zylcore {}
