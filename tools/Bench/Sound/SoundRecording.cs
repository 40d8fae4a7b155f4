using Kiv.Client.Stages;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Sound;
using Kiv.Forge.Sound;

namespace Kiv.Bench.Sound;

/// <param name="Part">The part of the loudness meter's recording at this moment.</param>
internal sealed record Moment(StageEnum Stage, int Part, IReadOnlyList<PlayingSound> Playing);

/// <summary>
/// Records what a player would hear in a session, and which sounds were playing after each frame. It replaces the sound
/// device for every program that the session starts.
/// </summary>
internal sealed class SoundRecording
{
    private const int LongestLoadMs = 2000;

    private readonly PeakMeter _left = new(), _right = new();
    private float[] _samples = [];

    public LoudnessMeter Loudness { get; } = new();

    public List<Moment> Moments { get; } = [];

    /// <summary>The positions in <see cref="Moments"/> at which a program was started.</summary>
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
