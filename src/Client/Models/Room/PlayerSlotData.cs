/*
 * Holds what is known about one seat and fills it from protocol messages, from another slot, or
 * with the values of an empty seat. Two messages work together: a MatchSlot describes the player
 * and calls the helpers for character, pet, skills and profile, while a MatchSlotState sets
 * State.Available, which decides whether the seat counts as empty. A slot filled only from a
 * MatchSlot after Clear therefore still counts as empty. Clear and Copy leave SlotIndex alone, so
 * a slot keeps its position while players come and go.
 */
using System.Diagnostics.CodeAnalysis;

namespace Kiv.Client.Models;

/// <summary>One seat of a room, match or replay, and the player in it.</summary>
public sealed class PlayerSlotData
{
    public int SlotIndex;

    /// <summary>
    /// The player's id in the match. It is -1 in a cleared slot, and equals the slot index once the room has numbered its slots.
    /// </summary>
    public int UID;
    public int LadderTier;
    public int LadderRating;
    public int UserLevel;
    public string Nickname = "";

    /// <summary>The club's name in square brackets, or null for a player without a club.</summary>
    public string? ClubName;

    /// <summary>Negative for an observer.</summary>
    public int Team;
    public StSlotState State;
    public StSlotCharacter Character = new();
    public StSlotSkill Skill;
    public Dictionary<int, int> SuperSkillLevelMap = [];

    /// <summary>The player's login id.</summary>
    public string PlatformId = "";
    public string PlatformNickname = "";
    public string PlatformPicture = "";
    public string UploadedPicture = "";
    public int ProfileImageIndex;
    public int ProfileBorderIndex;
    public bool IsParty;
    public bool IsPartyLeader;
    /// <summary>
    /// Raised when a MatchSlot brings a different character id, but not when only the colour or
    /// parts change. A later MatchSlot doesn't lower it; Clear does.
    /// </summary>
    public bool IsNeedLoadCharacter;
    public int CostumePoint;

    /// <summary>
    /// The field initialisers alone would leave Available false and UID 0, which looks like a
    /// player in slot 0.
    /// </summary>
    public PlayerSlotData() => Clear();

    /// <summary>True for a computer player that is presented as a person.</summary>
    public bool IsFakeUser => State.PlayerType == MatchSlotUserType.MUT_FAKE;

    public bool IsExplicitAI => State.PlayerType == MatchSlotUserType.MUT_AI;

    /// <summary>True for a computer player that players can recognise as one.</summary>
    public bool IsComputer => IsExplicitAI || ComputerAccount.Is(OpenId);

    public string OpenId => PlatformId;

    /// <summary>The name of a computer player may be the key of a text.</summary>
    public string Name => IsExplicitAI && I18NAllTable.GetTableRow(Nickname) != null ? I18N.Get(Nickname) : Nickname;

    public static PlayerSlotDatas CreateList(int maxSlot) => [.. Enumerable.Range(0, maxSlot).Select(index => new PlayerSlotData { SlotIndex = index })];

    public void Clear()
    {
        // The new struct resets Locked, Ready, Leader and the other flags at once. The difficulty
        // is carried over, because a later MatchSlot may come without one.
        State = new StSlotState { Available = true, AIDifficulty = State.AIDifficulty };
        UID = UserLevel = -1;
        // Team 0 is also a real team, so recognise an empty slot with IsEmptySlot and not by its
        // team.
        LadderTier = LadderRating = Team = CostumePoint = ProfileImageIndex = ProfileBorderIndex = 0;
        Nickname = PlatformId = PlatformNickname = PlatformPicture = UploadedPicture = "";
        IsNeedLoadCharacter = IsParty = IsPartyLeader = false;
        ClearCharacter();
        ClearSkill();
        SuperSkillLevelMap.Clear();
    }

    public void ClearCharacter() => (Character.Id, Character.Parts) = (-1, []);

    public void ClearSkill() => Skill = default;

    /// <summary>
    /// Null changes nothing. The difficulty and the two party flags are optional: if the message
    /// lacks them, the slot keeps its earlier values.
    /// </summary>
    public void Set(MatchSlot? info)
    {
        if (info == null)
            return;
        // Must run before SetCharacter overwrites the old id. Going from character 12 to 15 sets
        // the flag, and a second message with 15 leaves it set.
        IsNeedLoadCharacter |= Character.Id != info.character_id;
        (State.PlayerType, State.Leader) = (info.type, info.leader);
        if (info.ShouldSerializeai_level_of_difficulty())
            State.AIDifficulty = info.ai_level_of_difficulty;
        (UID, Team) = (info.uid, info.team);
        SetCharacter((int)info.character_id, info.char_color, info.parts, info.bubbles);
        SetPet(info.pet_id);
        // The levels are replaced as a whole, and the last grade wins if an id occurs twice. The
        // map and the player type must both be set before the call for info.skills, because
        // GetSkillLevel reads the map and falls back to 1 for computer players and 0 for others.
        SuperSkillLevelMap.Clear();
        foreach (var skill in info.skill_piece_info)
            SuperSkillLevelMap[skill.skill_id] = skill.skill_grade;
        Set(info.skills);
        SetProfile(info);
        if (info.ShouldSerializeis_party())
            IsParty = info.is_party;
        if (info.ShouldSerializeis_leader())
            IsPartyLeader = info.is_leader;
    }

