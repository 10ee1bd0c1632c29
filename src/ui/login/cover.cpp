/*
 * Picks a loading background and shows it large enough to cover the design size, drifting slowly.
 */
#include "ui/login/cover.h"

#include "core/random.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/image_view.h"

std::string anyBackground(Random& random) { return random.pick(LoadingBGImage); }

void showCover(Ui& ui, ImageView& image, const std::string& file) {
    const Picture picture = ui.picture(file);
    Size size = picture.size;
    // The proportions are kept. For a design size of 1000 by 600, a picture of 500 by 200 becomes
    // 1000 by 400, then 1500 by 600. Sizes of zero are left alone, which avoids dividing by them.
    if (size.width > 0 && size.width < designSize.width)
        size = {designSize.width, size.height * designSize.width / size.width};
    if (size.height > 0 && size.height < designSize.height)
        size = {size.width * designSize.height / size.height, designSize.height};
    if (picture) picture.texture->decodeAhead();  // it is seen only after a fade
    image.setPicture(picture);
    image.setSize(size);
    // The picture zooms slowly in and out.
    image.setScale(1);
    // The scale never falls below 1, so the zoom uncovers no edge.
    image.run(
        repeatForever(sequence({scaleTo(14, 1.07f).eased(Ease::SineInOut), scaleTo(14, 1).eased(Ease::SineInOut)})),
        "drift");
}
