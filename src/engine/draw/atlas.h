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

    int largest() const { return largest_; }  // side of a picture that the device takes
    Place take(int width, int height);        // none when the device gives no memory for it
    void give(const Place& place);
    void dropEmptyPages();  // between two frames: a frame may still draw what has been given back
    SDL_Texture* texture(int page) const { return pages_[page].texture.get(); }
    SDL_Point size(int page) const { return {pages_[page].width, pages_[page].height}; }
    double megabytes() const;  // of all pages, with the free room between the pictures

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
        std::unique_ptr<SDL_Texture, Destroy> texture;  // none: the page has been dropped, and its number is free
        int width = 0, height = 0;
        int used = 0;  // rows that have shelves
        bool forSheets = false;
        std::vector<Shelf> shelves;
    };

    bool fits(const Page& page, const Shelf& shelf, int height) const;
    Place takeFrom(int number, int width, int height);
    int addPage(int width, int height, bool forSheets);  // -1: the device gives no memory for it

    SDL_Renderer* target_;
    int largest_;
    std::vector<Page> pages_;
};
