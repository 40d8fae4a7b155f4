using System.Collections;
using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>
/// Shows the result of a match that is decided by scores: a headline, and below it a list of players, pairs or teams, or two rows of
/// bubbles.
/// </summary>
[HudSystem(EGameUISystemType.kScoringResult)]
public sealed class ScoringResultUISystem : ResultUISystem
{
    private const float RollStep = 0.11667273f, StarStep = 0.2f;
    private const int LastSilverRank = 4, RowsInColumn = 8;
    private const float ColumnWidth = 366, RowHeight = 48, Padding = 26, PairsWidth = 826;

    /// <summary>From the edge of the screen to a table, and from there to the player.</summary>
    private const float AroundTable = 70;

    /// <summary>The buttons of a replay are at the right edge, too.</summary>
    private const float ReplayButtonsWidth = 150;

    private ProxyData_ScoringResultUI _model = null!;
    private EResultCategory _category;
    private EScoreboardType _board;
    private EResultSoundRule _soundRule;
    private RowLook _look;
    private ResultUIRequestEventData _result = null!;
    private Routine? _counting;

    /// <summary>Whether the user has caught somebody in tag.</summary>
    private bool _hasCaught;

    /// <summary>The runners who have left through an exit.</summary>
    private readonly HashSet<uint> _escaped = [];

    public enum EResultCategory { kWinLoseDraw, kRanking, kFinish, kZombieOrHuman }

    public enum EScoreboardType { kNone, kIndividual, kDuo, kTeam, kStarBubble }

    public enum EResultSoundRule { kNoSound, kWinLoseDraw }

    public override void Dispose()
    {
        base.Dispose();
        _counting?.Stop();
    }

