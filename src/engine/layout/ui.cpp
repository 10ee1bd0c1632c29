/*
 * Loads layouts by name, arranges them and turns them into widgets, keeping what it has worked out
 * for the next use. Arranged layouts, label styles and painted boxes are made on first request and
 * stored by name, while the boxes of the made art are read in the constructor, so box() finds
 * those before it paints one from the theme. Read errors caught here are logged and replaced by
 * something plain. A new density repaints boxes in place and leaves arranged layouts as they are.
 */
#include "engine/layout/ui.h"

#include <array>
#include <nlohmann/json.hpp>

#include "core/io/files.h"
#include "core/log.h"
#include "engine/layout/layout_arrange.h"
#include "engine/layout/widget_maker.h"
#include "engine/node/stage.h"
#include "engine/text/text.h"
#include "engine/text/text_wrap.h"

namespace {

// A missing or damaged theme gives an empty one, so that the constructor can go on; box names then
// find nothing, but hex colours still work.
Theme readTheme(const Files& files) {
    try {
        if (const auto text = files.read("res/ui/theme.json")) return Theme(*text);
        devLog("There is no res/ui/theme.json: windows will be bare.");
    } catch (const std::exception& error) {
        devLog("res/ui/theme.json: {}", error.what());
    }
    return {};
}

constexpr std::string_view commonCharacters =
    "0123456789/:+-%x,."
    "，。！？的一是不了在人有我他这中大来上个国到说们为子和你地出道也时年得就那要下以生会自着去之过家学对可她"
    "里后小么心多天而能好都然没日于起还发成事只作当想看文无开手十用主行方又如前所本见经头面公同三已老从动两长"
    "知民样现分将外但身些与高意进把法此实回二理美点月明其种声全工己话儿者向情部正名定女问力机给等几很业最间新"
    "什打便位因重被走电四第门相次东政海口使教西再平真听世气信北少关并内加化由却代军产入先山五太水万市眼体别处"
    "总才场师书比住员九笑性通目华报立马命张活难神数件安表原车白应路期叫死常提感金何更反合放做系计或司利受光王"
    "果亲界及今京务制解各任至清物台象记边共风战干接它许八特觉望直服毛林题建南度统色字请交爱让认算论百吃义科怎"
    "元社术结六功指思非流每青管夫连远资队跟带花快条院变联言权往展该领传近留红治决周保达办运武半候七必城父强步"
    "完革深区即求品士转量空甚众技轻程告江语英基派满式李息写呢识极令黄德收脸钱党倒未持取设始版双历越史商千片容"
    "研像找友孩站广改议形委早房音火际则首单据导影失拿网香似斯专石若兵弟谁校读志飞观争究包组造落视济喜离虽坏级"
    "升筑训练攻击防御宝黑铁魔雄盟奖励确消闭购买剩余示源足护盾杯验装备材料阶副征邮聊置返";

}  // namespace

// The reader is built on a reference to theme_, and members are made in the order of their
// declaration, so theme_ must stay declared ahead of reader_.
Ui::Ui(const Files& files, Pictures& pictures, float density)
    : files_(files), pictures_(pictures), fonts_(files, density), theme_(readTheme(files)), reader_(files, theme_) {
    for (const auto& [face, names] : theme_.fonts()) fonts_.setFace(face, names);
    readParts();
}

Ui::~Ui() = default;

// The made art's nine-patches, and which of their edges keep their size.
void Ui::readParts() {
    const auto text = files_.read("res/ui/parts.json");
    if (!text) return;
    try {
        const auto parts = nlohmann::json::parse(*text);
        for (const auto& [name, part] : parts.items()) {
            const auto inset = part.value("inset", std::vector<float>{});
            const Picture picture = pictures_.find(part.value("frame", ""));
            // A part without a picture or without four insets is left out, and box() then tries
            // the theme's look of that name.
            if (!picture || inset.size() != 4) continue;
            // `look` stays null here, which is how setDensity tells these boxes from painted ones.
            // The patch holds a bare texture pointer, so the picture is stored beside it.
            boxes_[name] = {{picture.texture.get(), picture.source, {inset[0], inset[1]}}, picture};
        }
    } catch (const nlohmann::json::exception& error) {
        devLog("res/ui/parts.json is damaged, windows are drawn plainly: {}", error.what());
    }
}

