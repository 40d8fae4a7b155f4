using Kiv.Engine.Input;

namespace Kiv.Client.Ui;

/// <summary>Texts that say what to do with the device that the player uses.</summary>
public static class DeviceWords
{
    /// <summary>The text of a key, or of the same key with _PAD, _KEYS or _MOUSE where there is one for the device.</summary>
    public static string Get(string key)
    {
        var own = $"{key}_{Host.Current.Input.Device}".ToUpperInvariant();
        return Fill(I18N.Get(I18N.Contains(own) ? own : key));
    }

    /// <summary>Puts "Click", "Press Enter" or "Press A" in place of [confirm].</summary>
    public static string Fill(string text) => !text.Contains("[confirm]") ? text : text.Replace("[confirm]", I18N.Get(Host.Current.Input.Device switch
    {
        Device.Mouse => "DEVICE:MSG_CONFIRM_MOUSE",
        Device.Pad => "DEVICE:MSG_CONFIRM_PAD",
        _ => "DEVICE:MSG_CONFIRM_KEYS",
    }));
}
