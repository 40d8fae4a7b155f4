using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Tables.Texts;

namespace Kiv.Client.Ui.Framework.Texts;

/// <summary>Texts that say what to do with the device that the player uses.</summary>
public static class DeviceWords
{
    /// <summary>The text of a key, or of the same key with _PAD while a game pad is used and there is such a text.</summary>
    public static string Get(string key) => Fill(I18N.Get(Host.Current.Input.UsesPad && I18N.Contains($"{key}_PAD") ? $"{key}_PAD" : key));

    /// <summary>Puts "Click", "Press Enter" or "Press A" in place of [confirm].</summary>
    public static string Fill(string text) => !text.Contains("[confirm]") ? text : text.Replace("[confirm]", I18N.Get(Host.Current.Input.Device switch
    {
        Device.Mouse => "DEVICE:MSG_CONFIRM_MOUSE",
        Device.Pad => "DEVICE:MSG_CONFIRM_PAD",
        _ => "DEVICE:MSG_CONFIRM_KEYS",
    }));
}
