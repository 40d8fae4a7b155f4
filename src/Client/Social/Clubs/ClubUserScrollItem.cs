/*
 * Shows a player as a row in the lists of members and applicants, and sorts those lists. Whoever
 * creates the data sets only the actions that suit the list, and Show hides the buttons of the
 * others. Sort orders the data in the list field, highest value first, and assigns the result as a
 * new list. It compares the same tier and points that the rows display.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Rankings;
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>
/// Names the value that Sort compares. The numbers also select a toggle in the members' panel, so
/// the order here must match the toggles.
/// </summary>
public enum EMemberSorting { kLadderRating, kClubPoint }

/// <summary>A member of a club, or a player who wants to join. Buttons without an action are hidden.</summary>
public sealed class ClubUserScrollItemData(PbSimpleUserProfile profile) : JOVScrollItemData
{
    public PbSimpleUserProfile Profile => profile;
    public override object? Subject => profile.openid;

    /// <summary>Whether the member leads the club; null in lists that show neither this nor points.</summary>
    public bool? IsMaster { get; init; }

    public bool ShowsStatus { get; init; }
    /// <summary>
    /// Unlike the actions, this is on unless a list turns it off.
    /// </summary>
    public bool OpensProfile { get; init; } = true;
    public Action<PbSimpleUserProfile>? ClickedAccept { get; init; }
    public Action<PbSimpleUserProfile>? ClickedRefuse { get; init; }
    public Action<PbSimpleUserProfile>? ClickedGotoWatch { get; init; }
    public Action<PbSimpleUserProfile>? ClickedKick { get; init; }
    public Action<PbSimpleUserProfile>? ClickedHandOver { get; init; }

    /// <summary>Sorts the list, or fills it with these rows in their order. Members with equal values keep their order.</summary>
    public static void Sort(ProxyData.ItemDataListField list, EMemberSorting sorting, IEnumerable<ClubUserScrollItemData>? rows = null) =>
        list.Value = [.. (rows ?? list.Value!.Cast<ClubUserScrollItemData>())
            .OrderByDescending(row => sorting == EMemberSorting.kClubPoint ? row.Profile.club_point : row.Profile.HighestTier())];
}

public sealed class ClubUserScrollItem : JOVScrollItem<ClubUserScrollItemData>
{
    public PlayerCard Card = null!;
    public JOVButton ProfileButton = null!, ButtonAccept = null!, ButtonDecline = null!, ButtonWatch = null!, ButtonKick = null!, ButtonDelegate = null!;
    public JOVText TextClubGrade = null!, TextClubPoint = null!, TextLadderTier = null!;
    public JOVImage ImageLadderBg = null!;
    public SceneObject Standing = null!, Crown = null!;

    /// <summary>
    /// The handlers read Data when clicked, so they stay valid when the row is given another
    /// player.
    /// </summary>
    public override void Init()
    {
        ProfileButton.Clicked += () => GameStageLobby.Instance.OpenProfile(Data.Profile.openid, Data.Profile.nickname);
        ButtonAccept.Clicked += () => Data.ClickedAccept?.Invoke(Data.Profile);
        ButtonDecline.Clicked += () => Data.ClickedRefuse?.Invoke(Data.Profile);
        ButtonWatch.Clicked += () => Data.ClickedGotoWatch?.Invoke(Data.Profile);
        ButtonKick.Clicked += () => Data.ClickedKick?.Invoke(Data.Profile);
        ButtonDelegate.Clicked += () => Data.ClickedHandOver?.Invoke(Data.Profile);
    }

    protected override void Show(ClubUserScrollItemData data)
    {
        // Takes the colour of the note from the player's status, whatever text the note gets
        // below.
        var (player, card) = (data.Profile, data.Profile.Card(data.ShowsStatus) with { NoteColor = data.Profile.status.GetColor() });
        // For an offline player the note becomes the time since the last logout. A timestamp of 0
        // counts as unknown, and the card then keeps its own note.
        Card.Show(card.Status == EPlayerStatus.kOffline && player.last_logout_ts > 0 ? card with { Note = PlayerCards.Age(player.last_logout_ts) } : card);
        var tier = player.HighestTier();
        (TextLadderTier.Text, ImageLadderBg.Color) = (RankingModes.TierName(tier), GraphicConstant.Instance.GetLadderBGColor(tier));
        // IsMaster has three cases: null hides the standing, false shows it without the crown, and
        // true shows both.
        Standing.ActiveSelf = data.IsMaster != null;
        Crown.ActiveSelf = data.IsMaster == true;
        TextClubPoint.Text = $"{player.club_point}";
        TextClubGrade.Text = I18N.Get(data.IsMaster == true ? "CLUB:WORD_CLUB_LEADER" : "CLUB:WORD_CLUB_MEMBER");
        ButtonAccept.Object.ActiveSelf = data.ClickedAccept != null;
        ButtonDecline.Object.ActiveSelf = data.ClickedRefuse != null;
        ButtonKick.Object.ActiveSelf = data.ClickedKick != null;
        ButtonDelegate.Object.ActiveSelf = data.ClickedHandOver != null;
        ProfileButton.Object.ActiveSelf = data.OpensProfile;
        // An action alone isn't enough here: players can't watch themselves, and the status must
        // allow watching. Both are judged from the loaded profile, so a later change shows only
        // after the row is drawn again.
        ButtonWatch.Object.ActiveSelf =
            data.ClickedGotoWatch != null && !DataManager.User.IsMe(player.openid) && player.status.CanBeWatched();
    }
}
