/*
 * Places a figure under the given parent and starts its movement; an effect played once takes the
 * same path and then removes itself.
 */
#include "magic/effect.h"

#include "engine/figure/figure.h"

std::shared_ptr<Figure> addEffect(MapArt& art, std::string_view file, const EffectPlace& place) {
    auto effect = art.figures.makeFrom(file);
    effect->setPosition(place.at);
    effect->setScale(place.scale);
    place.parent.addChild(effect, place.depth);
    effect->play(place.movement);
    return effect;
}

std::shared_ptr<Figure> playEffect(MapArt& art, std::string_view file, const EffectPlace& place) {
    auto effect = addEffect(art, file, place);
    // A plain pointer, because a shared one inside the figure's own callback would keep the figure
    // alive forever.
    effect->onComplete = [self = effect.get()](std::string_view) { self->removeFromParent(); };
    if (effect->frameCount() == 0) effect->removeFromParent();  // without its art, an effect would never end
    return effect;
}
