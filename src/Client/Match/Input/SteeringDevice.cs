using Kiv.Engine.Input;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Remembers the device with which the user walks in matches. Many people use the mouse in menus and the keys in matches, so the hints in a
/// match don't follow the last click in a menu.
/// </summary>
public static class SteeringDevice
{
    private const string Preference = "SteeringDevice";

    /// <summary>
    /// Before the user's first match, this is the device that they used last. It is also the game pad if they have just used one.
    /// </summary>
    public static Device Current => Host.Current.Input is var input && input.UsesPad ? Device.Pad
        : (Device)DeviceStore.Instance.GetInt(Preference, (int)input.Device);

    /// <summary>Returns what a skill does, in the words for this device.</summary>
    public static string Describe(SkillDescriptionTable.SkillDescriptionData skill) => DeviceWords.Get(Current, skill.Description);

    public static void Remember(Device device)
    {
        if (DeviceStore.Instance.GetInt(Preference, -1) != (int)device)
            DeviceStore.Instance.Set(Preference, (int)device);
    }
}
