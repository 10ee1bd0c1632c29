/*
 * Turns operations into the text of a log and back. Writing picks a deedText() by the deed's type
 * and puts the time in front; reading cuts the log at ';', and Fields hands out one number after
 * the other to readDeed(). Both sides must agree on the kind numbers and on the order of the
 * fields.
 */
#include "battle/order/operation.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <optional>

#include "core/log.h"

namespace {

// These numbers are written into logs, so changing one would make existing logs read as something
// else. They don't follow the order of the types in Deed.
enum Kind { Troop = 1, Spell, Trap, Bullets, ClanTroops, HeroDown, HeroSkill };

std::string timeText(int hundredths) {
    std::string text = fmt::format("{}.{:02}", hundredths / 100, hundredths % 100);
    // The point stops the erasing, so zeros before it survive: 1250 gives 12.50 and then 12.5,
    // while 10000 gives 100.00, then "100." and finally 100.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text;
}

std::string deedText(const PlaceTroop& it) {
    return fmt::format("{},{},{},{},{}", int{Troop}, it.level, it.type, it.cell.x, it.cell.y);
}
std::string deedText(const CastSpell& it) {
    // Fourteen digits hold a coordinate below a million with its hundredths, and leave off the
    // noise of binary fractions.
    return fmt::format("{},{},{},{:.14g},{:.14g}", int{Spell}, it.level, it.type, it.point.x, it.point.y);
}
std::string deedText(const PlaceClanTroops& it) {
    return fmt::format("{},{},{}", int{ClanTroops}, it.cell.x, it.cell.y);
}
std::string deedText(const PlaceHero& it) {
    return fmt::format("{},{},1,{},{},{},{},{},{},{}", int{HeroDown}, it.hero, it.hp, it.attack, it.cell.x, it.cell.y,
                       it.level, it.type, it.moveSpeed);
}
std::string deedText(const PlayHeroSkill& it) { return fmt::format("{},{}", int{HeroSkill}, it.hero); }
std::string deedText(const TrapSprung& it) { return fmt::format("{},{}", int{Trap}, it.serverId); }
std::string deedText(const BulletsLeft& it) { return fmt::format("{},{},{}", int{Bullets}, it.serverId, it.count); }

// Reads fields one after the other; a missing or strange one spoils the record.
class Fields {
public:
    explicit Fields(std::string_view record) : rest_(record) {}

    double number(double least = 0, double limit = 1e9) {
        // Without a comma the field reaches to the end. When nothing is left it is empty, which
        // from_chars reports as an error, so a missing field spoils the record.
        const std::size_t end = std::min(rest_.find(','), rest_.size());
        double value = 0;
        const auto [stop, error] = std::from_chars(rest_.data(), rest_.data() + end, value);
        // The whole field must be a number from least up to, but not including, limit. Once false,
        // sound_ stays false, and every later read gives 0.
        sound_ = sound_ && error == std::errc() && stop == rest_.data() + end && value >= least && value < limit;
        rest_.remove_prefix(std::min(end + 1, rest_.size()));
        return sound_ ? value : 0;
    }
    // Below 1e15 a double holds every whole number exactly, so the id comes through unchanged.
    std::int64_t id() { return static_cast<std::int64_t>(number(0, 1e15)); }
    // The limit is exclusive; the + 1 lets farthestSpell itself be read.
    double coordinate() { return number(-farthestSpell, farthestSpell + 1); }
    // The default limit of 1e9 keeps the cast within int; a fraction is cut off, so 2.7 gives 2.
    int whole() { return static_cast<int>(number()); }
    MapPoint cell() {
        // A cell outside the grid is moved to its edge and doesn't spoil the record: 0 becomes 1.
        const auto clamped = [](int value) { return std::clamp(value, 1, fineGridWidth); };
        const int x = clamped(whole());
        return {x, clamped(whole())};
    }
    bool sound() const { return sound_; }

private:
    std::string_view rest_;
    bool sound_ = true;
};

// Each read moves on to the next field, so the reads must stay in the order in which deedText()
// writes them. A missing field still yields a deed here; readOperation() rejects it through
// sound().
std::optional<Deed> readDeed(int kind, Fields& fields) {
    switch (kind) {
        case Troop: {
            const int level = fields.whole(), type = fields.whole();
            return PlaceTroop{level, type, fields.cell()};
        }
        case Spell: {
            const int level = fields.whole(), type = fields.whole();
            const double x = fields.coordinate();
            return CastSpell{level, type, {x, fields.coordinate()}};
        }
        case ClanTroops: return PlaceClanTroops{fields.cell()};
        case HeroDown: {
            PlaceHero hero{.hero = fields.id()};
            fields.whole();  // always 1
            hero.hp = fields.whole();
            hero.attack = fields.whole();
            hero.cell = fields.cell();
            hero.level = fields.whole();
            hero.type = fields.whole();
            hero.moveSpeed = fields.whole();
            return hero;
        }
        case HeroSkill: return PlayHeroSkill{fields.id()};
        case Trap: return TrapSprung{fields.whole()};
        case Bullets: {
            const int building = fields.whole();
            return BulletsLeft{building, fields.whole()};
        }
        default: return std::nullopt;
    }
}

std::optional<Operation> readOperation(std::string_view record) {
    Fields fields(record);
    // The cap of 1e6 seconds keeps the hundredths within int, and the 0.5 rounds, so 12.34 gives
    // 1234 even if the product falls just short of it. The time must be read before the kind.
    const int time = static_cast<int>(std::min(fields.number(), 1e6) * 100 + 0.5), kind = fields.whole();
    const auto deed = readDeed(kind, fields);
    if (!deed || !fields.sound()) return std::nullopt;
    return Operation{*deed, time};
}

}  // namespace

std::string textOf(const Operation& operation) {
    return timeText(operation.time) + "," + std::visit([](const auto& deed) { return deedText(deed); }, operation.deed);
}

std::string textOf(const std::vector<Operation>& log) {
    std::string text;
    for (const Operation& operation : log) text += (text.empty() ? "" : ";") + textOf(operation);
    return text;
}

std::vector<Operation> readOperations(std::string_view log) {
    std::vector<Operation> operations;
    while (!log.empty()) {
        const std::size_t end = std::min(log.find(';'), log.size());
        const std::string_view record = log.substr(0, end);
        // Drops the separator too, but never more than is left, so the last record needs no ';'
        // after it.
        log.remove_prefix(std::min(end + 1, log.size()));
        // Empty records are passed over without a log line, so "a;;b;" holds two records.
        if (record.empty()) continue;
        if (const auto operation = readOperation(record))
            operations.push_back(*operation);
        else
            devLog("recording: no operation: {}", record);
    }
    return operations;
}
