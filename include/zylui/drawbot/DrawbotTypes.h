#pragma once

namespace zylui::drawbot {

enum FillType : int {
    kFillEvenOdd = 0,
    kFillWinding = 1,
};

enum InterpolationPolicy : int {
    kInterpolationNearest = 0,
    kInterpolationLow = 1,
    kInterpolationHigh = 2,
};

enum AntiAliasPolicy : int {
    kAntiAliasNone = 0,
    kAntiAliasNormal = 1,
    kAntiAliasHigh = 2,
};

enum TextDisplayPolicy : int {
    kTextSmooth = 0, // anti-aliased, letters stand where they fall
    kTextAsSystem = 1, // as the system shows its own texts
    kTextGridFitted = 2, // anti-aliased, letters fitted to whole pixels
};

enum TextAlignment : int {
    kTextLeft = 0,
    kTextCenter = 1,
    kTextRight = 2,
};

enum TextTruncation : int {
    kTruncateNone = 0,
    kTruncateEnd = 1,
    kTruncateEndEllipsis = 2,
    kTruncatePathEllipsis = 3, // keeps the beginning and the end
};

enum LineJoinType : int {
    kLineJoinMiter = 0,
    kLineJoinBevel = 1,
    kLineJoinRound = 2,
};

enum LineCapType : int {
    kLineCapButt = 0,
    kLineCapRound = 1,
    kLineCapSquare = 2,
};

// A wish that holders of caches pass along; the surfaces of this library treat all alike.
enum CachePreference : int {
    kCacheDefault = 0,
};

// The order of a pixel's bytes in memory; X is a byte without meaning.
enum PixelLayout : int {
    kPixelRGB = 0,
    kPixelBGR = 1,
    kPixelRGBX = 2,
    kPixelBGRX = 3,
    kPixelARGB = 4,
    kPixelARGBPremultiplied = 5,
    kPixelBGRA = 6,
    kPixelBGRAPremultiplied = 7,
};

enum ImageFileType : int {
    kImageFileJPEG = 0,
    kImageFilePNG = 1,
};

} // namespace zylui::drawbot
