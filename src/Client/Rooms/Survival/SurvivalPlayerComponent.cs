/*
 * Draws a survival room with two figures and a list. Init wraps the view's two holders as places
 * and must run before OnRefresh, which uses both by index. OnRefresh rebuilds the list and draws
 * the user at the first place and a team-mate at the second. After OnMatchStart, refreshes are
 * ignored and the figures jump. Sounds from emotes are collected and disposed with the component.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>Shows the player and their team-mate as characters, and all other players in a list. No room uses this at present.</summary>
public sealed class SurvivalPlayerComponent(ProxyData_SurvivalPlayers view) : BaseMatchingComponent
{
    private readonly CompositeDisposable _sounds = [];
    private PlayerPlace[] _places = [];
    private bool _hasStarted;

    public override void Init() => _places =
    [
        .. view.CharacterSlotHolder.Zip(view.CharacterBackgrounds,
            (slot, ring) => new PlayerPlace(slot.Holder.GetProxyData<ProxyData_GameControl_PlayerSlot>()!, ring.Background)),
    ];

    public override void OnRefresh(MatchDataContainer data)
    {
        if (_hasStarted)
            return;
        var players = data.Slots.Where(slot => !slot.IsEmptySlot()).OrderBy(slot => slot.Team).ToList();
        var colors = TeamColorHelper.CalculateTeamColors(data.Mode, players, data.PlayerIndex, isTreasureIsland: false).ColorsByUID;
        // A mode without a row in the table counts as having no teams, so the rows hide their team
        // frames.
        var hasTeams = GameModesTable.GetTableRow((int)data.Mode)?.TeamColorType == (int)ETeamColorType.kTeamSpecifiedColor;
        // The list holds all occupied slots in order of team, including the two players who also
        // stand as figures.
        view.PlayerList.Value = [.. players.Select(player => new SurvivalMatchingRoomPlayerScrollItemData(player, ColorOf(player), hasTeams))];
        Draw(_places[0], data.MySlot);
        // Takes the first other player of the user's team; further ones appear only in the list.
        // Without a slot of one's own, no team matches and both places are cleared.
        Draw(_places[1], players.Find(player => player.Team == data.MySlot?.Team && !data.IsMyIndex(player.SlotIndex)));

        int ColorOf(PlayerSlotData player) => colors?.GetValueOrDefault(player.UID) ?? 0;

        void Draw(PlayerPlace place, PlayerSlotData? player)
        {
            if (player == null)
            {
                place.Clear();
                return;
            }
            place.Show(player, ColorOf(player), isMine: false);
            place.Information.ShowName(player, data.Mode, ColorOf(player));
            place.Information.ShowSkills(player, data.Mode.IsSuperSkillBrought(), _ => false);
            place.Information.ActiveLeaderTag.Value = player.State.Leader;
            place.Information.ActiveQuickSlotRoot.Value = true;
        }
    }

    public override void OnMatchStart()
    {
        _hasStarted = true;
        foreach (var place in _places)
            place.Jump();
    }

    public override void OnDestory() => _sounds.Dispose();

    public void EmoteCharacterAnimation(string loginID, ChatActing acting)
    {
        // The empty text leaves only the acting. A player who isn't one of the two figures is
        // ignored.
        if (Array.Find(_places, place => place.Player?.OpenId == loginID)?.Say("", isTeamChat: false, isTeamMate: true, acting) is { } sound)
            _sounds.Add(sound);
    }
}

public sealed class ProxyData_SurvivalPlayers : ProxyData
{
    private const int Figures = 2;

    [FieldCapacity(Figures)] public readonly CommonProxySets.Slot[] CharacterSlotHolder = Populate<CommonProxySets.Slot>(Figures);

    [FieldCapacity(Figures)]
    public readonly ProxyData_MatchingRoom_Scoring_CharacterSlot.ScoringPlayerSet[] CharacterBackgrounds =
        Populate<ProxyData_MatchingRoom_Scoring_CharacterSlot.ScoringPlayerSet>(Figures);

    public readonly ItemDataListField PlayerList = new();
}
