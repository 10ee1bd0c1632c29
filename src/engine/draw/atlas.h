#pragma once

#include <SDL_render.h>

#include <memory>
#include <vector>

// Where pictures lie in the memory of the graphics device: many on one large page, so that they share a draw call.
class Atlas {
public:
    struct Place {
        int page = -1;  // -1: none
        SDL_Rect rect{};
    };

    explicit Atlas(SDL_Renderer* target);
    static bool isSheet(int width, int height) { return width >= 1400 || height >= 1400; }
    ~Atlas();

    Place take(int width, int height);  // none when the device gives no memory for it
    void give(const Place& place);
    SDL_Texture* texture(int page) const { return pages_[page].texture.get(); }
    int side(int page) const { return pages_[page].side; }
    int pages() const { return static_cast<int>(pages_.size()); }

private:
    // A row of the page. What is free in it is kept as spans, from left to right.
    struct Shelf {
        struct Span {
            int x, width;
        };
        int y, height;
        std::vector<Span> free;
    };
    struct Destroy {
        void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
    };
    struct Page {
        std::unique_ptr<SDL_Texture, Destroy> texture;
        int side = 0, used = 0;  // rows that have shelves
        bool forSheets = false;
        std::vector<Shelf> shelves;
    };

    bool fits(const Page& page, const Shelf& shelf, int height) const;
    Place takeFrom(int number, int width, int height);
    bool addPage(bool forSheets);

    SDL_Renderer* target_;
    int largest_;
    std::vector<Page> pages_;
};
