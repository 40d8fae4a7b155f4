/*
 * Fills the fields of a player's result panel from a FinishedMatch. Callers pick one of three
 * entry points: ShowForResult for the primary player, ShowForSurvival for a given slot in a
 * survival match, and ShowForMvp for the best player. They all go through the private Show, which
 * writes the score, counts and honours. The first two then call ShowPlace for the rank. Later
 * assignments override what the helpers wrote, so the order of the calls matters.
 */
using Kiv.Client.Rankings;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Results;

/// <summary>A player's results in the match: <c>use UI/Results/Parts/report</c>.</summary>
public sealed class ScoreReport
{
    private const int HonorCapacity = 3;

    public readonly BoolField RankActive = new(), OnPodium = new(), ScoreActive = new(), GameInfoActive = new(), TimeBonusActive = new();

    /// <inheritdoc cref="FinishedMatch.HasDoublePops"/>
    public readonly BoolField HasDoublePops = new();

    public readonly StringField Rank = new(), ScoreLabel = new(), Kills = new(), Captures = new(), Saves = new();
    public readonly StringField TimeBonus = new();
    public readonly SpriteField ScoreSprite = new();
    /// <summary>
    /// The array is written out by hand, so its three entries must be changed together with
    /// HonorCapacity.
    /// </summary>
    [FieldCapacity(HonorCapacity)] public readonly Honor[] Honors = [new(), new(), new()];

    public void ShowForResult(FinishedMatch match, bool isTeam)
    {
        var style = (EGameScoringStyle)match.Mode.ScoringStyle;
        var result = match.ResultOf(match.Primary);
        var isRanked = style == EGameScoringStyle.kRankBased;
        // A team's figure leaves out the personal win bonus: with a mode score of 30 and a bonus
        // of 10, a team shows 30 and a single player 40. Only a single player in the zombie style
        // goes without honours.
        Show(match, match.Primary, result.mode_score + (isTeam ? 0 : result.win_bonus_score), isTeam || style != EGameScoringStyle.kZombie);
        ScoreActive.Value = !isRanked;
        TimeBonusActive.Value = !isTeam && result.time_bonus_percent > 0;
        TimeBonus.Value = I18N.Format("ZOMBIE:WORD_TIME_BONUS", $"{result.time_bonus_percent}%");
        HasDoublePops.Value = match.HasDoublePops;
        ShowPlace(match, match.Primary);
        // This narrows what ShowPlace has decided, so it must come after it. A player without a
        // valid place stays without a rank even in a rank-based mode.
        RankActive.Value &= isRanked || (!isTeam && style is EGameScoringStyle.kAteManduCount or EGameScoringStyle.kZombie);
    }

    public void ShowForSurvival(FinishedMatch match, PlayerSlotData slot)
    {
        Show(match, slot, 0, hasHonors: true);
        ShowPlace(match, slot);
        // Replaces the worded place from ShowPlace with the bare number.
        Rank.Value = $"{match.ResultOf(slot).survival_ranking}";
    }

    /// <summary>Shows the player's score in scoring modes. Otherwise shows pops, traps and rescues. The honours have a place of their own.</summary>
    public void ShowForMvp(FinishedMatch match, PlayerSlotData slot)
    {
        var result = match.ResultOf(slot);
        Show(match, slot, result.mode_score + result.win_bonus_score, hasHonors: false);
        ScoreActive.Value = match.Room.Mode.IsScoring() && (EGameScoringMVPStyle)match.Mode.ScoringMVPStyle != EGameScoringMVPStyle.kBasic;
        // Overrides the false that Show set through hasHonors, so that either the score or the
        // counts are visible, not both.
        GameInfoActive.Value = !ScoreActive;
    }

    /// <summary>Shows the player's place. A player who left early has none, nor has one whose team still plays.</summary>
    private void ShowPlace(FinishedMatch match, PlayerSlotData slot)
    {
        var place = match.ResultOf(slot).survival_ranking;
        // A place of 0 or less counts as no place. The team's outcome is checked as well, because
        // it can be undecided while this player already has a place.
        RankActive.Value = place > 0 && match.OutcomeOf(slot) != EGameResultType.kRetire
            && match.OutcomeOf(match.TeamOf(slot)) != EGameResultType.kUndecided;
        OnPodium.Value = place <= PlaceMark.MAX_PODIUM_RANKERS;
        Rank.Value = I18N.Format("COMMON:WORD_RESULT_ORDER", place);
    }

    private void Show(FinishedMatch match, PlayerSlotData slot, long score, bool hasHonors)
    {
        var result = match.ResultOf(slot);
        ScoreLabel.Value = $"{score}";
        ScoreSprite.Value = JOVResources.Load<Sprite>(match.Mode.WinningRuleIconPath);
        GameInfoActive.Value = hasHonors;
        Kills.Value = $"{result.kills}";
        Captures.Value = $"{result.captures}";
        Saves.Value = $"{result.saves}";
        ShowHonors(hasHonors ? match.HonorsOf(slot) : []);
    }

    private void ShowHonors(IEnumerable<HonorTable.HonorData> honors)
    {
        // Zip stops at the shorter side, so honours beyond the capacity are dropped, and an empty
        // list touches no slot.
        foreach (var (shown, honor) in Honors.Zip(honors))
            shown.Show(honor);
    }

    public sealed class Honor
    {
        public readonly BoolField Active = new();
        public readonly SpriteField Sprite = new();

        /// <summary>Explains the honour in a tooltip.</summary>
        public readonly ButtonField Button = new();

        public void Show(HonorTable.HonorData honor)
        {
            (Active.Value, Sprite.Value) = (true, JOVResources.Load<Sprite>(honor.IconPath));
            // The sprite and the texts are looked up when the button is held, not when the honour
            // is shown.
            Button.OnPointerHold = () => SharedTooltip.OpenContentsTooltip(Sprite.Value, I18N.Get(honor.NameKey), I18N.Get(honor.DescriptionKey));
            Button.OnPointerRelease = SharedTooltip.CloseTooltip;
        }
    }
}
