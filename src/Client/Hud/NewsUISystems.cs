/*
 * Two parts that tell news of the whole match through the same banner fields, so whichever writes
 * last is what the user reads. FeverModeUISystem waits for one event, then starts sound and banner
 * together and takes the banner away after a few seconds. CalledGameUISystem keeps the latest
 * estimate pushed by a server and works out the remaining seconds from it in each Update, until a
 * cancel clears it.
 */
using Kiv.Client.Util;
using Kiv.Client.Util.Sound;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Tables.Guides;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Hud;

/// <summary>The last phase of a match, in which pops count more: faster music, a banner, a glowing clock.</summary>
public sealed class FeverModeUISystem : GameUISystem
{
    private const float Pitch = 1.2f, BannerSeconds = 3;

    private float _banner;

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => Listen<FeverModeOnEventData>(_ => Start());

    public override void Update(float delta)
    {
        // Counts down only while a banner is up, so BannerActive is switched off once, in the
        // update that reaches 0.
        if (_banner > 0 && (_banner -= delta) <= 0)
            Info.BannerActive.Value = false;
    }

    public override void Dispose()
    {
        base.Dispose();
        // The sound controller outlives the match, so the faster music must not be left behind.
        SoundClipController.Instance.BgmPitch = 1;
    }

    private void Start()
    {
        // An event that comes while the part is inactive is dropped and not made up for later.
        if (!IsActivated)
            return;
        SoundClipController.Instance.PlayFXClip("game_hurryup");
        SoundClipController.Instance.BgmPitch = Pitch;
        Info.FeverTimeWarningEffectActive.Value = true;
        Info.Banner.Value = I18N.Get("INGAMEUI:MSG_FEVER");
        Info.BannerActive.Value = true;
        _banner = BannerSeconds;
    }
}

/// <summary>Counts down to a win that a server has announced. It may take the announcement back.</summary>
public sealed class CalledGameUISystem : GameUISystem
{
    private SCMatchWinningEstimate? _estimate;
    private (int Seconds, string Name) _shown;
    private IDisposable? _pushes;

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => _pushes = Token.WinningEstimates?.Subscribe(OnMatchWinningEstimate);

    public void OnMatchWinningEstimate(SCMatchWinningEstimate push)
    {
        _estimate = push.type == WinningNoticeType.WNT_CANCEL ? null : push;
        // Forgetting what was shown lets a later estimate bring the banner back, even with the
        // same second and name.
        if (_estimate == null)
            (_shown, Info.BannerActive.Value) = (default, false);
    }

    public override void Update(float delta)
    {
        if (_estimate is not { } estimate || Core.Players.Find(player => player.Team == (int)estimate.winning_team) is not { } winner)
            return;
        // Milliseconds cut down to whole seconds: 2999 left shows 2, 999 shows 0, and a time
        // already past stays at 0.
        var seconds = Math.Max(0, (int)(estimate.winning_estimate_ts - Core.CurrentTimestamp)) / 1000;
        var color = HudToken.GetColor(winner.Team);
        // Single players go by their name. With teams, those who only watch read the team's name,
        // and players read whether it is their own side or the enemy.
        var name = Core.CurrentGameMode == GameMode.GM_SCORING_INDIV ? Token.GetName(winner)
            : Core.MyPlayer == null ? GraphicConstant.Instance.GetTeamName(color)
            : I18N.Get(winner.Team == Core.MyPlayer.Team ? "COMMON:WORD_ALLY_TEAM" : "COMMON:WORD_ENEMY_TEAM");
        // The text is built again only when the second or the name changes, not every frame.
        if (_shown == (seconds, name))
            return;
        _shown = (seconds, name);
        Info.Banner.Value = $"{I18N.Format("GAMEMODE:MSG_WIN_COUNTDOWN", name)} {seconds}";
        Info.BannerActive.Value = true;
    }

    public override void Dispose()
    {
        base.Dispose();
        // This subscription wasn't made through Listen, so it is ended here; without a server it
        // is null.
        _pushes?.Dispose();
    }
}
