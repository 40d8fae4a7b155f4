using Kiv.Simulation.Events;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>The last phase of a match: faster music, a glow around the picture, and for a while a banner that says what changes.</summary>
[HudSystem(EGameUISystemType.kFeverMode)]
public sealed class FeverModeUISystem : GameUISystem
{
    private const float Pitch = 1.2f, BannerSeconds = 3;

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
