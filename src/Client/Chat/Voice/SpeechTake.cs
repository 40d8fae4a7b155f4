using Kiv.Client.WebImages;
using Kiv.Engine.Platform;
using Kiv.Engine.Sound;

namespace Kiv.Client.Chat;

/// <summary>Records the microphone until it is disposed. The music is silent meanwhile.</summary>
internal sealed class SpeechTake : IDisposable
{
    public const int LongestSeconds = 10, ShortestSeconds = 1;

    private readonly IMicrophone _microphone;
    private readonly int _bgmVolumeKey = SoundClipController.Instance.AddBgmVolumeMultiplier(0);
    private readonly double _start = Uptime.ElapsedSeconds;
    private readonly List<float> _samples = [];

    private SpeechTake(IMicrophone microphone) => _microphone = microphone;

    public float Elapsed => (float)(Uptime.ElapsedSeconds - _start);

    /// <summary>Opens the microphone and begins to record. Returns null if there is none that can be opened.</summary>
    public static SpeechTake? Begin() => Host.Current.Platform.OpenMicrophone() is { } microphone ? new(microphone) : null;

    public static float SecondsOf(float[] speech) => (float)speech.Length / SpeechCodec.Rate;

    /// <param name="asGreeting">True for the greeting on the player's profile, false for a memo in the chat.</param>
    /// <param name="onCompleted">Gets the server's reply, which is null if the transfer failed, and the file's address.</param>
    public static void Upload(float[] speech, bool asGreeting, Action<SCFileUploadComplete?, string?> onCompleted) =>
        WebFileTransferManager.When(Task.Run(() => SpeechCodec.Encode(speech)), coded => WebFileTransferManager.Upload(
            FileUploadType.FUT_VOICE, coded.Result, (int)MathF.Round(SecondsOf(speech)), onCompleted, asGreeting));

    /// <summary>Must be called once a frame. Returns false when the recording has reached its longest time.</summary>
    public bool Update()
    {
        _microphone.ReadInto(_samples);
        return Elapsed < LongestSeconds;
    }

    /// <summary>Closes the microphone and returns the recording, or null if it is too short.</summary>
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
