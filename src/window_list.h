#pragma once

class WindowRegistry;

// Every window by its key. A family of windows brings a function of its own, called here:
//     void registerShopWindows(WindowRegistry& windows) { windows.add<ShopWindow>("shop"); }
void registerWindows(WindowRegistry& windows);
