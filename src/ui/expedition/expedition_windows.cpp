#include "ui/expedition/pages.h"

void registerMapWindow(WindowRegistry& windows);
void registerLaunchWindow(WindowRegistry& windows);
void registerSweepWindow(WindowRegistry& windows);
void registerSweepResultWindow(WindowRegistry& windows);
void registerChestWindow(WindowRegistry& windows);
void registerHeroJoinsWindow(WindowRegistry& windows);
void registerMaterialGuide(WindowRegistry& windows);

void registerExpeditionWindows(WindowRegistry& windows) {
    registerMapWindow(windows);
    registerLaunchWindow(windows);
    registerSweepWindow(windows);
    registerSweepResultWindow(windows);
    registerChestWindow(windows);
    registerHeroJoinsWindow(windows);
    registerMaterialGuide(windows);
}
