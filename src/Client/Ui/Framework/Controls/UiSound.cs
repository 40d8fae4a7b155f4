namespace Kiv.Client.Ui;

/// <summary>The clicks of controls.</summary>
internal static class UiSound
{
    public const string Positive = "btn_positive";
    public const string Negative = "btn_negative";

    public static void Play(string clip) => SoundClipController.Instance.PlayFXClip(clip);
}