    /// <summary>What the ranks alone don't explain. In survival, time can run out before only one side is left.</summary>
    private string Reason => _result.HaveRivalsLeft ? I18N.Get("RESULT:MSG_RIVALS_LEFT")
        : _category == EResultCategory.kFinish && _result.ResultType != EGameResultType.kRetire && !MatchEnding.IsTimeUp(Core)
            ? I18N.Get("RESULT:MSG_BOTH_POPPED")
        : MatchEnding.IsTimeUp(Core) && new ModeGoal(Core).HasOneLife
            && Core.Players.Where(static player => player.State is not Player.PlayerDeadState).DistinctBy(static player => player.Team).Count() > 1
            ? I18N.Get("RESULT:MSG_SEVERAL_LEFT") : "";

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Integers is not [var category, var board, var nameColor, var lifeTime, var soundRule, ..])
            throw new ArgumentException("[ScoringResultUISystem] Param error - Integers");
        if (row.Flags is not [var hasRank, var hasScore, var hasProfile, ..])
            throw new ArgumentException("[ScoringResultUISystem] Param error - Flags");
        _category = (EResultCategory)category;
        _board = (EScoreboardType)board;
        _soundRule = (EResultSoundRule)soundRule;
        _look = new RowLook(hasRank, hasScore, hasProfile, (ENicknameColorType)nameColor);
        _model = Info.ScoringResultUIHolder.Open<ProxyData_ScoringResultUI>();
        TakeOverResult(lifeTime.MsToSec());
        Listen<ZombieWarpPlayerEscapedEventData>(escape => _escaped.Add(escape.Player.UID));
        Listen<PlayerTurnedIntoPolymorphEventData>(turned => _hasCaught |= turned is { Contributor.IsMe: true, TargetPlayer.IsMe: false });
    }

    protected override void OnResultUIRequest(ResultUIRequestEventData result)
    {
        _result = result;
        _model.WholeUIActive.Value = true;
        // If several people at this screen have different places, the headline can't name one of them.
        var hasSeveralPlaces = _category == EResultCategory.kRanking && Core.Players.Where(Token.View.IsPlayedHere).DistinctBy(GetRank).Count() > 1;
        ShowHeadline(result.IsObserverMode || hasSeveralPlaces ? EResultCategory.kFinish : _category);
        var isAllRanked = Core.Players.TrueForAll(player => GetRank(player) > 0);
        switch (_board)
        {
            case EScoreboardType.kIndividual when isAllRanked:
                ShowIndividuals();
                break;
            case EScoreboardType.kDuo when isAllRanked:
                ShowDuos();
                break;
            case EScoreboardType.kTeam:
                _model.TeamScoreboardActive.Value = true;
                _model.Sides[0].PlayerSlots.Value = CreateRows(Core.Players.Where(player => player.Team == Token.MyTeam).OrderBy(GetRank));
                _model.Sides[1].PlayerSlots.Value = CreateRows(Core.Players.Where(player => player.Team != Token.MyTeam).OrderBy(GetRank));
                var table = Fit(_model.TeamSheet, 2, _model.Sides.Max(static side => side.PlayerSlots.Value!.Count));
                Token.View.Camera.MakeRoomForVerdict(new Vector2(0, table.Y + AroundTable));
                ShowSides(RollDigits, RollStep);
                break;
            case EScoreboardType.kStarBubble:
                _model.StarBubbleGroupActive.Value = true;
                ShowSides(static (_, target, step) => Math.Min(target, step), StarStep);
                break;
        }
        if (_soundRule == EResultSoundRule.kWinLoseDraw)
            IngameResultView.PlayDefaultSound(result.IsNeutral ? EGameResultType.kWin : result.ResultType);
    }

    /// <summary>
    /// Returns the next number of the counting animation. Each digit that is too small grows by one, all at the same time.
    /// </summary>
    private static int RollDigits(int shown, int target, int step)
    {
        for (var place = 1L; place <= target; place *= 10)
            if (shown / place % 10 < target / place % 10)
                shown += (int)place;
        return shown;
    }

    private static Vector2 Fit(ProxyData.JOVRectTransformField sheet, int columns, int rows)
    {
        var size = new Vector2(columns * ColumnWidth + Padding, Math.Min(rows, RowsInColumn) * RowHeight + Padding);
        sheet.SetValue(Command.kSizeDelta, size);
        return size;
    }

    private void ShowHeadline(EResultCategory category)
    {
        var type = category == EResultCategory.kWinLoseDraw ? _result.ResultType : (EGameResultType?)null;
        _model.ResultWinActive.Value = type == EGameResultType.kWin;
        _model.ResultDrawActive.Value = type == EGameResultType.kDraw;
        _model.ResultLoseActive.Value = type == EGameResultType.kLose;
        var rank = category == EResultCategory.kRanking ? _result.PlayerRankings.GetValueOrDefault(Core.GetMyPlayerUID()) : (int?)null;
        _model.ResultRankGoldAcitve.Value = rank <= 1;
        _model.ResultRankSilverActive.Value = rank is > 1 and <= LastSilverRank;
        _model.ResultRankBronzeActive.Value = rank > LastSilverRank;
        _model.ResultRankText.Value = I18N.Format("INGAMEUI:WORD_RANK", rank);
        _model.ResultFinishActive.Value = category == EResultCategory.kFinish;
        var winners = category == EResultCategory.kZombieOrHuman ? _result.ZombieResult : null;
        _model.ResultZombieZombieActive.Value = winners == EWinningTeam.kZombie;
        _model.ResultZombieHumanActive.Value = winners == EWinningTeam.kHuman;
        // Hunters who have caught nobody lose, even if the others win. Only the last runners win without a catch.
        _model.HasFate.Value = winners != null && !_result.IsObserverMode && _result.ResultType is EGameResultType.kWin or EGameResultType.kLose;
        if (_model.HasFate)
            _model.Fate.Value = I18N.Format((winners, _result.ResultType) switch
            {
                (EWinningTeam.kZombie, EGameResultType.kWin) => _hasCaught ? "RESULT:MSG_TAG_CAUGHT_ALL" : "RESULT:MSG_TAG_LAST_RUNNER",
                (EWinningTeam.kZombie, _) => "RESULT:MSG_TAG_CAUGHT",
                (_, EGameResultType.kWin) => "RESULT:MSG_TAG_FREE",
                _ => _escaped.Count > 0 ? "RESULT:MSG_TAG_ESCAPED" : "RESULT:MSG_TAG_HUNTED",
            }, _escaped.Count);
    }

    private void ShowIndividuals()
    {
        var rows = CreateRows(Core.Players.OrderBy(GetRank), hasBonus: true);
        // A long list continues in a second column, so that nobody has to scroll.
        var first = rows.Count > RowsInColumn ? (rows.Count + 1) / 2 : rows.Count;
        _model.IndividualScoreboardActive.Value = true;
        _model.MoreIndividualsActive.Value = rows.Count > first;
        var table = Fit(_model.IndividualSheet, rows.Count > first ? 2 : 1, first);
        MakeRoomForRanking(table.X);
        _model.IndividualPlayerSlots.Value = rows[..first];
        _model.MoreIndividualPlayerSlots.Value = rows[first..];
        // Explains why players with equal scores, who shared a place during the match, now have different ones. A player who leaves early needs
        // no explanation for being last, and one who shares the first place would take it for a mistake.
        var sharesFirst = _result.ResultType == EGameResultType.kWin && Core.Players.Count(player => GetRank(player) == 1) > 1;
        var isTie = !sharesFirst && _result.ResultType != EGameResultType.kRetire && Core.CurrentGameMode.CanReviveAfterDeath()
            && Core.Players.GroupBy(player => _result.PlayerScores.GetValueOrDefault(player.UID))
                .Any(equal => equal.DistinctBy(GetRank).Count() > 1);
        ShowReason(isTie && !_result.HaveRivalsLeft ? I18N.Get("RESULT:MSG_TIE_OF_PLAYERS") : Reason);
    }

    /// <summary>Moves the user's player out from behind the table, and in a replay also the table out from behind the buttons.</summary>
    private void MakeRoomForRanking(float width)
    {
        var buttons = Token.PadView == null ? ReplayButtonsWidth : 0;
        _model.Ranking.SetValue(Command.kAnchorPosition, new Vector2(-buttons, 0));
        Token.View.Camera.MakeRoomForVerdict(new Vector2(width + AroundTable + buttons, 0));
    }

    private void ShowReason(string words) => (_model.Reason.Value, _model.HasReason.Value) = (words, words != "");

    private void ShowDuos()
    {
        _model.DuoScoreboardActive.Value = true;
        MakeRoomForRanking(PairsWidth);
        ShowReason(Reason);
        foreach (var (model, duo) in _model.Duos.Zip(Core.Players.GroupBy(static player => player.Team).OrderBy(duo => GetRank(duo.First()))))
        {
            model.Active.Value = true;
            model.TeamBg.ColorValue = Pictures.TeamColor(Token.TeamColorData.ColorOfTeam(duo.Key));
            model.RankLabel.Value = GetRank(duo.First()) is > 0 and var rank ? $"{rank}" : "?";
            model.MeMarkActive.Value = duo.Any(Token.View.IsPlayedHere);
            model.PlayerSlots.Value = CreateRows(duo.Take(2));
        }
    }

    /// <param name="count">Returns the next number to show. Its parameters are the current number, the final score and the number of the
    /// step.</param>
    private void ShowSides(Func<int, int, int, int> count, float stepSeconds)
    {
        var result = IngameResultView.StResult.From(_result, Token);
        var (scores, colors) = (result.Scores, result.TeamColors);
        _model.SidesActive.Value = true;
        var goal = new ModeGoal(Core);
        _model.CountsLives.Value = goal.CountsLives;
        ShowReason(result.Reason);
        for (var i = 0; i < _model.Sides.Length; i++)
        {
            var side = _model.Sides[i];
            side.WinActive.Value = result.IsAhead(i);
            side.BgSprite.Value = Pictures.ScorePanel(colors[i], isOwn: i == 0 && !_result.IsNeutral);
            for (var j = 0; j < side.Bubbles.Length; j++)
            {
                side.Bubbles[j].Shown.Value = goal.Score <= 0 || j < Math.Max(goal.Score, scores[i]);
                side.Bubbles[j].Active.Value = scores[i] > j;
                side.Bubbles[j].Sprite.Value = Pictures.Point(colors[i]);
            }
        }
        _counting = Token.View.Host.StartRoutine(Count([.. scores.Select(static score => Math.Max(0, score))], count, stepSeconds));
    }

    private IEnumerator Count(int[] targets, Func<int, int, int, int> count, float stepSeconds)
    {
        var shown = new int[targets.Length];
        for (var step = 0; step == 0 || !shown.SequenceEqual(targets); step++)
        {
            if (step > 0)
                yield return Wait.Seconds(stepSeconds);
            for (var i = 0; i < shown.Length; i++)
                _model.Sides[i].ScoreText.Value = $"{shown[i] = count(shown[i], targets[i], step)}";
        }
    }

    private int GetRank(Player player) => _result.PlayerRankings.GetValueOrDefault(player.UID);

    private List<JOVScrollItemData> CreateRows(IEnumerable<Player> players, bool hasBonus = false) =>
    [
        .. players.Select(player => new ScoringResultUIPlayerScrollItemData
        {
            Look = _look,
            Nickname = Token.GetName(player),
            Rank = GetRank(player),
            Score = _result.PlayerScores.GetValueOrDefault(player.UID),
            WinBonusScore = hasBonus ? _result.PlayerWinBonusScores.GetValueOrDefault(player.UID) : 0,
            CharacterID = player.CharacterType,
            IsMe = Token.View.IsPlayedHere(player),
            ColorIndex = Token.GetColor(player),
            Counted = new ModeGoal(Core).Counted,
        }),
    ];
}
