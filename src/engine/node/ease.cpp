/*
 * Turns linear progress into eased progress, with one formula for each Ease. Many of the Out and
 * InOut shapes are derived from an in-curve, by mirroring it or through bothWays. Between the
 * ends, the Back shapes and ElasticOut can leave the range from 0 to 1, so users of the result
 * must bear that.
 */
#include <cmath>
#include <numbers>

#include "engine/node/action.h"

namespace {
constexpr float overshoot = 1.70158f;

float bounceOut(float t) {
    constexpr float steepness = 7.5625f, width = 2.75f;
    // A parabola with its lowest point `low` at middle / width. Neighbouring hops meet at 1: at t
    // = 1 / width the first gives 1, and the second 0.25 + 0.75.
    const auto hop = [t](float middle, float low) {
        return steepness * (t - middle / width) * (t - middle / width) + low;
    };
    if (t < 1 / width) return hop(0, 0);
    if (t < 2 / width) return hop(1.5f, 0.75f);
    if (t < 2.5f / width) return hop(2.25f, 0.9375f);
    return hop(2.625f, 0.984375f);
}

float elasticOut(float t) {
    constexpr float period = 0.3f;
    return std::pow(2.0f, -10 * t) * std::sin((t - period / 4) * 2 * std::numbers::pi_v<float> / period) + 1;
}

// The first half as `in`, the second as its mirror.
template <class In>
float bothWays(float t, In in) {
    // With a square as `in`, 0.75 gives 1 - 0.25 / 2 = 0.875.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
}  // namespace

float eased(Ease ease, float rate, float t) {
    // Fixes the ends exactly, as some formulas miss them: expoIn(0) is 2 to the power of -10,
    // about 0.001.
    if (t <= 0 || t >= 1) return t <= 0 ? 0.0f : 1.0f;
    const float power = rate > 0 ? rate : 2;
    const auto in = [power](float x) { return std::pow(x, power); };
    const auto expoIn = [](float x) { return std::pow(2.0f, 10 * (x - 1)); };
    const auto bounceIn = [](float x) { return 1 - bounceOut(1 - x); };
    switch (ease) {
        case Ease::Linear: return t;
        case Ease::In: return in(t);
        case Ease::Out: return 1 - in(1 - t);
        case Ease::InOut: return bothWays(t, in);
        case Ease::SineInOut: return (1 - std::cos(std::numbers::pi_v<float> * t)) / 2;
        case Ease::ExpoIn: return expoIn(t);
        case Ease::ExpoOut: return 1 - expoIn(1 - t);
        case Ease::ExpoInOut: return bothWays(t, expoIn);
        // Dips below 0 first: t = 0.5 gives about -0.088.
        case Ease::BackIn: return t * t * ((overshoot + 1) * t - overshoot);
        case Ease::BackOut: return (t - 1) * (t - 1) * ((overshoot + 1) * (t - 1) + overshoot) + 1;
        case Ease::BounceIn: return bounceIn(t);
        case Ease::BounceOut: return bounceOut(t);
        case Ease::BounceInOut: return bothWays(t, bounceIn);
        case Ease::ElasticOut: return elasticOut(t);
    }
    return t;
}
