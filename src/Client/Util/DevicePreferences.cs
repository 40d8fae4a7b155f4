using System.Text.Json;
using Kiv.Engine.Content;

namespace Kiv.Client.Util;

/// <summary>
/// Settings that belong to this device and not to the player's account. They are stored in one entry, which contains the JSON text of each
/// setting that was ever read or set. Every change is saved at once. Only the last two settings are stored separately for each player.
/// </summary>
public sealed class DevicePreferences : Singleton<DevicePreferences>
{
    private const string Entry = "DevicePreferences";

    /// <summary>Begins the keys of each player's own settings. Older versions used it for all settings.</summary>
    private const string Prefix = Entry + ".";

    private readonly Preferences _storage = Host.Current.Preferences;
    private readonly Dictionary<string, string> _values;

    public DevicePreferences() => _values = Parse<Dictionary<string, string>>(_storage.GetString(Entry, "{}")) ?? [];

    public enum EControllerType
    {
        kJoystick,
        kTouch,
    }

    public enum EJoyStickType
    {
        kPad1,
        kPad0,
        kPad2,
    }

    public enum EHandedType
    {
        kLeftHanded,
        kRightHanded,
    }

    public enum EFPSType
    {
        kHigh,
        kLow,
    }

    public bool BasicVibrationOn { get => Get("VibrationOn", true); set => Set("VibrationOn", value); }

    /// <summary>kMaxLocal until a language has been chosen.</summary>
    public I18N.Localization Localization
    {
        get => GetChoice("Localization", I18N.Localization.kMaxLocal);
        set => Set("Localization", (int)value);
    }

    public bool HaveEverLogined { get => Get("HaveEverLogined", false); set => Set("HaveEverLogined", value); }

    public EControllerType InterfaceControllerType
    {
        get => GetChoice("ControllerType", EControllerType.kJoystick);
        set => Set("ControllerType", (int)value);
    }

    public EJoyStickType InterfaceJoyStickType
    {
        get => GetChoice("JoyStickType", EJoyStickType.kPad0);
        set => Set("JoyStickType", (int)value);
    }

    public EHandedType InterfaceHandedType
    {
        get => GetChoice("HandedType", EHandedType.kRightHanded);
        set => Set("HandedType", (int)value);
    }

    public bool IsTeamColorFixed { get => Get("IsTeamColorFixed", false); set => Set("IsTeamColorFixed", value); }
    public EFPSType FPSType { get => GetChoice("FPSType", EFPSType.kHigh); set => Set("FPSType", (int)value); }
    public bool IsFullScreen { get => Get("IsFullScreen", false); set => Set("IsFullScreen", value); }
    public bool EnableLocalBoxPush { get => Get("EnableLocalPush", true); set => Set("EnableLocalPush", value); }
    public bool EnableLongTermLoginPush { get => Get("EnableLongTermLoginPush", true); set => Set("EnableLongTermLoginPush", value); }
    public bool SoundIsBgmOn { get => Get("IsBgmOn", true); set => Set("IsBgmOn", value); }
    public bool SoundIsEffectOn { get => Get("IsEffectOn", true); set => Set("IsEffectOn", value); }
    public bool SoundIsOthersVoiceOn { get => Get("IsOthersVoiceOn", false); set => Set("IsOthersVoiceOn", value); }
    public bool SoundIsMyVoiceOn { get => Get("IsMyVoiceOn", false); set => Set("IsMyVoiceOn", value); }
    public float SoundBgmVolume { get => Get("BgmVolume", 0.5f); set => Set("BgmVolume", value); }
    public float SoundEffectVolume { get => Get("EffectVolume", 1f); set => Set("EffectVolume", value); }
    public float SoundVoiceVolume { get => Get("VoiceVolume", 1f); set => Set("VoiceVolume", value); }

    /// <summary>The time at which the player last chose to hide the popup, as text. Empty if they never have.</summary>
    public string SkipMatchingBreakTimePopupToday
    {
        get => PlayerPreferences.GetString(Prefix + "SkipMatchingBreakTimePopupToday");
        set => PlayerPreferences.Set(Prefix + "SkipMatchingBreakTimePopupToday", value);
    }

    /// <summary>The game mode that the player last chose in the lobby.</summary>
    public int LastMatchMode
    {
        get => PlayerPreferences.GetInt(Prefix + "PREF_KEY_LAST_MATCH", 2200);
        set => PlayerPreferences.Set(Prefix + "PREF_KEY_LAST_MATCH", value);
    }

    /// <summary>Returns null or the type's default value if the text can't be read.</summary>
    private static T? Parse<T>(string text)
    {
        try
        {
            return JsonSerializer.Deserialize<T>(text);
        }
        catch (JsonException error)
        {
            Debug.LogWarning($"A setting of this device can't be read: {error.Message}");
            return default;
        }
    }

    private T Get<T>(string key, T fallback) where T : struct
    {
        if (_values.GetValueOrDefault(key) is not { } text)
            Write(key, text = TakeOver(key, fallback is bool) ?? JsonSerializer.Serialize(fallback));
        return Parse<T?>(text) ?? fallback;
    }

    /// <summary>
    /// PERF: reads the choice as a number. The JSON code for each enum can't be compiled in advance, and a match would load 10 ms longer.
    /// </summary>
    private T GetChoice<T>(string key, T fallback) where T : struct, Enum
    {
        var value = Get(key, (int)(object)fallback);
        return Enum.IsDefined(typeof(T), value) ? (T)Enum.ToObject(typeof(T), value) : fallback;
    }

    private void Set<T>(string key, T value) where T : struct
    {
        Write(key, JsonSerializer.Serialize(value));
        _storage.Save();
    }

    private void Write(string key, string text)
    {
        _values[key] = text;
        _storage.Set(Entry, JsonSerializer.Serialize(_values));
    }

    /// <summary>
    /// Returns the value that an older version has stored, and removes the old entry. Older versions stored switches as numbers.
    /// </summary>
    private string? TakeOver(string key, bool isSwitch)
    {
        if (!_storage.Has(Prefix + key))
            return null;
        var number = _storage.GetFloat(Prefix + key);
        _storage.Remove(Prefix + key);
        return isSwitch ? JsonSerializer.Serialize(number != 0) : JsonSerializer.Serialize(number);
    }
}
