namespace Kiv.Tables.Config;

/// <summary>
/// Where the on-screen pad is on each device. No screen uses this table, because the pad is at the same place in every window.
/// </summary>
[MayBeEmpty("Every window lays the pad out alike.")]
public sealed class ConfigDeviceSettingsTable()
    : KeyedTable<ConfigDeviceSettingsTable, string,
        ConfigDeviceSettingsTable.ConfigDeviceSettingsData>("ConfigDeviceSettings", "vk_config_device_settings.json", row => row.DeviceName)
{
    public sealed class ConfigDeviceSettingsData
    {
        public string DeviceName { get; init; } = "";
        public int SafeAreaLeftPadding { get; init; }
        public int SafeAreaRightPadding { get; init; }
        public int SafeAreaTopPadding { get; init; }
        public int SafeAreaBottomPadding { get; init; }
        public int JoyStickAnchorX { get; init; }
        public int JoyStickAnchorY { get; init; }
        public int ButtonsAnchorX { get; init; }
        public int ButtonsAnchorY { get; init; }
    }
}
