/*
 * Opens a list with one row for each slot of a finished match. Show decides once which columns fit
 * the match type and copies that choice into the item data, so that the header and the rows agree.
 * A row draws itself from its item and sends button presses to SocialActions. The Changed event of
 * SocialActions then refreshes the visible rows, which sets their buttons again. This subscription
 * begins in Show and ends in Unload.
 */
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Results;

/// <summary>Lists all players of the match with their results.</summary>
public sealed class PopupImplResultDetail() : PopupImpl<AllowBackBtn>(UISlotType.kScoreResult_DetailPopup)
{
    /// <summary>
    /// Ends the subscription made by the latest Show; null until then.
    /// </summary>
    private Action? _stopListening;

    public void Show(FinishedMatch match, SocialActions social, bool isTeam)
    {
        CloseIfOpen();
        var view = Open<ProxyData_ScoringModeResultDetailPopup>();
        // For these types a single score column replaces the pops, traps and rescues. A type that
        // is missing here shows the three counts.
        var showsScore = match.Room.MatchType.Value is ScoringMatchType.SMT_INDIV_EAT_DUMPLING or ScoringMatchType.SMT_TEAM_EAT_DUMPLING
            or ScoringMatchType.SMT_TEAM_MOVE_DUMPLING or ScoringMatchType.SMT_ZOMBIE;
        view.BoolColumnScore.Value = showsScore;
        view.BoolColumnKillCaptureSave.Value = !showsScore;
        // The score isn't always the number of pops. For example, pops count double in the last phase.
        var addsScore = !showsScore && match.Cast.Slots.Exists(slot => match.ResultOf(slot) is var result && result.mode_score > result.kills);
        view.BoolColumnExtraScore.Value = addsScore;
        view.HasDoublePops.Value = match.HasDoublePops;
        view.CloseButton.Value = Unload;
        // Without teams, the order is by survival ranking, and the player's own slot leads among
        // equals, because false sorts before true: (2, false) comes before (2, true).
        var slots = isTeam ? match.ByPlace : match.Cast.Slots.OrderBy(slot => (match.ResultOf(slot).survival_ranking, slot != match.Me));
        view.GameResults.Value =
        [
            .. slots.Select(slot => new GameResultDetailScrollItemData
            {
                Match = match, Social = social, Slot = slot, ShowsScore = showsScore, AddsScore = addsScore, IsTeam = isTeam,
            }),
        ];
        social.Changed += view.GameResults.RefreshVisibleItemViews;
        // The lambda keeps hold of this call's social and view, which Unload can't reach
        // otherwise. Removal works although the delegate is created anew, because delegates for
        // the same method on the same object are equal.
        _stopListening = () => social.Changed -= view.GameResults.RefreshVisibleItemViews;
    }

    /// <summary>
    /// The listener goes first, so that a later change in social no longer refreshes the list of a
    /// closed popup.
    /// </summary>
    public override void Unload()
    {
        _stopListening?.Invoke();
        base.Unload();
    }
}

public sealed class ProxyData_ScoringModeResultDetailPopup : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly ItemDataListField GameResults = new();
    public readonly BoolField BoolColumnKillCaptureSave = new(), BoolColumnScore = new(), BoolColumnExtraScore = new();

    /// <inheritdoc cref="FinishedMatch.HasDoublePops"/>
    public readonly BoolField HasDoublePops = new();
}

public sealed class GameResultDetailScrollItemData : JOVScrollItemData
{
    public required FinishedMatch Match { get; init; }
    public required PlayerSlotData Slot { get; init; }
    public required SocialActions Social { get; init; }
    public bool IsTeam { get; init; }
    public bool ShowsScore { get; init; }

    /// <summary>Whether the row shows the score beside the pops, traps and rescues.</summary>
    public bool AddsScore { get; init; }
}

public sealed class GameResultDetailScrollItem : JOVScrollItem<GameResultDetailScrollItemData>
{
    public Portrait Portrait = null!;
    public JOVText PlayerNameLabel = null!, ScoreLabel = null!, AchievementsLabel = null!;
    public JOVImage TeamMark = null!;
    public JOVImage[] Honors = new JOVImage[3];
    public SceneObject MVPObject = null!, MeObject = null!;
    public JOVButton FavoriteButton = null!, RequestFriendButton = null!, ReportButton = null!;

    private (JOVButton Button, ESentHistoryType Type)[] Buttons =>
        [(FavoriteButton, ESentHistoryType.kLike), (RequestFriendButton, ESentHistoryType.kRequestFriend), (ReportButton, ESentHistoryType.kReport)];

    public override void Init()
    {
        // The handlers read Data at the moment of the click, so they act for the slot that the row
        // holds then, not for the one it had when they were attached.
        foreach (var (button, type) in Buttons)
            button.Clicked += () => Data.Social.Send(Data.Slot, type);
    }

    protected override void Show(GameResultDetailScrollItemData data)
    {
        var match = data.Match;
        var slot = data.Slot;
        var result = data.Match.ResultOf(data.Slot);
        Portrait.Show(slot, match.ColorOf(slot));
        PlayerNameLabel.Text = slot.Name;
        (PlayerNameLabel.Color, PlayerNameLabel.OutlineColor) = Pictures.NameColors(ENicknameColorType.kTeamColor, match.ColorOf(slot));
        TeamMark.Sprite = Pictures.TeamSign(match.ColorOf(slot));
        // The bonus for winning counts only without teams: a mode_score of 12 with a
        // win_bonus_score of 3 gives 15, but 12 in a team match.
        var score = $"{result.mode_score + (data.IsTeam ? 0 : result.win_bonus_score)}";
        (ScoreLabel.Text, ScoreLabel.Object.ActiveSelf) = (score, data.AddsScore);
        AchievementsLabel.Text = data.ShowsScore ? score : $"{result.kills} / {result.captures} / {result.saves}";
        (MVPObject.ActiveSelf, MeObject.ActiveSelf) = (result.is_mvp, slot == match.Me);
        foreach (var (button, type) in Buttons)
        {
            // In the player's own row the buttons are visible but can't be pressed. In other rows
            // SocialActions decides both.
            button.Object.ActiveSelf = slot == match.Me || SocialActions.IsOffered(slot, type);
            button.Interactable = slot != match.Me && data.Social.IsOpen(slot, type);
        }
        var honors = match.HonorsOf(slot).ToList();
        // Places without an honour are hidden: with one honour, only place 0 stays visible.
        // Honours beyond the length of the array aren't shown.
        foreach (var (place, icon) in Honors.Index())
        {
            icon.Object.ActiveSelf = place < honors.Count;
            icon.Sprite = JOVResources.Load<Sprite>(honors.ElementAtOrDefault(place)?.IconPath);
        }
    }
}
