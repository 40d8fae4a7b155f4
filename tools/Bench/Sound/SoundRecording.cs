using Kiv.Client.Stages;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Sound;
using Kiv.Forge.Sound;

namespace Kiv.Bench.Sound;

/// <param name="Part">How many parts of the loudness meter had begun.</param>
internal sealed record Moment(StageEnum Stage, int Part, IReadOnlyList<PlayingSound> Playing);

/// <summary>
/// What a player would hear of a session, measured as it is mixed, and after each frame what was playing. It stands for the sound device, and hears
/// every program that the session starts.
/// </summary>
internal sealed class SoundRecording
{
    private const int LongestLoadMs = 2000;

    private readonly PeakMeter _left = new(), _right = new();
    private float[] _samples = [];

    public LoudnessMeter Loudness { get; } = new();

    public List<Moment> Moments { get; } = [];

    /// <summary>The indices of the moments at which a program began.</summary>
    public List<int> Starts { get; } = [];

    public double TruePeak => 20 * Math.Log10(Math.Max(_left.Peak, _right.Peak));

    public IPlatform OpenWindow() => new HeadlessPlatform { Speaker = Open };

    private IDisposable Open(SoundFiller fill)
    {
        var (host, owed) = (Host.Current, 0.0);
        Starts.Add(Moments.Count);
        return host.On(FramePhase.End, () =>
        {
            owed += host.Clock.UnscaledDelta * Mixer.Rate;
            Array.Resize(ref _samples, 2 * (int)owed);
            owed -= (int)owed;
            SpinWait.SpinUntil(() => !host.Sound.IsLoading, LongestLoadMs);
            fill(_samples);
            for (var i = 0; i < _samples.Length; i += 2)
            {
                Loudness.Add(_samples[i], _samples[i + 1]);
                _left.Add(_samples[i]);
                _right.Add(_samples[i + 1]);
            }
            var stage = GameStageContainer.Instance is { BInitialized: true } stages ? stages.CurrentStage : StageEnum.kNone;
            Moments.Add(new(stage, Loudness.Parts, host.Sound.Playing));
        });
    }
}
