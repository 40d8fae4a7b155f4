namespace Kiv.Client.Models;

public struct StSlotState
{
    /// <summary>Whether this client controls the slot's computer player.</summary>
    public bool IsAIMine;

    /// <summary>0 in an empty slot.</summary>
    public MatchSlotUserType PlayerType;
    public CustomAiMode AIDifficulty;

    /// <summary>True if nobody sits in this slot.</summary>
    public bool Available;
    public bool Detached;

    /// <summary>The player hasn't come back from the room's match.</summary>
    public bool Playing;
    public bool Ready;
    public bool Leader;
    public bool Locked;

    public readonly bool IsAI => PlayerType is MatchSlotUserType.MUT_FAKE or MatchSlotUserType.MUT_AI;
}

public struct StSlotSkill
{
    public int SuperSkill;
    public int SuperSkillLevel;
    public int Slot1;
    public int Slot1Count;
    public int Slot2;
    public int Slot2Count;
}

/// <summary>The look of a slot's character. A change replaces the lists instead of editing them, so copies keep the old look.</summary>
public struct StSlotCharacter()
{
    public int Id;
    public List<int> Parts = [];
    public List<int> Balloons = [];
    public int? PetID;

    /// <summary>0 means the character's own colour.</summary>
    public int ColorID;

    /// <summary>Returns the item in one of the four emoji slots. A value below 1 means none.</summary>
    public readonly int GetAutoEmoji(SlotType slot) => Parts.ElementAtOrDefault((int)slot - 1);

    public sealed class ComparerExceptPet : IEqualityComparer<StSlotCharacter>
    {
        public static readonly ComparerExceptPet Default = new();

        public bool Equals(StSlotCharacter x, StSlotCharacter y) => x.Id == y.Id && x.ColorID == y.ColorID
            && (x.Parts ?? []).SequenceEqual(y.Parts ?? []) && (x.Balloons ?? []).SequenceEqual(y.Balloons ?? []);

        public int GetHashCode(StSlotCharacter x) => (x.Parts ?? []).Concat(x.Balloons ?? []).Aggregate(x.Id ^ x.ColorID, (hash, id) => hash ^ id);
    }

    public sealed class EqualityComparer : IEqualityComparer<StSlotCharacter>
    {
        public static readonly EqualityComparer Default = new();

        public bool Equals(StSlotCharacter x, StSlotCharacter y) => x.PetID == y.PetID && ComparerExceptPet.Default.Equals(x, y);

        public int GetHashCode(StSlotCharacter x) => ComparerExceptPet.Default.GetHashCode(x) ^ (x.PetID ?? 0);
    }
}

/// <summary>The settings of a computer player in a custom room.</summary>
public sealed record AIData
{
    public int SlotIndex { get; init; }
    public int CharacterID { get; set; }
    public CustomAiMode DifficultyMode { get; set; }
    public int TeamIndex { get; set; }
    public InventoryData.EquipSkills Skill { get; init; } = new();

    public CSMatchChangeAi CreateRequest() =>
        new() { slot_index = SlotIndex, character_id = (uint)CharacterID, ai_mode = DifficultyMode, team = TeamIndex, skills = Skill.ToMessage() };
}
