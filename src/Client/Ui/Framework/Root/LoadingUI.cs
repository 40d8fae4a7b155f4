using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// The base of loading screens. Derived classes increase <see cref="DurationShown"/> and <see cref="FrameCountShown"/> in each frame.
/// </summary>
public abstract class LoadingUI : Component, IDisposable
{
    private const float MINIMUM_FRAME_COUNT = 10;

    protected float MinimumDuration;
    protected float DurationShown;
    protected int FrameCountShown;

    /// <summary>Set to true when the work behind the loading screen is done.</summary>
    public bool IsLoadingFinished { get; set; }

    public bool IsDisposed { get; private set; }

    /// <summary>How much of its minimum time the screen has already been visible, from 0 to 1.</summary>
    public float Progress =>
        Math.Clamp(MinimumDuration < 1 ? FrameCountShown / MINIMUM_FRAME_COUNT : DurationShown / MinimumDuration, 0, 1);

    /// <summary>The seconds until the screen has been shown for its shortest time.</summary>
    public float SecondsLeft => MathF.Max(0, MinimumDuration - DurationShown);

    public virtual void Dispose()
    {
        if (IsDisposed)
            return;
        IsDisposed = true;
        Object.Destroy();
        GC.SuppressFinalize(this);
    }
}

public sealed class ProxyData_Loading : ProxyData
{
    public readonly StringField Message = new();
    public readonly BoolField LoadingActive = new();
    public readonly StringField PendingDescLabel = new();
    public readonly BoolField PendingDescLabelActivation = new();
}

public sealed class ProxyData_LauncherLoadingUI : ProxyData;

/// <summary>Covers the whole screen, so that the player can't click anything.</summary>
public sealed class ProxyData_FullBlockScreen : ProxyData;

/// <summary>Makes clicks pass through the graphics of its object.</summary>
public sealed class EventLock : Component, IHitFilter
{
    public bool AcceptsHit(System.Numerics.Vector2 worldPoint) => false;
}
