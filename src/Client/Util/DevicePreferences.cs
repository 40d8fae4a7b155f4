using System.Text.Json;
using Kiv.Engine.Content;

namespace Kiv.Client.Util;

/// <summary>
/// Settings that belong to this device, not to the player's account. They are kept in one entry: an object with the JSON text
/// of each setting that was ever read or written. Every change is kept at once. The last three settings are the player's own.
/// </summary>
public sealed class DevicePreferences : Singleton<DevicePreferences>
{
    private const string Entry = "DevicePreferences";

    /// <summary>Of the player's own settings, and of the entries that each setting once had to itself.</summary>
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

    /// <summary>kMaxLocal until a language was chosen.</summary>
    public I18N.Localization Localization
    {
        get => Get("Localization", I18N.Localization.kMaxLocal);
        set => Set("Localization", value);
    }

    public bool HaveEverLogined { get => Get("HaveEverLogined", false); set => Set("HaveEverLogined", value); }

    public EControllerType InterfaceControllerType
    {
        get => Get("ControllerType", EControllerType.kJoystick);
        set => Set("ControllerType", value);
    }

    public EJoyStickType InterfaceJoyStickType
    {
        get => Get("JoyStickType", EJoyStickType.kPad0);
        set => Set("JoyStickType", value);
    }

    public EHandedType InterfaceHandedType
    {
        get => Get("HandedType", EHandedType.kRightHanded);
        set => Set("HandedType", value);
    }

    public bool IsTeamColorFixed { get => Get("IsTeamColorFixed", false); set => Set("IsTeamColorFixed", value); }
    public EFPSType FPSType { get => Get("FPSType", EFPSType.kHigh); set => Set("FPSType", value); }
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

    /// <summary>When the player last hid the popup, as text; empty when never.</summary>
    public string SkipMatchingBreakTimePopupToday
    {
        get => PlayerPreferences.GetString(Prefix + "SkipMatchingBreakTimePopupToday");
        set => PlayerPreferences.Set(Prefix + "SkipMatchingBreakTimePopupToday", value);
    }

    /// <summary>The game mode chosen last in the lobby.</summary>
    public int LastMatchMode
    {
        get => PlayerPreferences.GetInt(Prefix + "PREF_KEY_LAST_MATCH", 2200);
        set => PlayerPreferences.Set(Prefix + "PREF_KEY_LAST_MATCH", value);
    }

    /// <summary>The last match against the computer was a duel.</summary>
    public bool IsComputerPlayedAlone
    {
        get => PlayerPreferences.GetInt(Prefix + "IsComputerPlayedAlone") != 0;
        set => PlayerPreferences.Set(Prefix + "IsComputerPlayedAlone", value ? 1 : 0);
    }

    /// <summary>Null, or the default of a plain type, for a text that can't be read as one.</summary>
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
        return Parse<T?>(text) is { } value && (value is not Enum || Enum.IsDefined(typeof(T), value)) ? value : fallback;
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

    /// <summary>What an older version has stored, where switches were numbers, too.</summary>
    private string? TakeOver(string key, bool isSwitch)
    {
        if (!_storage.Has(Prefix + key))
            return null;
        var number = _storage.GetFloat(Prefix + key);
        _storage.Remove(Prefix + key);
        return isSwitch ? JsonSerializer.Serialize(number != 0) : JsonSerializer.Serialize(number);
    }
}
