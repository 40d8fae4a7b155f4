using Kiv.Client.WebImages;
using Kiv.Engine.Platform;
using Kiv.Engine.Sound;

namespace Kiv.Client.Chat;

/// <summary>What somebody says into the microphone, which is open until this is disposed. The music is silent meanwhile.</summary>
internal sealed class SpeechTake : IDisposable
{
    public const int LongestSeconds = 10, ShortestSeconds = 1;

    private readonly IMicrophone _microphone;
    private readonly int _bgmVolumeKey = SoundClipController.Instance.AddBgmVolumeMultiplier(0);
    private readonly double _start = Uptime.ElapsedSeconds;
    private readonly List<float> _samples = [];

    private SpeechTake(IMicrophone microphone) => _microphone = microphone;

    public float Elapsed => (float)(Uptime.ElapsedSeconds - _start);

    /// <summary>Null without a microphone that can be opened.</summary>
    public static SpeechTake? Begin() => Host.Current.Platform.OpenMicrophone() is { } microphone ? new(microphone) : null;

    public static float SecondsOf(float[] speech) => (float)speech.Length / SpeechCodec.Rate;

    /// <param name="asGreeting">It becomes the greeting on the player's profile, and is no memo for the chat.</param>
    /// <param name="onCompleted">Gets the server's last word, which is null when the transfer itself failed, and the address.</param>
    public static void Upload(float[] speech, bool asGreeting, Action<SCFileUploadComplete?, string?> onCompleted) =>
        WebFileTransferManager.When(Task.Run(() => SpeechCodec.Encode(speech)), coded => WebFileTransferManager.Upload(
            FileUploadType.FUT_VOICE, coded.Result, (int)MathF.Round(SecondsOf(speech)), onCompleted, asGreeting));

    /// <summary>Once a frame. False when the time is up.</summary>
    public bool Update()
    {
        _microphone.ReadInto(_samples);
        return Elapsed < LongestSeconds;
    }

    /// <summary>Closes the microphone. Null when the recording is too short to say anything.</summary>
    public float[]? Finish()
    {
        _microphone.ReadInto(_samples);
        Dispose();
        return _samples.Count < ShortestSeconds * SpeechCodec.Rate ? null : [.. _samples.Take(LongestSeconds * SpeechCodec.Rate)];
    }

    public void Dispose()
    {
        _microphone.Dispose();
        SoundClipController.Instance.RemoveBgmVolumeMultiplier(_bgmVolumeKey);
    }
}
