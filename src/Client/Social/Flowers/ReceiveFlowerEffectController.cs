namespace Kiv.Client.Social;

/// <summary>
/// Shows a rain of flowers in the lobby when the player receives some. If several players send flowers within a second, the largest number
/// counts.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class ReceiveFlowerEffectController : StageImpl
{
    private const double GatheringSeconds = 1, EffectSeconds = 2;

    private static readonly string[] Sounds = ["receive_flower_one", "receive_flower_ten", "receive_flower_hundred", "receive_flower_thousand"];

    private ProxyData_ReceiveFlowerEffect? _view;
    private int _topReceivedCount;
    private double _nextLook, _endsAt;

    /// <summary>
    /// Collects the flowers from the start of the program, so that those received during a match are shown in the lobby afterwards.
    /// </summary>
    public override void InitializeOnce()
    {
        DataManager.Profiles.ServerData.ReceiveSocialNotification.OnChanged += notice =>
        {
            if (notice.type == SocialNotificationType.SNT_FLOWER)
                _topReceivedCount = Math.Max(_topReceivedCount, notice.flower_count);
        };
        KivGameServerManager.Instance.PlayerChanged += () => _topReceivedCount = 0;
    }

    public override void ExitStage(StageEnum targetStage) => Stop();

    public override void UpdateImpl()
    {
        if (Uptime.ElapsedSeconds >= _endsAt)
            Stop();
        if (Uptime.ElapsedSeconds < _nextLook)
            return;
        if (_topReceivedCount > 0)
            ActivateEffect(_topReceivedCount switch { > 999 => 3, > 99 => 2, > 9 => 1, _ => 0 });
        (_topReceivedCount, _nextLook) = (0, Uptime.ElapsedSeconds + GatheringSeconds);
    }

    /// <summary>Starts the effect. A larger scale adds more flowers to those of the smaller scales.</summary>
    public void ActivateEffect(int scale)
    {
        Stop();
        _view = KivUIs.Instance.Open<ProxyData_ReceiveFlowerEffect>(UISlotType.kGlobal_ReceiveFlowerEffect);
        _endsAt = Uptime.ElapsedSeconds + EffectSeconds;
        (_view.EnableEffectOne.Value, _view.EnableEffectTen.Value) = (true, scale >= 1);
        _view.EnableEffectHundred.Value = scale >= 2;
        _view.EnableEffectThousand.Value = scale >= 3;
        SoundClipController.Instance.PlayFXClip(Sounds[scale]);
    }

    private void Stop()
    {
        _view?.Unload();
        _view = null;
    }
}

public sealed class ProxyData_ReceiveFlowerEffect : ProxyData
{
    public readonly BoolField EnableEffectOne = new(), EnableEffectTen = new(), EnableEffectHundred = new(), EnableEffectThousand = new();
}
