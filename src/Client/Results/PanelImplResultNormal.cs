/*
 * Fills the result screen for two sides and holds it until OK is pressed. Present splits the
 * players by the primary player's team, finds a medal for each side and passes both to ShowTeam,
 * which seats the players and calls ShowScores for their numbers and honour icons. OpenView has to
 * come first, because the base class keeps that view and Announce, StartRewardRoutine and
 * OfferReplay write to it.
 */
using System.Collections;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The result of a match between two small teams. It shows their medals, and each player's pops, traps and rescues, or the pearls or flags.
/// </summary>
public sealed class PanelImplResultNormal(FinishedMatch match, Component owner) : PanelImplResult(UISlotType.kScoreResult_Main, match, owner)
{
    private readonly PopupImplHonor _honors = new();

    /// <summary>
    /// In these modes a player's row shows only mode_score; in the others it shows pops, traps and
    /// rescues.
    /// </summary>
    private bool CountsModeScore => Match.Type is EResultType.kDumpling or EResultType.kCustomDumpling or EResultType.kFlag or EResultType.kCustomFlag;

    /// <summary>Whether the pops don't add up to the team's score, because some of them counted double. Then each player's points are shown too.</summary>
    private bool AddsScore => !CountsModeScore && Match.HasDoublePops;

    public override IEnumerator Present()
    {
        var view = OpenView<ProxyData_Result>();
        // Unload clears Held, so an open honour popup closes together with the panel.
        Held.Add(Disposable.Create(_honors.CloseIfOpen));
        // False sorts before true and the sort is stable, so the user comes first and the rest
        // stay in order of place. A side without players gives an empty array below, not an error.
        var sides = Match.ByPlace.OrderBy(slot => slot != Match.Me).ToLookup(slot => slot.Team == Match.Primary.Team);
        // A player sees the medal of their own result category; someone who only watched sees the
        // one worked out for the whole primary side.
        var own = Match.Me is { } me ? ResultMedal.Of(Match.ResultOf(me).result_category) : Match.MedalOf([.. sides[true]]);
        var other = Match.MedalOf([.. sides[false]]);
        ShowTeam(view.TeamSets[0], [.. sides[true]], own);
        // If the other side's medal says that it quit, it gets the opposite of the own medal
        // instead.
        ShowTeam(view.TeamSets[1], [.. sides[false]], other.HasQuit ? ResultMedal.Of(own.Opposite) : other);
        view.HasDoublePops.Value = AddsScore;
        // This reads ActiveWinBackground, so it must follow both ShowTeam calls. Without a winning
        // side there is nothing to explain.
        if (Match.IsTieBroken && view.TeamSets.Any(static team => team.ActiveWinBackground))
        {
            (view.HasExplanation.Value, view.Explanation.Value) = (true, ModeGoal.GetTieBreak(Match.CountsLives));
            // "Ahead" and "behind" would contradict the equal scores.
            foreach (var team in view.TeamSets)
                team.MedalName.Value = "";
        }
        var outcome = Match.OutcomeOf(Match.Primary);
        view.Title.Value = Match.Me == null ? I18N.Get("RESULT:WORD_WATCHED") : WordFor(outcome);
        view.ActiveTitleTeamScore.Value = Match.Room.Type != GameType.GT_CLASSIC;
        Announce(outcome);
        // After a rehearsal neither the rewards nor a reason for their absence is filled in.
        if (!Match.IsRehearsal)
            StartRewardRoutine();
        OfferReplay();
        yield return WaitForOkay();
    }

