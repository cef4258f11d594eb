/*
 * Switches the running program between a light and a dark look by overwriting the colours of the
 * one live theme. The dark colours are XML text compiled into the program, so no file has to be
 * found at run time. SetDarkLook first builds a complete set of colours in a separate theme
 * object, lets the XML change that set when the dark look is wanted, and then copies it to the
 * live theme id by id. The live theme announces the change last, when the whole set is in place.
 */
#include "Gallery.h"
#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/themes/KeyframeThemeParser.h"

#include <boost/make_shared.hpp>

namespace gallery {

using namespace zylui::ui;

// What the file leaves out stays as in the light look.
constexpr char kDarkColors[] = R"(<ThemeColors><Theme t="0">
  <!-- Radio buttons: glow below, rim, faces, focus, dot, shadows, labels -->
  <KeyFrame name="0" v="1" a="0.05"/> <KeyFrame name="1" v="0.56"/> <KeyFrame name="2" v="0.13"/>
  <KeyFrame name="3" v="0.17"/> <KeyFrame name="4" v="0.18"/> <KeyFrame name="5" v="0.22"/>
  <KeyFrame name="6" v="0.08"/> <KeyFrame name="7" v="0.1"/>
  <KeyFrame name="8" v="0.98" s="0.67" h="204" a="0.74"/> <KeyFrame name="9" v="0.88"/>
  <KeyFrame name="10" v="0" a="0.5"/> <KeyFrame name="11" v="0" a="0.4"/>
  <KeyFrame name="12" v="0.88"/> <KeyFrame name="13" v="0.88" a="0.5"/>
  <!-- Level meters -->
  <KeyFrame name="14" v="1" a="0.1"/> <KeyFrame name="15" v="1" a="0.1"/>
  <!-- Focus and default button -->
  <KeyFrame name="18" v="0.98" s="0.67" h="204"/> <KeyFrame name="19" v="0.66"/>
  <!-- Button outlines and faces -->
  <KeyFrame name="20" v="0.47"/> <KeyFrame name="21" v="0.5"/> <KeyFrame name="22" v="0.6"/>
  <KeyFrame name="23" v="0.6"/> <KeyFrame name="24" v="0.43" a="0.45"/>
  <KeyFrame name="29" v="0.26"/> <KeyFrame name="30" v="0.32"/> <KeyFrame name="31" v="0.1"/>
  <KeyFrame name="32" v="0.14"/> <KeyFrame name="33" v="0.33"/> <KeyFrame name="34" v="0.4"/>
  <KeyFrame name="35" v="0.1"/> <KeyFrame name="36" v="0.14"/> <KeyFrame name="37" v="0.22"/>
  <KeyFrame name="38" v="0.2"/> <KeyFrame name="39" v="0.14"/> <KeyFrame name="40" v="0.2"/>
  <KeyFrame name="47" v="0.43" a="0.45"/>
  <!-- Button labels and their shadows -->
  <KeyFrame name="49" v="0.84"/> <KeyFrame name="50" v="1"/> <KeyFrame name="51" v="1"/>
  <KeyFrame name="52" v="1"/> <KeyFrame name="53" v="0.5"/> <KeyFrame name="54" v="0.5"/>
  <KeyFrame name="55" v="0" a="0.35"/> <KeyFrame name="56" v="0" a="0.15"/>
  <!-- Popups -->
  <KeyFrame name="57" v="0" a="0.3"/> <KeyFrame name="58" v="0" a="0.35"/>
  <KeyFrame name="59" v="0" a="0.4"/> <KeyFrame name="60" v="0" a="0.12"/>
  <KeyFrame name="61" v="1" a="0.08"/> <KeyFrame name="62" v="1" a="0.1"/>
  <KeyFrame name="63" v="1" a="0.06"/> <KeyFrame name="64" v="1" a="0.04"/>
  <KeyFrame name="65" v="0.8"/> <KeyFrame name="66" v="1"/> <KeyFrame name="67" v="1"/>
  <KeyFrame name="68" v="0.5"/> <KeyFrame name="69" v="0.88"/> <KeyFrame name="70" v="1"/>
  <KeyFrame name="71" v="1"/> <KeyFrame name="72" v="0.5"/> <KeyFrame name="73" v="0" a="0.3"/>
  <KeyFrame name="74" v="0" a="0.3"/> <KeyFrame name="75" v="0" a="0.3"/>
  <KeyFrame name="76" v="0" a="0.15"/>
  <!-- Check boxes: face, edge, outline and rim when normal, under the pointer, down, disabled -->
  <KeyFrame name="77" v="0.13"/> <KeyFrame name="78" v="0.17"/> <KeyFrame name="79" v="0.13"/>
  <KeyFrame name="80" v="0.15"/> <KeyFrame name="81" v="0.56"/> <KeyFrame name="82" v="0.56"/>
  <KeyFrame name="83" v="0" a="0.2"/> <KeyFrame name="84" v="1" a="0.05"/>
  <KeyFrame name="85" v="0.2"/> <KeyFrame name="86" v="0.16"/> <KeyFrame name="87" v="0.18"/>
  <KeyFrame name="88" v="0.16"/> <KeyFrame name="89" v="0.74"/> <KeyFrame name="90" v="0.74"/>
  <KeyFrame name="91" v="0" a="0.2"/> <KeyFrame name="92" v="1" a="0.05"/>
  <KeyFrame name="93" v="0.08"/> <KeyFrame name="94" v="0.1"/> <KeyFrame name="95" v="0.08"/>
  <KeyFrame name="96" v="0.08"/> <KeyFrame name="97" v="0.74"/> <KeyFrame name="98" v="0.74"/>
  <KeyFrame name="99" v="0" a="0.2"/> <KeyFrame name="100" v="1" a="0.05"/>
  <KeyFrame name="101" v="0.2"/> <KeyFrame name="102" v="0.2"/> <KeyFrame name="103" v="0.2"/>
  <KeyFrame name="104" v="0.2"/> <KeyFrame name="105" v="0.34"/> <KeyFrame name="106" v="0.34"/>
  <KeyFrame name="107" v="0" a="0.1"/> <KeyFrame name="108" v="1" a="0.02"/>
  <!-- Their marks, and what surrounds them -->
  <KeyFrame name="109" v="0.92"/> <KeyFrame name="110" v="0.8"/>
  <KeyFrame name="111" v="0.92" a="0.45"/> <KeyFrame name="112" v="0.8" a="0.45"/>
  <KeyFrame name="113" v="1"/> <KeyFrame name="114" v="0.84"/>
  <KeyFrame name="115" v="1" a="0.45"/> <KeyFrame name="116" v="0.84" a="0.45"/>
  <KeyFrame name="117" v="0" a="0.3"/> <KeyFrame name="118" v="0" a="0.3"/>
  <KeyFrame name="119" v="0" a="0.3"/> <KeyFrame name="120" v="0" a="0.1"/>
  <KeyFrame name="121" v="0" a="0.4"/> <KeyFrame name="122" v="0" a="0.4"/>
  <KeyFrame name="123" v="0" a="0.4"/> <KeyFrame name="124" v="0" a="0.15"/>
  <!-- Scroll bars: trough, arrows, thumb -->
  <KeyFrame name="125" v="0.14"/> <KeyFrame name="126" v="0.17"/>
  <KeyFrame name="127" v="0" a="0.15"/> <KeyFrame name="128" v="0" a="0.04"/>
  <KeyFrame name="129" v="0" a="0.15"/> <KeyFrame name="130" v="0" a="0.04"/>
  <KeyFrame name="131" v="0.1"/> <KeyFrame name="132" v="0.16"/>
  <KeyFrame name="133" v="0.26"/> <KeyFrame name="134" v="0.32"/> <KeyFrame name="135" v="0.14"/>
  <KeyFrame name="136" v="0.1"/> <KeyFrame name="137" v="0.24"/> <KeyFrame name="138" v="0.38"/>
  <KeyFrame name="139" v="0.1"/> <KeyFrame name="140" v="0.14"/> <KeyFrame name="141" v="0.32"/>
  <KeyFrame name="142" v="0.47"/>
  <KeyFrame name="143" v="0.36"/> <KeyFrame name="144" v="0.44"/> <KeyFrame name="145" v="0.52"/>
  <KeyFrame name="146" v="0.32"/> <KeyFrame name="147" v="0.42"/> <KeyFrame name="148" v="0.4"/>
  <KeyFrame name="149" v="0.5"/> <KeyFrame name="150" v="0.48"/> <KeyFrame name="151" v="0.56"/>
  <KeyFrame name="152" v="0.46"/> <KeyFrame name="153" v="0.56"/> <KeyFrame name="154" v="0.66"/>
  <!-- Arrows -->
  <KeyFrame name="155" v="0.84"/> <KeyFrame name="156" v="0.74"/> <KeyFrame name="157" v="0.7"/>
  <KeyFrame name="158" v="0.6"/> <KeyFrame name="159" v="0" a="0.35"/>
  <KeyFrame name="160" v="0" a="0.2"/>
  <!-- Sliders: frame, track -->
  <KeyFrame name="161" v="0.98" s="0.67" h="204"/> <KeyFrame name="162" v="0" a="0.2"/>
  <KeyFrame name="163" v="1" a="0.05"/> <KeyFrame name="164" v="0.43" a="0.45"/>
  <KeyFrame name="165" v="0.47"/> <KeyFrame name="166" v="0.47"/> <KeyFrame name="167" v="0.3"/>
  <KeyFrame name="168" v="0.3"/> <KeyFrame name="169" v="0.13"/> <KeyFrame name="170" v="0.13"/>
  <KeyFrame name="171" v="0" a="0.2"/> <KeyFrame name="172" v="0" a="0.08"/>
  <KeyFrame name="173" v="0" a="0.2"/> <KeyFrame name="174" v="1" a="0.05"/>
  <KeyFrame name="175" v="0" a="0.05"/> <KeyFrame name="176" v="1" a="0.02"/>
  <KeyFrame name="177" v="0.42"/> <KeyFrame name="178" v="0.32"/> <KeyFrame name="179" v="0.1"/>
  <KeyFrame name="180" v="0.16"/> <KeyFrame name="181" v="0" a="0.3"/>
  <KeyFrame name="182" v="0" a="0.1"/>
  <!-- Dividers -->
  <KeyFrame name="183" v="0.33"/> <KeyFrame name="184" v="0.16"/>
  <!-- Slider thumbs -->
  <KeyFrame name="185" v="0.1"/> <KeyFrame name="186" v="0.1"/> <KeyFrame name="187" v="0.16"/>
  <KeyFrame name="188" v="0.16"/> <KeyFrame name="189" v="0.56"/> <KeyFrame name="190" v="0.68"/>
  <KeyFrame name="191" v="0.3"/> <KeyFrame name="192" v="0.34"/> <KeyFrame name="193" v="0.5"/>
  <KeyFrame name="194" v="0.6"/> <KeyFrame name="195" v="0.68"/> <KeyFrame name="196" v="0.8"/>
  <KeyFrame name="197" v="1" a="0.25"/> <KeyFrame name="198" v="1" a="0.3"/>
  <KeyFrame name="199" v="1" a="0.05"/> <KeyFrame name="200" v="1" a="0.1"/>
  <KeyFrame name="201" v="0" a="0.3"/> <KeyFrame name="202" v="0" a="0.35"/>
  <KeyFrame name="203" v="0" a="0.2"/> <KeyFrame name="204" v="0" a="0.1"/>
  <KeyFrame name="205" v="0" a="0.12"/> <KeyFrame name="206" v="0" a="0.15"/>
  <KeyFrame name="207" v="0.98" s="0.67" h="204"/>
  <!-- Group boxes -->
  <KeyFrame name="208" v="0.32"/> <KeyFrame name="209" v="1" a="0.03"/>
  <!-- Text fields -->
  <KeyFrame name="210" v="1" a="0.05"/> <KeyFrame name="211" v="0" a="0.2"/>
  <KeyFrame name="212" v="0.47"/> <KeyFrame name="213" v="0.09"/> <KeyFrame name="214" v="0.11"/>
  <KeyFrame name="215" v="1" a="0.02"/> <KeyFrame name="216" v="0" a="0.08"/>
  <KeyFrame name="217" v="0.3"/> <KeyFrame name="218" v="0.17"/> <KeyFrame name="219" v="0.17"/>
  <!-- Hot texts and numbers -->
  <KeyFrame name="220" v="0.98" s="0.52" h="206"/> <KeyFrame name="221" v="1" s="0.3" h="206"/>
  <KeyFrame name="222" v="0.5"/> <KeyFrame name="223" v="0.98" s="0.52" h="206"/>
  <KeyFrame name="224" v="0.98" s="0.52" h="206" a="0.6"/>
  <KeyFrame name="225" v="1" s="0.3" h="206"/> <KeyFrame name="226" v="0.5" a="0.6"/>
  <KeyFrame name="227" v="0.98" s="0.52" h="206"/>
  <KeyFrame name="228" v="0.98" s="0.67" h="204" a="0.35"/> <KeyFrame name="229" v="0.5"/>
  <KeyFrame name="230" v="0.88"/> <KeyFrame name="231" v="0.78"/>
  <!-- Lists -->
  <KeyFrame name="232" v="0.1"/> <KeyFrame name="233" v="0.14"/>
  <KeyFrame name="234" v="0.46" s="0.82" h="204"/> <KeyFrame name="235" v="0.62" s="0.9" h="204"/>
  <KeyFrame name="236" v="0.25"/>
  <KeyFrame name="240" v="0.19"/> <KeyFrame name="241" v="0.85"/> <KeyFrame name="242" v="1"/>
  <KeyFrame name="243" v="1"/>
  <!-- Trees and headers -->
  <KeyFrame name="244" v="0.9" s="1" h="202"/> <KeyFrame name="245" v="0.98" s="0.67" h="204"/>
  <KeyFrame name="246" v="0.165"/> <KeyFrame name="247" v="0.2"/> <KeyFrame name="248" v="0.3"/>
  <KeyFrame name="249" v="0.25"/> <KeyFrame name="250" v="0.28"/> <KeyFrame name="251" v="0.1"/>
  <KeyFrame name="252" v="1" a="0.05"/> <KeyFrame name="253" v="0.84"/>
  <KeyFrame name="254" v="0" a="0.4"/> <KeyFrame name="255" v="0.98" s="0.67" h="204" a="0.3"/>
  <KeyFrame name="256" v="0.9" s="1" h="202"/>
  <!-- Level meters -->
  <KeyFrame name="257" v="0.4"/> <KeyFrame name="258" v="0.4"/> <KeyFrame name="259" v="0.3"/>
  <KeyFrame name="260" v="0" a="0.2"/>
  <!-- Progress bars -->
  <KeyFrame name="268" v="1" a="0.05"/> <KeyFrame name="269" v="0" a="0.2"/>
  <KeyFrame name="270" v="0.47"/> <KeyFrame name="271" v="0.14"/> <KeyFrame name="272" v="0.08"/>
  <KeyFrame name="273" v="0.09"/> <KeyFrame name="274" v="0.12"/>
  <KeyFrame name="275" v="0.98" s="0.67" h="204"/> <KeyFrame name="276" v="0.9" s="1" h="202"/>
  <!-- Windows, text fields and labels -->
  <KeyFrame name="277" v="0.19"/> <KeyFrame name="278" v="0.11"/> <KeyFrame name="279" v="0.17"/>
  <KeyFrame name="280" v="0.9"/> <KeyFrame name="281" v="0.5"/> <KeyFrame name="282" v="0.88"/>
  <KeyFrame name="283" v="0.5"/>
  <!-- Tabs -->
  <KeyFrame name="284" v="0.1"/> <KeyFrame name="285" v="0.26"/> <KeyFrame name="286" v="0.19"/>
  <KeyFrame name="287" v="0.1"/> <KeyFrame name="288" v="0.14"/> <KeyFrame name="289" v="0.13"/>
  <KeyFrame name="291" v="0.13"/> <KeyFrame name="292" v="0.19"/>
  <KeyFrame name="293" v="0" a="0.35"/> <KeyFrame name="294" v="0" a="0.6"/>
  <!-- Sections, rulers -->
  <KeyFrame name="301" v="0.26"/>
  <KeyFrame name="304" v="0.19"/> <KeyFrame name="305" v="0.8"/>
  <!-- Label shadows -->
  <KeyFrame name="307" v="0" a="0.35"/> <KeyFrame name="308" v="0" a="0.15"/>
  <KeyFrame name="309" v="0.43" a="0.45"/>
  <!-- Knobs -->
  <KeyFrame name="310" v="0.42"/> <KeyFrame name="311" v="0.26"/> <KeyFrame name="312" v="0.36"/>
  <KeyFrame name="313" v="0.28"/> <KeyFrame name="314" v="0.46"/> <KeyFrame name="315" v="0.36"/>
  <KeyFrame name="316" v="0" a="0.15"/> <KeyFrame name="317" v="0" a="0.4"/>
  <KeyFrame name="318" v="0.08"/> <KeyFrame name="319" v="0.47"/> <KeyFrame name="320" v="0.88"/>
  <KeyFrame name="321" v="0.88"/>
  <!-- Tree rows -->
  <KeyFrame name="322" v="0.14"/> <KeyFrame name="323" v="0.98" s="0.67" h="204"/>
  <KeyFrame name="324" v="0.1"/> <KeyFrame name="325" v="0.78"/>
  <KeyFrame name="326" v="0.9" s="1" h="202" a="0.3"/>
  <KeyFrame name="328" v="0.19"/> <KeyFrame name="329" v="0.19"/> <KeyFrame name="330" v="0.4"/>
  <KeyFrame name="331" v="0.46" s="0.82" h="204"/> <KeyFrame name="332" v="0.9" s="1" h="202"/>
  <KeyFrame name="333" v="0.1"/> <KeyFrame name="334" v="0.9" s="1" h="202"/>
  <KeyFrame name="335" v="0.98" s="0.67" h="204" a="0.3"/>
  <KeyFrame name="336" v="0.9" s="1" h="202"/> <KeyFrame name="337" v="1" s="0.6" h="8"/>
  <KeyFrame name="338" v="1" a="0.75"/>
  <!-- Buttons that show a choice -->
  <KeyFrame name="341" v="0.46" s="0.85" h="204"/> <KeyFrame name="342" v="0.56" s="0.8" h="204"/>
  <KeyFrame name="343" v="0.54" s="0.8" h="204"/> <KeyFrame name="344" v="0.64" s="0.75" h="204"/>
  <KeyFrame name="345" v="0.34" s="0.85" h="204"/>
  <KeyFrame name="346" v="0.42" s="0.85" h="204"/> <KeyFrame name="347" v="0.26" s="0.3" h="204"/>
  <KeyFrame name="348" v="0.3" s="0.3" h="204"/>
  <KeyFrame name="356" v="0.8" s="0.6" h="204"/> <KeyFrame name="357" v="0.43" a="0.45"/>
  <!-- Flyouts, pins, brushes, stars, tools -->
  <KeyFrame name="366" v="0.16"/> <KeyFrame name="367" v="0.46" s="0.82" h="204"/>
  <KeyFrame name="368" v="0.4"/> <KeyFrame name="369" v="0.34"/> <KeyFrame name="370" v="0.2"/>
  <KeyFrame name="371" v="0.4"/> <KeyFrame name="372" v="0.47"/> <KeyFrame name="373" v="0.14"/>
  <KeyFrame name="374" v="0.9" s="1" h="202"/>
  <KeyFrame name="375" v="0.32"/> <KeyFrame name="376" v="0.14"/> <KeyFrame name="377" v="0.88"/>
  <KeyFrame name="378" v="0.88" a="0.35"/> <KeyFrame name="379" v="0.62"/>
  <KeyFrame name="380" v="0.98" s="0.67" h="204"/> <KeyFrame name="381" v="0.9" s="1" h="202"/>
  <KeyFrame name="382" v="0.14"/> <KeyFrame name="383" v="0.24"/>
  <KeyFrame name="384" v="0.9" s="1" h="202"/>
</Theme></ThemeColors>)";

