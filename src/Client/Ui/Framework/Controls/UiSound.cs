namespace Kiv.Client.Ui;

/// <summary>The sounds that controls make when the player clicks them.</summary>
internal static class UiSound
{
    public const string Positive = "btn_positive";
    public const string Negative = "btn_negative";

    public static void Play(string clip) => SoundClipController.Instance.PlayFXClip(clip);
}