    private void ShowTeam(ProxyData_Result.TeamSet team, PlayerSlotData[] slots, ResultMedal medal)
    {
        team.Medal.Value = medal.Sprite;
        team.MedalName.Value = I18N.Get(medal.Key);
        team.ActiveWinBackground.Value = medal.IsWin;
        // An empty side has no slot to take a team from, so it asks for team -1 and takes its
        // colour from the cast.
        team.TeamKillScore.Value = $"{Match.ScoreOfTeam(slots.FirstOrDefault()?.Team ?? -1)}";
        var color = slots.Length > 0 ? Match.ColorOf(slots[0]) : Match.Cast.Colors.AnyOtherTeamColor;
        team.TeamLabel.ColorValue = Pictures.TeamColor(color);
        team.TeamKillScore.ColorValue = Pictures.TotalColor(color);
        // Zip stops at the shorter list, so at most two players per side are seated.
        foreach (var (slot, set) in slots.Zip(team.ResultSets))
        {
            // If a player gave up, they still get their team's outcome.
            Seat(slot, set.Place, Match.OutcomeOf(slot) != EGameResultType.kRetire ? null : Match.FateOf(slot.Team));
            ShowScores(set, slot);
            // In a custom match only following is offered. The user, open computer players and
            // rehearsals get no requests.
            if (slot != Match.Me && !slot.IsExplicitAI && !Match.IsRehearsal)
                Social.Offer(slot, set.Place.Requests, isFollowOnly: Match.IsCustom);
        }
    }

    private void ShowScores(ProxyData_Result.ResultSet set, PlayerSlotData slot)
    {
        var result = Match.ResultOf(slot);
        (string Name, uint Count)[] scores =
        [
            ("RESULT:WORD_SCORE", result.mode_score), ("RESULT:WORD_POPS", result.kills), ("RESULT:WORD_TRAPS", result.captures),
            ("RESULT:WORD_RESCUES", result.saves),
        ];
        // The slices pick the rows: [..1] is the score alone, [1..] is pops, traps and rescues,
        // and the full list has all four. They fill from the first row on, and rows beyond the
        // list are not switched on.
        foreach (var (shown, (name, count)) in set.Scores.Zip(CountsModeScore ? scores[..1] : AddsScore ? scores : scores[1..]))
            (shown.Active.Value, shown.Name.Value, shown.Count.Value) = (true, I18N.Get(name), $"{count}");
        set.Portrait.Show(slot, Match.ColorOf(slot));
        // The first three categories have one icon each, for the last honour earned.
        foreach (var (icon, honor) in set.HonorIcons.Zip(Match.HonorsOf(slot).Where(static honor => honor.Category is >= 1 and <= 3)
            .GroupBy(static honor => honor.Category, static (_, honors) => honors.Last())))
        {
            icon.Show(honor);
            icon.Button.Value = _honors.Present;
        }
    }
}

public sealed class ProxyData_Result : ProxyData_BaseResult
{
    /// <summary>The player's own team, then the other team.</summary>
    [FieldCapacity(2)] public readonly TeamSet[] TeamSets = Populate<TeamSet>(2);

    public readonly StringField Title = new();

    /// <summary>What has decided between equal scores.</summary>
    public readonly StringField Explanation = new();

    public readonly BoolField ActiveTitleTeamScore = new(), HasExplanation = new();

    /// <inheritdoc cref="FinishedMatch.HasDoublePops"/>
    public readonly BoolField HasDoublePops = new();

    public sealed class TeamSet
    {
        [FieldCapacity(2)] public readonly ResultSet[] ResultSets = Populate<ResultSet>(2);
        public readonly SpriteField TeamLabel = new(), Medal = new();
        public readonly StringField TeamKillScore = new(), MedalName = new();
        public readonly BoolField ActiveWinBackground = new();
    }

    public sealed class ResultSet
    {
        /// <summary>
        /// Icons fill in the order in which the categories first appear, so a player with honours
        /// of category 2 only uses the first icon.
        /// </summary>
        [FieldCapacity(3)] public readonly ScoreReport.Honor[] HonorIcons = Populate<ScoreReport.Honor>(3);

        public readonly ResultPlace Place = new();
        /// <summary>
        /// Four is the longest list that ShowScores makes.
        /// </summary>
        [FieldCapacity(4)] public readonly Score[] Scores = Populate<Score>(4);
        public Portrait Portrait = null!;
    }

    public sealed class Score
    {
        public readonly BoolField Active = new();
        public readonly StringField Name = new(), Count = new();
    }
}
