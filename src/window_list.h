#pragma once

class WindowRegistry;

// Every window of the village by its key. A family of windows brings one function, declared in its `pages.h`.
void registerWindows(WindowRegistry& windows);
void registerDeveloperWindows(WindowRegistry& windows);  // only with the developer setting
