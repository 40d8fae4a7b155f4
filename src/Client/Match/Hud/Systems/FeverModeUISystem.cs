using Kiv.Simulation.Events;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// Shows that the last phase of a match has begun: the music plays faster, the screen glows, and for a few seconds a banner explains what
/// changes.
/// </summary>
[HudSystem(EGameUISystemType.kFeverMode)]
public sealed class FeverModeUISystem : GameUISystem
{
    private const float Pitch = 1.2f, BannerSeconds = 4.5f;

    private bool _isOn;
    private float _banner;

    public void StartFeverMode()
    {
        if (!IsActivated)
            return;
        SoundClipController.Instance.PlayFXClip("game_hurryup");
        SoundClipController.Instance.BgmPitch = Pitch;
        Info.FeverBanner.Value = new ModeGoal(Core).Fever;
        (_isOn, _banner) = (true, BannerSeconds);
    }

    public override void Update(float delta)
    {
        _banner -= delta;
        Info.FeverTimeEffectUIActive.Value = IsActivated && _isOn;
        Info.FeverBannerActive.Value = IsActivated && _banner > 0;
    }

    public override void Dispose()
    {
        base.Dispose();
        SoundClipController.Instance.BgmPitch = 1;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => Listen<FeverModeOnEventData>(_ => StartFeverMode());
}
