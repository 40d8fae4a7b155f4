using System.Collections;
using Kiv.Engine.Drawing;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Shows the result and the scores of two sides. In some modes it also shows a heap of the things that each side has collected.
/// </summary>
public static class IngameResultView
{
    private const float Seconds = 4;

    /// <param name="IsNeutral">True if the user watched without belonging to a side.</param>
    /// <param name="Scores">The score of the user's side, then the score of the other side.</param>
    /// <param name="TeamColors">In the same order as the scores.</param>
    public readonly record struct StResult(bool IsNeutral, EGameResultType ResultType, IReadOnlyList<int> Scores, IReadOnlyList<int> TeamColors)
    {
        /// <summary>True if the user watched. Then the title doesn't say "you".</summary>
        public bool IsObserverMode { get; init; }

        /// <summary>What decided the match if the scores don't show it. Otherwise empty.</summary>
        public string Reason { get; init; } = "";

        public static StResult From(ResultUIRequestEventData result, HudToken token)
        {
            int[] scores = [result.TeamScores.GetValueOrDefault((uint)token.MyTeam), result.TeamScores.GetValueOrDefault((uint)token.OtherTeam)];
            var isTie = scores[0] == scores[1] && result.ResultType is EGameResultType.kWin or EGameResultType.kLose
                && token.Core.Players.DistinctBy(static player => player.Team).Count() > 1
                // The others still play.
                && !token.Core.Players.Exists(player => result.PlayerRankings.GetValueOrDefault(player.UID, 1) == 0);
            return new(result.IsNeutral, result.ResultType, scores, [token.MyTeamColor, token.AnyOtherTeamColor])
            {
                IsObserverMode = result.IsObserverMode,
                Reason = result.HaveRivalsLeft ? I18N.Get("RESULT:MSG_RIVALS_LEFT") : isTie ? ModeGoal.GetTieBreak(new ModeGoal(token.Core).CountsLives) : "",
            };
        }

        /// <summary>Whether the side has the higher score. A side can lose in spite of it, if its players leave the match.</summary>
        public bool IsAhead(int side) => Scores[side] > Scores[1 - side]
            && (IsNeutral || ResultType != (side == 0 ? EGameResultType.kLose : EGameResultType.kWin));
    }

    /// <summary>
    /// Shows the result and waits a few seconds. The result stays on the screen afterwards. Returns null if the type has no such view.
    /// </summary>
    public static IEnumerator? Create(EIngameResultViewType type, StResult result, ProxyData_InGameInfo info) => type switch
    {
        EIngameResultViewType.kManduDelivery => Run(result, info, Pictures.Item("acorn")),
        EIngameResultViewType.kRugby => Run(result, info, Pictures.Item("ball")),
        _ => null,
    };

    /// <param name="heaped">A picture that is drawn once for each point, up to ten times. With null, only the numbers appear.</param>
    public static void Show(StResult result, ProxyData_InGameInfo info, Sprite? heaped = null)
    {
        var model = info.ResultHolder.Open<ProxyData_IngameResult>();
        model.Title.Value = I18N.Get(result.IsObserverMode ? "RESULT:WORD_OVER" : result.ResultType switch
        {
            EGameResultType.kWin => "RESULT:WORD_WIN",
            EGameResultType.kDraw => "RESULT:WORD_DRAW",
            _ => "RESULT:WORD_LOSE",
        });
        model.Reason.Value = result.Reason;
        model.HasReason.Value = result.Reason != "";
        PlayDefaultSound(result.IsNeutral ? EGameResultType.kWin : result.ResultType);
        for (var i = 0; i < model.Sides.Length; i++)
        {
            var (side, score) = (model.Sides[i], result.Scores[i]);
            side.Score.Value = $"{score}";
            side.Winning.Value = result.IsAhead(i);
            side.Panel.Value = Pictures.ScorePanel(result.TeamColors[i], isOwn: i == 0 && !result.IsNeutral);
            for (var j = 0; j < side.Tokens.Length; j++)
            {
                side.Tokens[j].Shown.Value = heaped != null && score > j;
                side.Tokens[j].Picture.Value = heaped;
                side.Tokens[j].Disc.ColorValue = Pictures.TeamColor(result.TeamColors[i]);
            }
        }
    }

    /// <summary>Shows only the banner, without scores.</summary>
    public static void ShowBanner(EGameResultType type, ProxyData_InGameInfo info)
    {
        info.ResultWinActive.Value = type == EGameResultType.kWin;
        info.ResultDrawActive.Value = type == EGameResultType.kDraw;
        info.ResultLoseActive.Value = type is EGameResultType.kLose or EGameResultType.kRetire;
        PlayDefaultSound(type);
    }

    public static void PlayDefaultSound(EGameResultType type) => SoundClipController.Instance.PlayFXClip(type switch
    {
        EGameResultType.kWin => "result_win",
        EGameResultType.kDraw => "result_draw",
        _ => "result_lose",
    });

    private static IEnumerator Run(StResult result, ProxyData_InGameInfo info, Sprite? heaped)
    {
        Show(result, info, heaped);
        yield return Wait.Seconds(Seconds);
    }
}

public sealed class ProxyData_IngameResult : ProxyData
{
    public readonly StringField Title = new();
    public readonly StringField Reason = new();
    public readonly BoolField HasReason = new();

    [FieldCapacity(2)]
    public readonly Side[] Sides = Populate<Side>(2);

    public sealed class Side
    {
        public readonly SpriteField Panel = new();
        public readonly StringField Score = new();
        public readonly BoolField Winning = new();

        [FieldCapacity(10)]
        public readonly Token[] Tokens = Populate<Token>(10);
    }

    public sealed class Token
    {
        public readonly BoolField Shown = new();
        public readonly SpriteField Picture = new(), Disc = new();
    }
}
