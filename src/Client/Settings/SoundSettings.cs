/*
 * Connects the sound controls to the stored device preferences and to SoundClipController, so that
 * a change is saved and applied in the same handler, with no separate step to confirm it.
 */
using Kiv.Client.Widgets;
using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Settings;

/// <summary>The controls for music and effects, in the settings and during a match: <c>use UI/Settings/sound</c>.</summary>
internal static class SoundSettings
{
    private static DevicePreferences Device => DevicePreferences.Instance;

    public static void BindMusic(ToggleField isOn, SliderField volume, BoolField isMuted)
    {
        var sound = SoundClipController.Instance;
        // The assignments run from right to left: first the preference, then the controller, then
        // the mute mark as the opposite. Switching the music off thus stores false and sets
        // isMuted to true.
        isOn.Bind(Device.SoundIsBgmOn, on => isMuted.Value = !(sound.BgmEnabled = Device.SoundIsBgmOn = on));
        isMuted.Value = !Device.SoundIsBgmOn;
        volume.Value = Device.SoundBgmVolume;
        volume.OnChangeNotify = value =>
        {
            // ApplyVolumes is given no value, so the preference is stored before the call.
            Device.SoundBgmVolume = value;
            sound.ApplyVolumes();
        };
    }

    public static void BindEffects(ToggleField isOn, SliderField volume, BoolField isMuted)
    {
        var sound = SoundClipController.Instance;
        isOn.Bind(Device.SoundIsEffectOn, on => isMuted.Value = !(sound.EffectEnabled = Device.SoundIsEffectOn = on));
        isMuted.Value = !Device.SoundIsEffectOn;
        volume.Value = Device.SoundEffectVolume;
        volume.OnChangeNotify = value =>
        {
            Device.SoundEffectVolume = value;
            sound.ApplyVolumes();
        };
    }
}
