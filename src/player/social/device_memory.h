#pragma once

class Files;
class Settings;

// Where the device keeps conversations: player.of<DeviceMemory>(). Where it isn't set, they are lost with a restart.
struct DeviceMemory {
    const Files* files = nullptr;
    Settings* settings = nullptr;
};
