using Kiv.Engine.Content;

namespace Kiv.Client.Util;

/// <summary>Settings that belong to this device, not to the player's account. Every change is kept at once. Its last three are the player's own.</summary>
public sealed class DevicePreferences : Singleton<DevicePreferences>
{
    private const string Prefix = "DevicePreferences.";
    private readonly Preferences _storage = Host.Current.Preferences;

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

    private bool Get(string key, bool fallback) => Get(key, fallback ? 1 : 0) != 0;

    private T Get<T>(string key, T fallback) where T : struct, Enum =>
        EnumUtility.CastEnumOrDefault(Get(key, Convert.ToInt32(fallback)), fallback);

    private int Get(string key, int fallback) => _storage.GetInt(Prefix + key, fallback);

    private float Get(string key, float fallback) => _storage.GetFloat(Prefix + key, fallback);

    private string Get(string key, string fallback) => _storage.GetString(Prefix + key, fallback);

    private void Set(string key, bool value) => Set(key, value ? 1 : 0);

    private void Set<T>(string key, T value) where T : struct, Enum => Set(key, Convert.ToInt32(value));

    private void Set(string key, int value)
    {
        _storage.Set(Prefix + key, value);
        _storage.Save();
    }

    private void Set(string key, float value)
    {
        _storage.Set(Prefix + key, value);
        _storage.Save();
    }

    private void Set(string key, string value)
    {
        _storage.Set(Prefix + key, value);
        _storage.Save();
    }
}
