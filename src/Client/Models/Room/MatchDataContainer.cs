using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Models;

/// <summary>The client's copy of a room or match. Each join creates a new object, so don't store a reference to it.</summary>
public sealed class MatchDataContainer
{
    public const int SlotCount = 16;

    public MatchDataContainer() => Initialize();

    public string MatchId { get; set; } = "";
    public int MapId { get; set; }

    /// <summary>The path of the map's file.</summary>
    public string MapName { get; set; } = "";
    public byte[]? MapHash { get; set; }
    public uint GamePlayTime { get; set; }
    public GameMode Mode { get; set; }
    public ReactiveProperty<ScoringMatchType> MatchType { get; } = new();
    public GameType Type { get; set; }
    public bool ExitDuringGame { get; set; }

    /// <summary>The index of the player's slot, or -1 for an observer and outside a room.</summary>
    public int PlayerIndex { get; set; }
    public int LeaderIndex { get; set; }
    public int PlayerCount { get; set; }

    /// <summary>The slots in the order of their index, which is also the player's UID.</summary>
    public PlayerSlotDatas Slots { get; private set; } = [];

    /// <summary>The keys are slot indexes. The value is null for an open slot.</summary>
    public Dictionary<int, PlayerSlotData?> IndexTypeSlots { get; } = [];
    public PlayerSlotData ObserverSlot { get; private set; } = new();
    public GamePlayConfig? Config { get; set; }
    public bool KickOut { get; set; }
    public bool IsAIPlayCountSpecified { get; set; }
    public int AIPlayCount { get; set; }
    public List<HottimeBoost> HotTimeBoosters { get; set; } = [];
    public RotationSkillInfo? RotationSkillInfo { get; set; }
    public List<HottimeBuffInfo.FreePass> HotTimeFreePasses { get; set; } = [];

    /// <summary>The slots by their place on the screen. Each sorting notifies the subscribers once.</summary>
    public ReactiveDictionary<int, PlayerSlotData?> PlaceIndexSortedSlots { get; } = new();
    public int MyPlayerPlaceIndex { get; private set; }

    /// <summary>Becomes true with each sorting. Rooms set it to false after they have redrawn the slots.</summary>
    public bool IsChangedPlaceIndexSortedSlots { get; private set; }

    /// <summary>Null until the player has completely joined.</summary>
    public IReadOnlyList<SCMatchRoomJoinComplete.PartnerJoinedEffect>? PartnerInfo { get; set; }

    public PlayerSlotData? MySlot => IsMeObserver ? ObserverSlot : GetSlot(PlayerIndex);

    public bool IsMeObserver => PlayerIndex < 0;

    /// <summary>Whether all other players are computer players, so that nobody waits for anybody.</summary>
    public bool IsForOne => Slots.TrueForAll(slot => slot == MySlot || slot.IsEmptySlot() || slot.IsComputer);

    /// <summary>An observer has the same rights as the leader.</summary>
    public bool IsMyPlayerLeader => IsMeObserver || PlayerIndex == LeaderIndex;

    /// <summary>The number of places that the room's owner has closed.</summary>
    public int ClosedCount => Slots.Take(Mode.PlayerCount()).Count(static slot => slot.IsEmptySlot() && slot.State.Locked);

    public bool IsFull => PlayerCount + ClosedCount >= Mode.PlayerCount();

    public bool HasLeader => IsMyPlayerLeader;

    public bool IsValidObserverData => ObserverSlot is { Team: -1, OpenId.Length: > 0 };

    public bool IsMyIndex(int index) => index == PlayerIndex;

    public bool IsObserver(string? openId) => IsValidObserverData && ObserverSlot.OpenId == openId;

    /// <summary>Returns null and writes to the log if no room has such an index.</summary>
    public PlayerSlotData? GetSlot(long index)
    {
        if (index >= 0 && index < Slots.Count)
            return Slots[(int)index];
        Debug.LogWarning($"Slot {index} of room \"{MatchId}\" doesn't exist; rooms have slots 0 to {Slots.Count - 1}");
        return null;
    }

    public PlayerSlotData? GetPlayerSlotDataFromPlaceIndex(int placeIndex) => PlaceIndexSortedSlots.GetValueOrDefault(placeIndex);

    public void Initialize()
    {
        Slots = PlayerSlotData.CreateList(SlotCount);
        ObserverSlot = new PlayerSlotData();
        Type = GameType.GT_NORMAL;
        Clear();
    }

    /// <summary>Clears everything except the slot objects and the type.</summary>
    public void Clear()
    {
        Mode = GameMode.GM_STANDARD;
        MatchType.Value = ScoringMatchType.SMT_INVALID;
        Config = null;
        MatchId = "";
        MapId = 0;
        MapName = "";
        MapHash = null;
        GamePlayTime = 0;
        PlayerIndex = -1;
        LeaderIndex = -1;
        PlayerCount = 0;
        AIPlayCount = 0;
        KickOut = ExitDuringGame = IsAIPlayCountSpecified = false;
        (HotTimeBoosters, HotTimeFreePasses, RotationSkillInfo) = ([], [], null);
        Slots.ForEach(slot => slot.Clear());
        ObserverSlot.Clear();
        IndexTypeSlots.Clear();
        PlaceIndexSortedSlots.Clear();
    }

    /// <summary>Returns a snapshot with copies of the slots. They aren't sorted by place.</summary>
    public MatchDataContainer Copy()
    {
        var copy = new MatchDataContainer
        {
            Mode = Mode,
            Type = Type,
            MatchType = { Value = MatchType.Value },
            MatchId = MatchId,
            MapId = MapId,
            MapHash = MapHash,
            MapName = MapName,
            GamePlayTime = GamePlayTime,
            PlayerIndex = PlayerIndex,
            LeaderIndex = LeaderIndex,
            PlayerCount = PlayerCount,
            Config = Config?.Copy() ?? new GamePlayConfig(),
            KickOut = KickOut,
            ExitDuringGame = ExitDuringGame,
            IsAIPlayCountSpecified = IsAIPlayCountSpecified,
            AIPlayCount = AIPlayCount,
            HotTimeBoosters = HotTimeBoosters,
            RotationSkillInfo = RotationSkillInfo,
            HotTimeFreePasses = HotTimeFreePasses,
        };
        foreach (var (target, source) in copy.Slots.Zip(Slots))
            target.Copy(source);
        copy.ObserverSlot.Copy(ObserverSlot);
        foreach (var (index, slot) in IndexTypeSlots)
            copy.IndexTypeSlots[index] = slot == null ? null : copy.Slots[slot.SlotIndex];
        return copy;
    }

    public void SortedPlayerSlotByPlacedIndex()
    {
        var places = PlaceIndexHelper.SortSlotsForGameMode(Mode, Slots, PlayerIndex, out var myPlace, PartnerInfo);
        (MyPlayerPlaceIndex, IsChangedPlaceIndexSortedSlots) = (myPlace, true);
        PlaceIndexSortedSlots.ReplaceAll(places);
    }

    public void ResetChangedPlaceIndexSortedSlots() => IsChangedPlaceIndexSortedSlots = false;
}
