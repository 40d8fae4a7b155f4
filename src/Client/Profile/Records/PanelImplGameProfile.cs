/*
 * Fills the panel with the player's identity card, friend and fan counts, and tiers. Begin waits
 * for the game data, opens the view and binds the card before OnProfileChanged first shows it.
 * Later calls of OnProfileChanged refresh the card and the counts, but leave the tiers as Begin
 * set them.
 */
using Kiv.Client.Rankings;
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>Shows the player's identity, and their tier on each of the three ladders.</summary>
public sealed class PanelImplGameProfile() : ProfilePanelImplBase(UISlotType.kProfile_Panel_GameProfile)
{
    private static readonly RankingMode[] Ladders = [RankingMode.RM_LADDER_REVIVAL, RankingMode.RM_LADDER_SURVIVAL, RankingMode.RM_LADDER_CASUAL];

    /// <summary>
    /// Null until the game data have arrived and Begin has opened the view; OnProfileChanged relies
    /// on this to ignore earlier calls.
    /// </summary>
    private ProxyData_Profile_GameProfile? _view;

    public override void OnProfileChanged()
    {
        if (_view == null)
            return;
        _view.Card.Show(Window.Profile);
        _view.FriendsCount.Value = $"{Window.Profile.social_data.friend_count}";
        _view.FansCount.Value = $"{Window.Profile.social_data.fan_count}";
    }

    protected override void Begin() => WithGameData(play =>
    {
        _view = Open<ProxyData_Profile_GameProfile>();
        _view.Card.Bind(Window, Life);
        OnProfileChanged();
        // Zip pairs by position, so the first set shows Ladders[0], the revival ladder. A further
        // ladder needs a further set, or Zip drops it.
        foreach (var (set, mode) in _view.CurrentTierSets.Zip(Ladders))
        {
            // A player without a profile on this ladder gets the default tier, number 0.
            var tier = (int)(play.ladder_profiles.Find(ladder => ladder.ranking_mode == mode)?.ladder_tier ?? default);
            set.LadderMark.Value = UIResourceWrapper.LoadLadderSprite(tier);
            set.LadderName.Value = RankingModes.TierName(tier);
            set.ModeName.Value = ProfileLadderRecordItem.GetModeName(mode);
        }
    });
}

public sealed class ProxyData_Profile_GameProfile : ProxyData
{
    public readonly StringField FriendsCount = new(), FansCount = new();

    [FieldCapacity(3)]
    public readonly CurrentTierSet[] CurrentTierSets = Populate<CurrentTierSet>(3);
    public IdentityCard Card = null!;

    public sealed class CurrentTierSet
    {
        public readonly SpriteField LadderMark = new();
        public readonly StringField LadderName = new(), ModeName = new();
    }
}

/// <summary>A panel that consists of one list.</summary>
public sealed class ProxyData_Profile_List : ProxyData
{
    public readonly ItemDataListField Rows = new();
    public readonly BoolField IsEmpty = new();

    public void Show(IEnumerable<JOVScrollItemData> rows) => IsEmpty.Value = (Rows.Value = [.. rows]).Count == 0;
}
