/*
 * Keeps the latest winning estimate of the server and shows it as a countdown. A push fills the
 * picture and the text once. Update then works out the seconds from the estimate's timestamp and
 * the match clock, so the countdown doesn't depend on summed deltas. Setting the estimate to null
 * is what ends the countdown.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Match;

/// <summary>Shows a countdown when the server announces that a team is about to win. The server can cancel the announcement.</summary>
[HudSystem(EGameUISystemType.kCalledGame)]
public sealed class CalledGameUISystem : GameUISystem
{
    private ProxyData_CalledGameUI _model = null!;
    private SCMatchWinningEstimate? _estimate;
    /// <summary>
    /// The number last written to the label, or -1 without an estimate.
    /// </summary>
    private int _seconds = -1;

    public void OnMatchWinningEstimate(SCMatchWinningEstimate push)
    {
        // Cleared before the checks, so that a cancellation, or a team without a player in the
        // match, also ends a running countdown.
        _estimate = null;
        if (push.type == WinningNoticeType.WNT_CANCEL || Core.Players.Find(player => player.OriginTeamId == (int)push.winning_team) is not { } winner)
            return;
        _estimate = push;
        var color = Token.GetColor(winner);
        _model.ProfileImageActive.Value = Core.CurrentGameMode.IsIndividualMatch();
        _model.ProfileImage.Value = UIResourceWrapper.LoadCharacterSprite(winner.CharacterType);
        // Replaces "<" in the player's name, so that the name can't contain formatting tags.
        var name = _model.ProfileImageActive ? Token.GetName(winner).Replace('<', '\u2039')
            : winner.OriginTeamId == Core.MyPlayer?.OriginTeamId ? I18N.Get("COMMON:WORD_ALLY_TEAM")
            : Core.MyPlayer == null ? GraphicConstant.Instance.GetTeamName(color)
            : I18N.Get("COMMON:WORD_ENEMY_TEAM");
        var tint = Pictures.TotalColor(color).ToString()[..7];
        _model.TeamNameLabel.Value = I18N.Format("GAMEMODE:MSG_WIN_COUNTDOWN", $"<color={tint}>{name}</color>");
    }

    public override void Update(float delta)
    {
        // With 3500 between the two timestamps, SecondsOf gets 3.5.
        var seconds = _estimate == null ? -1 : TimerUISystem.SecondsOf((int)(_estimate.winning_estimate_ts - Core.CurrentTimestamp) / 1000f);
        Info.CalledGameActive.Value = IsActivated && seconds >= 0;
        // Visibility is set before this return, because IsActivated can change while the number
        // stays the same.
        if (seconds == _seconds)
            return;
        (_seconds, _model.CountdownLabel.Value) = (seconds, $"{seconds}");
    }

    public override void OnMatchEnd() => _estimate = null;

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Info.CalledGameUIHolder.Open<ProxyData_CalledGameUI>();
        // Without a server there is no subscription, and Hold gets null.
        Hold(Token.Server?.WinningEstimates.Subscribe(OnMatchWinningEstimate));
    }
}

public sealed class ProxyData_CalledGameUI : ProxyData
{
    public readonly StringField TeamNameLabel = new();
    public readonly StringField CountdownLabel = new();
    public readonly SpriteField ProfileImage = new();
    public readonly BoolField ProfileImageActive = new();
}
