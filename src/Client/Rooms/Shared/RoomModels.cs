using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Match;

namespace Kiv.Client.Rooms;

/// <summary>The parts of the screen that all rooms have besides the players: the mode, the map, the countdown and the quick menu.</summary>
public abstract class ProxyData_BaseMatchingRoom : ProxyData
{
    public readonly BoolField EnableModeInfo = new(), ActiveMapGroup = new(), EnableRemainedTime = new(), EnableWaitingUserMessage = new(),
        EnableGameStartMessage = new(), EnableEncyclopediaButton = new();
    public readonly StringField MajorMatchTypeLabel = new(), MatchTypeLabel = new(), MatchSummaryLabel = new(), MapNameLabel = new(),
        CountdownText = new(), LastSecondsText = new();
    public readonly SpriteField MatchModeSprite = new(), MapSprite = new(), TitleBackGroundSprite = new(), DividerSprite = new();
    public readonly ButtonField EncyclopediaButton = new();
    public readonly AnimatorField Beat = new();
    public readonly GameControlHolderField QuickMenuControl = new();

    public ProxyData_MatchingRoom_Custom_QuickMenu GetQuickSlotsProxy() => QuickMenuControl.GetProxyData<ProxyData_MatchingRoom_Custom_QuickMenu>()!;

    /// <summary>Finds the view with the players' places, which was loaded as the background of the main slot.</summary>
    public ProxyData_MatchingRoom_Scoring_CharacterSlot BindPlaces(UISlotType mainSlot)
    {
        var places = KivUIs.Instance.FindProxyBySlotType<ProxyData_MatchingRoom_Scoring_CharacterSlot>(KivUIs.Instance.GetBackgroundSlot(mainSlot)!.SlotType)!;
        KivUIs.Instance.UpdateProxyAndControls(places);
        places.TalkOrder = KivUIs.Instance.GetSlotFromAllBones(mainSlot)!.Row.StartSortingOrder - 1;
        places.FloorWidth = this is ProxyData_CustomMatchingRoom ? RoomLayout.BesideSettings : RoomLayout.FullWidth;
        return places;
    }

    public void ShowMode(GameMode mode)
    {
        var row = GameModesTable.GetTableRow((int)mode);
        EnableModeInfo.Value = true;
        MajorMatchTypeLabel.Value = MatchTypeLabel.Value = StringUtility.ToDisplayName((int)mode);
        MatchSummaryLabel.Value = row == null ? "" : I18N.Get(row.WinningRuleMsg);
        MatchModeSprite.Value = UIResourceWrapper.Load<Sprite>(row?.VersusMarkSpritePath) ?? UIResourceWrapper.Load<Sprite>(row?.WinningRuleIconPath);
    }

    public void ShowMap(int mapId)
    {
        (ActiveMapGroup.Value, MapSprite.Value) = (true, UIResourceWrapper.LoadMapSprite(mapId));
        MapNameLabel.Value = MapsTable.GetTableRow(mapId) is { } map ? I18N.Get(map.Name) : " ";
    }
}

public sealed class ProxyData_ScoringMatchingRoom : ProxyData_BaseMatchingRoom;

public sealed class ProxyData_CustomMatchingRoom : ProxyData_BaseMatchingRoom;

/// <summary>The background with the sea and the players' places. A room loads and arranges the places that its mode needs.</summary>
public sealed class ProxyData_MatchingRoom_Scoring_CharacterSlot : ProxyData
{
    public const int PlaceCount = MatchDataContainer.SlotCount, PartnerLevels = 5;

    [FieldCapacity(PlaceCount)] public readonly CommonProxySets.Slot[] CharacterSlotHolder = Populate<CommonProxySets.Slot>(PlaceCount);
    [FieldCapacity(PlaceCount)] public readonly ScoringPlayerSet[] CharacterBackgrounds = Populate<ScoringPlayerSet>(PlaceCount);
    [FieldCapacity(PlaceCount / 2)] public readonly PartnerPairSet[] PartnerEffects = Populate<PartnerPairSet>(PlaceCount / 2);
    public readonly SpriteField BgSprite = new();
    public readonly BoolField ActiveVersus = new();

    public SceneObject Floor = null!;
    public SceneObject[] Places = [], Pairs = [];

    public float FloorWidth { get; set; }

    /// <summary>
    /// The drawing order of speech bubbles. They are above the chat log and the top bar, and below anything that the player has opened in
    /// the room.
    /// </summary>
    public int TalkOrder { get; set; }

    public sealed class ScoringPlayerSet
    {
        public readonly SpriteField Background = new();
        public readonly BoolField ActiveClosedSign = new();
    }

    public sealed class PartnerPairSet
    {
        /// <summary>The hearts, one for each level of the partnership.</summary>
        [FieldCapacity(PartnerLevels)] public readonly BoolField[] Hearts = Populate<BoolField>(PartnerLevels);
    }
}
