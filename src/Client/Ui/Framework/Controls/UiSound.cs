namespace Kiv.Client.Ui.Framework.Controls;

/// <summary>The clicks of controls.</summary>
public static class UiSound
{
    public const string Positive = "btn_positive";
    public const string Negative = "btn_negative";

    /// <summary>Plays an effect clip by name. Silent until somebody sets it.</summary>
    public static Action<string>? Player { get; set; }

    public static void Play(string clip) => Player?.Invoke(clip);
}
