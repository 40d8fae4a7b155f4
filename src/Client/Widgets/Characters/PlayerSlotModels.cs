/*
 * Declares the view models for a player's slot: a root with holders, the player's information, the
 * host's buttons and the chat bubbles. Most of it is plain state that other code fills. The chat
 * bubble model also acts: Hush empties its texts, and ShowAutoEmoji activates the model and raises
 * an event with the four arguments that EmojiBalloonController's handlers unpack. Arrays are
 * indexed by the enum named in their attribute, so the order of the enum values decides which
 * entry is meant.
 */
using Kiv.Tables.Match;

namespace Kiv.Client.Widgets;

/// <summary>The place of one player in a room or on a result screen.</summary>
public sealed class ProxyData_GameControl_PlayerSlot : ProxyData
{
    public readonly GameControlHolderField HolderDecorationSet = new(), HolderInfomationSet = new(), HolderCustomMatchSet = new(), HolderChatBubbleSet = new();
}

public sealed class ProxyData_GameControl_MatchPlayerSlot_InformationSet : ProxyData
{
    public readonly BoolField Active = new(), ActiveLeaderTag = new(), ActiveMeTag = new(), ActiveMeFrame = new(), ActiveMVPIcon = new(),
        LadderInfoActivation = new(), TierWithLadderRatingActivation = new(), ActiveReadyEffect = new(), LevelLabelActive = new(), ClubLabelActive = new(),
        ActiveQuickSlotRoot = new(), ActiveJumpEffect = new(), ActiveAwaySign = new(), ActiveCostumPointRoot = new(),
        ActiveLargeLetters = new();
    public readonly ButtonField ProfileButton = new();
    public readonly StringField LadderRating = new(), LevelLabel = new(), ClubLabel = new(), AwaySign = new();
    public readonly SpriteField TierWithLadderRating = new();
    /// <summary>
    /// There is one entry for each value of ENameSetType, each with its own Active, so the variants
    /// of the name can be switched independently.
    /// </summary>
    [FieldIndexer(typeof(ENameSetType))] public readonly NameSet[] NameSets = Populate<NameSet, ENameSetType>();
    [FieldIndexer(typeof(EGameItemSlotIndex))] public readonly GameItemSlotSet[] GameItemSlots = Populate<GameItemSlotSet, EGameItemSlotIndex>();
    [FieldIndexer(typeof(ECostumePointIndex))] public readonly CostumPointSet[] CostumePointSets = Populate<CostumPointSet, ECostumePointIndex>();

    /// <summary>
    /// The values are indexes into GameItemSlots: kSuperSkill is entry 0 and kGameItem2 is entry 2.
    /// Reordering them moves the contents to other slots.
    /// </summary>
    public enum EGameItemSlotIndex { kSuperSkill, kGameItem1, kGameItem2 }

    /// <summary>
    /// Indexes into CostumePointSets, so kTopIndex is entry 0 and kNormalIndex is entry 1.
    /// </summary>
    public enum ECostumePointIndex { kTopIndex, kNormalIndex }

    public sealed class NameSet
    {
        public readonly BoolField Active = new(), TierMarkActive = new();
        public readonly StringField Name = new(), Team = new();
        public readonly SpriteField TeamBg = new(), Tier = new();
    }

    /// <summary>
    /// One item slot. The marks are independent flags, so several can be on at once, and reusing a
    /// slot for another item means setting each of them again.
    /// </summary>
    public sealed class GameItemSlotSet
    {
        public readonly BoolField Active = new(), ActiveWarnningMask = new(), ActiveRotationSkill = new(), ActiveHotTime = new(), ActiveBanMark = new(),
            ActiveSkillLevel = new();
        public readonly StringField CountLabel = new(), SkillLevelLabel = new();
        public readonly SpriteField Image = new(), SkillLevelBgSprite = new();
    }

    public sealed class CostumPointSet
    {
        public readonly BoolField Active = new();
        public readonly StringField PointLabel = new();
    }
}

/// <summary>The buttons that the host of a custom match has for each slot.</summary>
public sealed class ProxyData_GameControl_MatchPlayerSlot_CustomSet : ProxyData
{
    public readonly BoolField Active = new();
    [FieldIndexer(typeof(EButtonTypes))] public readonly ButtonSet[] CustomMatchButton = Populate<ButtonSet, EButtonTypes>();

    /// <summary>
    /// Indexes into CustomMatchButton. kKick, for example, is entry 1, and its Active and Button
    /// belong together.
    /// </summary>
    public enum EButtonTypes { kInvite, kKick, kAISetting, kUpGradeAI, kDownGradeAI }

    public sealed class ButtonSet
    {
        public readonly BoolField Active = new();
        public readonly ButtonField Button = new();
    }
}

public sealed class ProxyData_GameControl_PlayerSlot_ChatBubbleSet : ProxyData
{
    public readonly BoolField Active = new();
    [FieldIndexer(typeof(EChatBubbleType))] public readonly ChatBubbleSet[] BubbleSet = Populate<ChatBubbleSet, EChatBubbleType>();

    /// <summary>The arguments are the direction, the character, the emoji or item, and whether to play the sound.</summary>
    public readonly EventField OnEventShowEmoticonAll = new(), OnEventShowEmoticonParty = new(), OnEventShowAutoEmoji = new();

    /// <summary>
    /// Indexes into BubbleSet. Hush goes through the whole array, so a type added here is emptied
    /// as well.
    /// </summary>
    public enum EChatBubbleType { kNormalChat, kPartyChat }

    /// <summary>Removes the texts of the last speaker when another player takes this place.</summary>
    public void Hush() => Array.ForEach(BubbleSet, static set => set.Bubble.SetText(""));

    /// <param name="itemId">Values below 1 show nothing.</param>
    public void ShowAutoEmoji(int itemId, EmojiBalloonController.BalloonDirection direction = EmojiBalloonController.BalloonDirection.kNoDirection)
    {
        // Returns before touching Active, so a missing item leaves the set as it was.
        if (itemId < 1)
            return;
        // Switched on before the event is raised, so that the set is already active when the
        // balloon pops. Nothing in this method switches it off again.
        Active.Value = true;
        // The handler for auto emojis ignores the character, hence the 0. The last argument asks
        // for the sound. The handler unboxes these values, so their types must stay an enum, an
        // int and a bool.
        OnEventShowAutoEmoji.Invoke(direction, 0, itemId, true);
    }

    public sealed class ChatBubbleSet
    {
        public readonly ChatBubbleField Bubble = new();
    }
}
