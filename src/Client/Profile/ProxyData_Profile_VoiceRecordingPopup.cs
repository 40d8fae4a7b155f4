namespace Kiv.Client.Profile;

/// <summary>The recorder of a spoken greeting. Profiles offer none, so only the Lab shows it.</summary>
public sealed class ProxyData_Profile_VoiceRecordingPopup : ProxyData
{
    public readonly ButtonField Close = new(), Upload = new();
    public readonly ToggleField Play = new(), Record = new();
    public readonly SpriteField ProgressFront = new(), ProgressBack = new();
    public readonly StringField TimeLength = new();
}
