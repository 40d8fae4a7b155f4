using Kiv.Engine.Input;

namespace Kiv.Client.Ui;

/// <summary>Instructions that depend on the player's device, such as mouse, keyboard or gamepad.</summary>
public static class DeviceWords
{
    private static readonly Key[] Letters = [Key.W, Key.A, Key.S, Key.D, Key.Z, Key.X, Key.C, Key.I];

    /// <summary>
    /// Returns the text of a key. If the key also exists with the ending _PAD, _KEYS or _MOUSE for the current device, that text is used.
    /// </summary>
    /// <param name="args">The values in the text, if it has any.</param>
    public static string Get(string key, params object[] args) => Get(Host.Current.Input.Device, key, args);

    public static string Get(Device device, string key, params object[] args)
    {
        var own = $"{key}_{device}".ToUpperInvariant();
        var found = I18N.Contains(own) ? own : key;
        return Fill(device, args.Length == 0 ? I18N.Get(found) : I18N.Format(found, args));
    }

    /// <summary>
    /// Replaces [confirm] by "Click", "Press Enter" or "Press A", and letters such as [W] by those that the player's keyboard has in these places.
    /// </summary>
    public static string Fill(Device device, string text) => !text.Contains('[') ? text
        : Letters.Aggregate(text, static (filled, letter) => filled.Replace($"[{letter}]", Host.Current.Platform.NameOf(letter)))
            .Replace("[confirm]", I18N.Get(device switch
            {
                Device.Mouse => "DEVICE:MSG_CONFIRM_MOUSE",
                Device.Pad => "DEVICE:MSG_CONFIRM_PAD",
                _ => "DEVICE:MSG_CONFIRM_KEYS",
            }));
}
