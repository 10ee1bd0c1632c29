#include "ui/login/cover.h"

#include "core/random.h"
#include "engine/image_view.h"
#include "engine/stage.h"
#include "engine/ui.h"

std::string anyBackground(Random& random) { return LoadingBGImage[random.between(0, LoadingBGImage.size() - 1)]; }

void showCover(Ui& ui, ImageView& image, const std::string& file) {
    const Picture picture = ui.picture(file);
    Size size = picture.size;
    if (size.width > 0 && size.width < designSize.width)
        size = {designSize.width, size.height * designSize.width / size.width};
    if (size.height > 0 && size.height < designSize.height)
        size = {size.width * designSize.height / size.height, designSize.height};
    image.setPicture(picture);
    image.setSize(size);
}