// The pointer stays valid while this Ui lives: map entries don't move when others are added, and
// none are erased. A repaint changes the patch behind it.
const NinePatch* Ui::box(std::string_view name) {
    if (name.empty()) return nullptr;
    if (const auto found = boxes_.find(name); found != boxes_.end()) return &found->second.patch;
    const BoxLook* look = theme_.box(name);
    if (!look) return nullptr;
    Box& box = boxes_[std::string(name)];
    box.look = look;
    paint(box);
    return &box.patch;
}

void Ui::paint(Box& box) { box.patch = paintBox(*box.look, fonts_.density(), box.picture.texture); }

void Ui::setDensity(float density) {
    if (density == fonts_.density()) return;
    fonts_.setDensity(density);
    // Starts warm() over from the first style, for the new density.
    warmStyles_ = 0;
    for (auto& [name, box] : boxes_)
        if (box.look) paint(box);
}

Picture Ui::picture(std::string_view iconOrFile) {
    return iconOrFile.empty() ? Picture() : pictures_.get(theme_.picture(iconOrFile));
}

Size Ui::pictureSize(const std::string& name) { return name.empty() ? Size{} : picture(name).size; }

// Wraps the style name in a minimal label and lets the layout reader resolve it, so label styles
// follow the same rules here as in a layout file. After an error the default style is stored too,
// so a bad name is logged once.
const TextStyle& Ui::textStyle(std::string_view labelStyle) {
    if (const auto found = textStyles_.find(labelStyle); found != textStyles_.end()) return found->second;
    TextStyle style;
    try {
        const nlohmann::json label{{"type", "label"}, {"style", labelStyle}};
        style = reader_.readText(label.dump()).textStyle;
    } catch (const std::exception& error) {
        devLog("Label style {}: {}", labelStyle, error.what());
    }
    return textStyles_[std::string(labelStyle)] = style;
}

// Takes the larger of text and sample in each direction, so a label with the text "5" and the
// sample "9999" already has room for the longer one.
Size Ui::measure(const Element& element) {
    GlyphSet& glyphs = fonts_.glyphs(element.textStyle);
    const bool wraps = element.lines > 0;
    const TextRoom room{wraps ? element.wanted.width : 0, wraps ? element.lines : 0, element.fit};
    const Size text = TextShape(glyphs, decodeUtf8(element.text), room).size();
    const Size sample = TextShape(glyphs, decodeUtf8(element.sample), room).size();
    Size size{std::max(text.width, sample.width), std::max(text.height, sample.height)};
    // A fixed number of lines reserves its full height even for a short text: 3 lines of height 20
    // give 60. With anyLines the measured height stands.
    if (wraps && element.lines < anyLines) size.height = glyphs.lineHeight() * element.lines;
    return size;
}

const Element* Ui::element(std::string_view layout) {
    if (const auto found = layouts_.find(layout); found != layouts_.end()) return found->second.get();
    // The entry is made before reading and stays null after an error, so later calls return null
    // without reading or logging again.
    auto& known = layouts_[std::string(layout)];
    try {
        auto root = std::make_unique<Element>(reader_.readFile(layout));
        const Measures measures{[this](const Element& text) { return measure(text); },
                                [this](const std::string& name) { return pictureSize(name); }};
        arrange(*root, designSize, measures);
        const Size size = root->own.size;
        // Centres the root on the design area: one that is 200 narrower than designSize gets x =
        // 100.
        root->own.origin = {(designSize.width - size.width) / 2, (designSize.height - size.height) / 2};
        known = std::move(root);
    } catch (const std::exception& error) {
        devLog("Layout {}: {}", layout, error.what());
    }
    return known.get();
}

std::shared_ptr<Widget> Ui::load(std::string_view layout) {
    if (const Element* root = element(layout)) return make(*root);
    Element standIn;
    standIn.name = layout;
    standIn.own.size = {480, 270};
    standIn.box = "panel_dark";
    return make(standIn);
}

std::shared_ptr<Widget> Ui::make(const Element& element) { return makeWidget(*this, element); }

void Ui::warm(double seconds) {
    constexpr std::array commonStyles{"", "count", "ink"};
    // When fonts_.warm returns false the index stays where it is, so the next call goes on with
    // the same style. Once all styles are through, calls do nothing until the density changes.
    for (; warmStyles_ < commonStyles.size(); ++warmStyles_)
        if (!fonts_.warm(textStyle(commonStyles[warmStyles_]), commonCharacters, seconds)) return;
}