// Works the same way in both directions: true gives the light colours with those of kDarkColors
// laid over them, false gives the light colours alone. No state is kept here between calls, so a
// repeated call writes the same colours again, and a call with false undoes one with true. The
// loop also copies ids whose colour is the same in both looks, so the result does not depend on
// which look was there before. Besides the colours, nothing else in the theme is set here.
void SetDarkLook(bool dark)
{
    // Must be one more than the highest colour id, because the loop stops before it: 385 covers
    // ids 0 to 384, and 384 is also the highest name in kDarkColors. If a KeyFrame named 385 were
    // added, this would have to become 386, or the new colour would stay in the editor and not
    // reach the live theme. Ids without a KeyFrame, such as 16, 17 and 237 to 239, are copied as
    // well, so both theme objects are asked for each id below the count.
    constexpr unsigned long long kColorCount = 385;

    // Made anew in each call, so dark colours parsed by an earlier call cannot linger in it when
    // the light look is asked for. The parser is handed this object and the loop below reads the
    // same one, which is how the parsed colours get across, so parsing has to come before copying.
    // For example, after parsing, id 15 has the colour of its KeyFrame while id 16, which has
    // none, still has the one the editor was made with. The parser is a temporary that ends with
    // its statement, while the editor lives until the function returns.
    boost::intrusive_ptr<KeyframeThemeEditor> const look(new KeyframeThemeEditor); // light
    if (dark)
        zylcore::xml::GetParser(boost::make_shared<KeyframeThemeParser>(*look))->Parse(kDarkColors);
    // The theme itself stays, since open controls listen to it.
    for (unsigned long long id = 0; id < kColorCount; ++id)
        Theme::Get().SetColor(id, look->GetColor(id));
    // Comes once and after the loop, so whoever reacts to it finds the full new set. If it were
    // sent from inside the loop it would go out 385 times, and at id 100, for example, ids 0 to
    // 100 would have the new look while 101 to 384 still had the old one. It is needed in both
    // directions, as going back to light replaces the colours just as going to dark does.
    Theme::Get().NotifyThemeChanged();
}

} // namespace gallery
