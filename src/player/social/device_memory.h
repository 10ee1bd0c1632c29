#pragma once

class Files;
class Settings;

// Where conversations outlive a restart: player.of<DeviceMemory>(). An account without a device keeps them only while
// it runs.
struct DeviceMemory {
    const Files* files = nullptr;
    Settings* settings = nullptr;
};
