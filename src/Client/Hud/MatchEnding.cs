/*
 * Plays the end of a match as a coroutine and fills the result window. Run sets the pace of the
 * clock and moves the camera, waits out the slow motion if there is any, then calls Show once and
 * keeps the figures posing until the time of the result is over. The clock is shared with the rest
 * of the client, so Run puts its scale back to 1 after the slow part, and Dispose does the same
 * for a run that is broken off. As an iterator, Run does nothing until it is first advanced.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Util.Sound;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;

namespace Kiv.Client.Hud;

/// <summary>
/// How a match ends: slow motion on the deciding pop, then who won, with the scores of both sides. Disposing it at any time
/// gives the clock back its pace.
/// </summary>
public sealed class MatchEnding(Host host, HudToken token, ProxyData_InGameInfo info) : IDisposable
{
    private const float SlowMotion = 0.2f, SlowSeconds = 1.6f, Magnification = 1.8f, ZoomSeconds = 0.3f;
    private const float BannerSeconds = 2.2f, DeliverySeconds = 4;
    private const int MostTokens = 10;

    /// <param name="ranks">The best side first.</param>
    /// <param name="decider">Who made the last pop, when one ended the match.</param>
    public IEnumerator Run(MatchOutcome outcome, IReadOnlyList<MatchRank> ranks, Player? decider)
    {
        var mode = GameModesTable.GetTableRow((int)token.Core.CurrentGameMode);
        // Slow motion needs both a mode that asks for it and a player who made the last pop; a
        // match that ends otherwise goes straight to the result.
        var isSlow = mode is { SlowMotion: true } && decider != null;
        host.Clock.Scale = isSlow ? SlowMotion : 1;
        // Without a decider the camera goes to the best side's first entry, so ranks must not be
        // empty then. If the view has no such player the camera stays where it is.
        if (token.View.Players.Find((decider ?? ranks[0].Player).UID) is { } hero)
        {
            // Scaled along with the clock: 0.3 * 0.2 = 0.06 in slow motion, which at a fifth of
            // the pace still makes 0.3 real seconds.
            var seconds = ZoomSeconds * host.Clock.Scale;
            token.View.Camera.Zoom(Magnification, seconds, EJOVEasingType.kBackOut);
            token.View.Camera.MoveTo(hero.Motion.Position + new Vector2(0, 0.2f), seconds, EJOVEasingType.kExponentalOut);
        }
        if (isSlow)
        {
            Play("character_die_slow");
            // Real seconds, because 1.6 seconds of the slowed clock would last 8.
            yield return Wait.RealSeconds(SlowSeconds);
            host.Clock.Scale = 1;
        }
        SoundClipController.Instance.StopBGM();
        var type = (EIngameResultViewType)(mode?.IngameResultViewType ?? 0);
        var isDelivery = type is EIngameResultViewType.kManduDelivery or EIngameResultViewType.kRugby;
        Show(outcome, ranks, isDelivery);
        // A mode may say how long its result stays.
        var asked = mode?.GamePlayUIs.Select(static id => GamePlayUITable.GetTableRow(id))
            .FirstOrDefault(static row => row is { UIType: (int)EGameUISystemType.kCloverResult, Integers.Length: > 0 })?.Integers[0] / 1000f;
        // The mode's own time comes first, in milliseconds in the table: 3000 gives 3 seconds.
        // Otherwise it is 4 seconds for deliveries and 2.2 for the rest.
        for (var left = asked ?? (isDelivery ? DeliverySeconds : BannerSeconds); left > 0; left -= host.Clock.Delta)
        {
            // Asked anew each frame, so a figure that is still busy gets its pose as soon as it is
            // free. Dead players get none.
            foreach (var rank in ranks)
                if (token.View.Players.Find(rank.Player.UID) is { Figure: { IsBusy: false } figure } && rank.Player.State is not Player.PlayerDeadState)
                    figure.Play(rank.Outcome switch
                    {
                        MatchOutcome.Win => EPlayerAnimState.kWin,
                        MatchOutcome.Draw => EPlayerAnimState.kDraw,
                        _ => EPlayerAnimState.kLose,
                    }, untilEnd: true);
            yield return null;
        }
        info.ResultHolder.Unload();
    }

    public void Dispose() => host.Clock.Scale = 1;

    private void Show(MatchOutcome outcome, IReadOnlyList<MatchRank> ranks, bool isDelivery)
    {
        info.ResultHolder.Load();
        var model = info.ResultHolder.GetProxyData<ProxyData_IngameResult>()!;
        var (word, sound) = outcome switch
        {
            MatchOutcome.Win => ("RESULT:WORD_WIN", "result_win"),
            MatchOutcome.Draw => ("RESULT:WORD_DRAW", "result_draw"),
            _ => ("RESULT:WORD_LOSE", "result_lose"),
        };
        // Who only watched sees a winner, not a loss.
        var isWatching = token.Core.MyPlayer == null;
        model.Title.Value = I18N.Get(isWatching ? "RESULT:WORD_OVER" : word);
        Play(isWatching ? "result_win" : sound);
        // The first rank found for a team supplies the score of the whole team.
        var teamScores = ranks.DistinctBy(rank => rank.Player.Team).ToDictionary(rank => rank.Player.Team, rank => rank.TeamScore);
        // Scores only make sense side against side, so they show with exactly two teams among the
        // ranks.
        model.ScoresActive.Value = teamScores.Count == 2;
        int[] teams = [token.MyTeam, token.OtherTeam];
        for (var i = 0; i < teams.Length; i++)
        {
            // Side 0 is the user's, side 1 the other. A team without a rank counts as 0.
            var (side, score, color) = (model.Sides[i], teamScores.GetValueOrDefault(teams[i]), HudToken.GetColor(teams[i]));
            side.Score.Value = $"{score}";
            side.Panel.Value = Pictures.Hud($"score_{color}");
            for (var j = 0; j < MostTokens; j++)
            {
                // A score of 3 shows tokens 0 to 2; a score of 12 shows all ten, while the text
                // still says 12. MostTokens must not exceed the length of Tokens.
                side.Tokens[j].Shown.Value = isDelivery && score > j;
                side.Tokens[j].Picture.Value = Pictures.Hud($"portrait_{color}_sign");
            }
        }
    }

    private static void Play(string clip) => SoundClipController.Instance.PlayFXClip(clip);
}

/// <summary>What the table of modes calls the look of a result.</summary>
public enum EIngameResultViewType
{
    /// <summary>
    /// Run casts the table's number to this enum, so the order counts: kManduDelivery is 5 and
    /// kRugby 6, and a name put in between would shift those after it.
    /// </summary>
    kUndefined,
    kStandard,
    kSurvivalIndiv,
    kSurvivalTeam,
    kClover,
    kManduDelivery,
    kRugby,
    kZorevuro,
}

public sealed class ProxyData_IngameResult : ProxyData
{
    public readonly StringField Title = new();
    public readonly BoolField ScoresActive = new();

    [FieldCapacity(2)]
    public readonly Side[] Sides = Populate<Side>(2);

    public sealed class Side
    {
        public readonly SpriteField Panel = new();
        public readonly StringField Score = new();

        [FieldCapacity(10)]
        public readonly Token[] Tokens = Populate<Token>(10);
    }

    public sealed class Token
    {
        public readonly BoolField Shown = new();
        public readonly SpriteField Picture = new();
    }
}