    /// <summary>
    /// Unlike the other two overloads, this one treats null as "no skills" and clears them.
    /// </summary>
    public void Set(PbSkill? info)
    {
        if (info == null)
        {
            ClearSkill();
            return;
        }
        Skill.SuperSkill = info.super_skill;
        Skill.SuperSkillLevel = GetSkillLevel(info.super_skill);
        Skill.Slot1 = info.skills.ElementAtOrDefault(0);
        Skill.Slot2 = info.skills.ElementAtOrDefault(1);
        // With the counts [3] the two slots get 3 and 0. With an empty list the earlier counts
        // stay.
        if (info.skill_counts.Count > 0)
        {
            Skill.Slot1Count = (int)info.skill_counts[0];
            Skill.Slot2Count = (int)info.skill_counts.ElementAtOrDefault(1);
        }
    }

    public void Set(MatchSlotState? info)
    {
        if (info != null)
        {
            State.Available = info.available;
            State.Detached = info.detached;
            State.Playing = info.playing;
            State.Locked = info.locked;
            State.Ready = info.ready;
        }
    }

    public void SetCharacter(int id, int colorID, IEnumerable<int> parts, IEnumerable<int> balloons)
    {
        Character.Id = id;
        Character.ColorID = colorID;
        Character.Parts = [.. parts];
        Character.Balloons = [.. balloons];
    }

    /// <param name="petID">0 means no pet.</param>
    public void SetPet(long petID) => Character.PetID = petID == 0 ? null : (int)petID;

    /// <summary>Computer players have every skill at level 1.</summary>
    public int GetSkillLevel(int skillId) => SuperSkillLevelMap.GetValueOrDefault(skillId, State.IsAI ? 1 : 0);

    /// <summary>Copies everything except the slot index.</summary>
    public void Copy(PlayerSlotData? info)
    {
        if (info == null)
        {
            Clear();
            return;
        }
        State = info.State;
        Skill = info.Skill;
        Team = info.Team;
        UID = info.UID;
        // Assigning the struct alone would share its lists between both slots. State and Skill
        // contain only plain values, so assignment is enough for them.
        Character = info.Character with { Parts = [.. info.Character.Parts], Balloons = [.. info.Character.Balloons] };
        // Clear and Set empty this map in place, so a shared map would lose the other slot's
        // levels too.
        SuperSkillLevelMap = new(info.SuperSkillLevelMap);
        LadderTier = info.LadderTier;
        LadderRating = info.LadderRating;
        UserLevel = info.UserLevel;
        CostumePoint = info.CostumePoint;
        Nickname = info.Nickname;
        ClubName = info.ClubName;
        PlatformId = info.PlatformId;
        PlatformNickname = info.PlatformNickname;
        (PlatformPicture, UploadedPicture) = (info.PlatformPicture, info.UploadedPicture);
        ProfileImageIndex = info.ProfileImageIndex;
        ProfileBorderIndex = info.ProfileBorderIndex;
        IsParty = info.IsParty;
        IsPartyLeader = info.IsPartyLeader;
        IsNeedLoadCharacter = info.IsNeedLoadCharacter;
    }

    /// <summary>Returns null unless a computer player sits in this slot.</summary>
    public AIData? CreateAIData() => State.Available || !State.IsAI ? null : new AIData
    {
        SlotIndex = SlotIndex,
        CharacterID = Character.Id,
        DifficultyMode = State.AIDifficulty,
        TeamIndex = Team,
        Skill = new() { SuperSkill = Skill.SuperSkill, BasicSkill1 = Skill.Slot1, BasicSkill2 = Skill.Slot2 },
    };

    /// <summary>
    /// Missing texts become "", as these fields aren't nullable. Only ClubName turns an empty text
    /// into null.
    /// </summary>
    private void SetProfile(MatchSlot info)
    {
        LadderTier = info.ladder_tier;
        LadderRating = info.ladder_rating;
        UserLevel = info.user_level;
        CostumePoint = info.total_costume_point;
        Nickname = info.nickname ?? "";
        PlatformId = info.platform_id ?? "";
        PlatformNickname = info.platform_nickname ?? "";
        PlatformPicture = info.platform_picture ?? "";
        UploadedPicture = info.uploaded_picture_url ?? "";
        (ProfileImageIndex, ProfileBorderIndex) = (info.profile_image_idx, info.profile_border);
        ClubName = string.IsNullOrEmpty(info.club_name) ? null : $"[{info.club_name}]";
    }
}

public static class PlayerSlotDataExtension
{
    /// <summary>
    /// Can be called on null, so a lookup that found no slot counts as empty. Locked plays no part:
    /// a closed place is empty while Available is true.
    /// </summary>
    public static bool IsEmptySlot([NotNullWhen(false)] this PlayerSlotData? self) => self == null || self.State.Available;
}
