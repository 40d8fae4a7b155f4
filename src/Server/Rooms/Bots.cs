using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Server;

/// <summary>The computer players of a room.</summary>
internal static class Bots
{
    private const int Temperaments = 3, PlayerLevelsPerBotLevel = 5, Gentlest = 1, Toughest = 8;

    /// <summary>Computer players have about the person's level: up to so many below or above.</summary>
    private const int LevelGap = 2;

    /// <summary>
    /// In tag, computer players have at least this level. Weaker runners are soon caught, and then nobody can get away from so many hunters.
    /// </summary>
    private const int LowestLevelInTag = 5;

    /// <summary>
    /// In a duel, the level is higher by this, except for people with the lowest form. The form comes mostly from matches in which equal team-mates
    /// lost points too.
    /// </summary>
    private const int StepInDuel = 2;
    private const double DressChance = 0.4;

    /// <summary>The item that looks like the crown of the king of the beach.</summary>
    internal const int Crown = 120002;

    /// <summary>The form of the best players, and the highest level of computer players.</summary>
    public const int BestForm = 10;

    public static int LevelOf(CustomAiMode difficulty) => difficulty switch { CustomAiMode.CAM_EASY => 1, CustomAiMode.CAM_HARD => 9, _ => 5 };

    /// <summary>The level at which computer players are about as good as people of this level.</summary>
    public static int LevelOf(int playerLevel) => Math.Min(Gentlest + playerLevel / PlayerLevelsPerBotLevel, Toughest);

    /// <summary>The level of all computer players in a match of people with this form.</summary>
    public static int LevelIn(GameMode mode, int players, int form) => mode.TeamMemberCount() == 1 && mode.TeamCount() == 2
        ? form <= Gentlest ? Gentlest : Math.Min(form + StepInDuel, BestForm)
        : ModeRules.Get(mode, players).IsTag ? Math.Max(form, LowestLevelInTag) : form;

    /// <summary>
    /// Gives all computer players of a searched match the same level. It follows the people's form, or is the one that was chosen for a match against the
    /// computer.
    /// </summary>
    public static void FollowForm(Call call, Room room)
    {
        var bots = room.Players.Where(static seat => seat.Bot != null).ToList();
        var chosen = bots.Select(static seat => seat.Bot!.ai_level_of_difficulty).FirstOrDefault(static difficulty => difficulty != CustomAiMode.CAM_NONE);
        var form = (int)room.People.Average(seat => MatchRecords.FormOf(new Account(call, seat.OpenId)));
        var level = chosen != CustomAiMode.CAM_NONE ? LevelOf(chosen) : LevelIn(room.Mode, room.Players.Count(), form);
        bots.ForEach(seat => seat.BotLevel = level);
    }

    /// <summary>Adds a computer player on the first free slot, with a name that nobody in this room has.</summary>
    /// <param name="difficulty">Without a difficulty, the computer player is about as good as people of this level.</param>
    /// <param name="characterId">0 for any character.</param>
    public static Seat Add(Call call, Room room, CustomAiMode difficulty, int playerLevel, int characterId = 0)
    {
        // A name always belongs to the same character, so that people recognise these players. All players of a team wear the same colour, so people can
        // tell which figure is theirs because nobody else has their character.
        var people = room.People.Select(person => new Account(call, person.OpenId)).ToList();
        var (taken, met) = (CharactersOf(people), people.SelectMany(static person => person.Get<MatchRecords>().History.Take(1))
            .SelectMany(static last => last.team_snapshots.Concat(last.enemy_snapshots)).Select(static other => other.nickname).ToHashSet());
        var row = AIFakeUserAsiaTable.Get()!.Rows.Where(row => room.Seats.TrueForAll(seat => seat.Bot?.nickname != row.Nickname))
            .MinBy(row => (characterId > 0 ? row.CharacterId != characterId : taken.Contains(row.CharacterId), IsFar(row), met.Contains(row.Nickname),
                call.Random.Next()))!;
        var neighbour = Neighbours.Named(call, row.Nickname);
        // An author may have taken this character out.
        var character = CharacterTable.GetTableRow(characterId > 0 ? characterId : row.CharacterId) ?? CharacterTable.Get()!.Rows[0];
        var slot = room.FreeSlot();
        var seat = new Seat
        {
            // The list of players to invite recognises those who are in the room by their accounts.
            OpenId = room.IsCustom && neighbour != null ? neighbour.OpenId : $"{ComputerAccount.Prefix}room-{row.Index}",
            Slot = slot,
            Team = room.TeamFor(slot),
            BotLevel = difficulty == CustomAiMode.CAM_NONE ? LevelOf(playerLevel) : LevelOf(difficulty),
        };
        seat.Bot = new MatchSlot
        {
            type = MatchSlotUserType.MUT_AI,
            platform_id = seat.OpenId,
            nickname = row.Nickname,
            user_level = neighbour?.Profile.Level
                ?? Math.Clamp(playerLevel - LevelGap + row.Index % (2 * LevelGap + 1), 1, UserExpTable.Get()!.Rows[^1].Level),
            character_id = (uint)character.ID,
            char_color = ChooseColor(call, room, character),
            profile_image_idx = Profile.PictureOf(character.ID),
            profile_border = Profile.DefaultBorder,
            ai_level_of_difficulty = difficulty,
            skills = new PbSkill { super_skill = Pick(call, Usable(ESkillClassType.kSuperSkill)) },
        };
        seat.Bot.skills.skills.AddRange(Usable(ESkillClassType.kNormalSkill).Select(id => (id, call.Random.Next())).OrderBy(draw => draw.Item2).Take(2)
            .Select(draw => draw.id));
        Dress(call, room, seat.Bot);
        room.Seats.Add(seat);
        return seat;

        List<int> Usable(ESkillClassType type) => Skills(type).FindAll(id => !room.Mode.Bans(SkillTable.GetTableRow(id)));

        // Neighbours have the level of their accounts.
        bool IsFar(AIFakeUserAsiaTable.AIFakeUserAsiaData row) =>
            Neighbours.Named(call, row.Nickname) is { } neighbour && Math.Abs(neighbour.Profile.Level - playerLevel) > LevelGap;
    }

    public static HashSet<int> CharactersOf(IEnumerable<Account> people) => [.. people.Select(static person => person.Get<Loadout>().Character)];

    /// <summary>
    /// Adds a neighbour who is in a player's party or was invited. If a person in the room has the same character, the neighbour takes another
    /// one.
    /// </summary>
    public static Seat Add(Room room, Account neighbour, int? team)
    {
        var (profile, character) = (neighbour.Profile, neighbour.Get<Loadout>().Character);
        if (CharactersOf(room.People.Select(seat => new Account(neighbour.Call, seat.OpenId))).Contains(character))
            character = 0;
        var seat = Add(neighbour.Call, room, room.Mode.IsCustomType() ? CustomAiMode.CAM_NORMAL : CustomAiMode.CAM_NONE, profile.Level, character);
        seat.OpenId = neighbour.OpenId;
        seat.Team = team ?? seat.Team;
        seat.IsReady = room.Mode.IsCustomType();
        seat.Bot!.platform_id = neighbour.OpenId;
        seat.Bot.nickname = Neighbours.NameKeyOf(neighbour);
        seat.Bot.user_level = profile.Level;
        // The party has already seen the neighbour and their skills in the lobby. Clothes fit every character.
        var loadout = neighbour.Get<Loadout>();
        seat.Bot.skills = new PbSkill { super_skill = loadout.SuperSkill, skills = { loadout.Skills[0], loadout.Skills[1] } };
        seat.Bot.total_costume_point = InventoryLists.Collection(neighbour.Inventory).total_costume_point;
        seat.Bot.parts.Clear();
        seat.Bot.parts.AddRange(loadout.Outfits.Values.SelectMany(static outfit => outfit.Worn.Values));
        seat.Bot.bubbles.Clear();
        return seat;
    }

    public static List<int> Skills(ESkillClassType type) => SkillChoice.GetSkills(type, KivServer.ContentVersion, forBots: true).ConvertAll(row => row.ID);

    /// <summary>Like people, computer players only have the skill slots that are open at their level.</summary>
    public static MatchPlayer Equip(Seat seat, GameMode mode)
    {
        var bot = seat.Bot!;
        var character = CharacterTable.GetTableRow((int)bot.character_id)!;
        return new MatchPlayer(character.ID, seat.Team)
        {
            AI = new AIPattern((uint)(seat.Slot % Temperaments + 1), 0, (uint)seat.BotLevel),
            Skills = new(mode.IsSuperSkillBrought() ? In(EUnlockIdForContents.kSuperSkillSlot, bot.skills.super_skill) : 0,
                In(EUnlockIdForContents.kGameItemSlot1, bot.skills.skills[0]), In(EUnlockIdForContents.kGameItemSlot2, bot.skills.skills[1]),
                character.CharacterSkillId),
        };

        int In(EUnlockIdForContents slot, int skill) =>
            bot.user_level >= ContentsUnlockTable.GetDefault().GetContentUnlockConditionValue(ContentsUnlockTable.EContentType.kContents, (int)slot)
                ? skill : 0;
    }

    /// <summary>Gives the computer players the colours for a new mode.</summary>
    internal static void Paint(Call call, Room room)
    {
        List<MatchSlot> bots = [.. room.Players.Select(static seat => seat.Bot).OfType<MatchSlot>()];
        bots.ForEach(static bot => bot.char_color = 0);
        bots.ForEach(bot => bot.char_color = ChooseColor(call, room, CharacterTable.GetTableRow((int)bot.character_id)!));
    }

    /// <summary>
    /// In modes without teams, players are told apart by their colours. Nobody gets the colour of a person, who would take them for a team-mate,
    /// while there is another, and two computer players with the same character have different colours. The other colours are spread evenly.
    /// </summary>
    private static int ChooseColor(Call call, Room room, CharacterTable.CharacterData character)
    {
        if (!room.Mode.IsIndividualMatch())
            return character.DefaultColorID;
        var ofPeople = room.People.Select(seat => new Account(call, seat.OpenId)).Select(ColorOf).ToHashSet();
        var bots = room.Players.Select(static seat => seat.Bot).OfType<MatchSlot>().ToList();
        return ConfigColorsTable.Get()!.Rows.Select(static row => row.Id)
            .MinBy(id => (ofPeople.Contains(id), bots.Exists(bot => bot.char_color == id && bot.character_id == character.ID),
                bots.Count(bot => bot.char_color == id), id != character.DefaultColorID));

        static int ColorOf(Account person) => person.DescribeCharacter(person.Get<Loadout>().Character).char_color;
    }

    /// <summary>
    /// People recognise their own figure and bubbles, because no computer player wears the same things. None wears a crown as a hat either, because
    /// the owner of a room can still choose a mode with a king.
    /// </summary>
    private static void Dress(Call call, Room room, MatchSlot bot)
    {
        var kept = room.People.Select(seat => RoomRecords.Describe(new Account(call, seat.OpenId), room.Mode))
            .SelectMany(static person => person.parts.Concat(person.bubbles)).Append(Crown).ToHashSet();
        foreach (var region in new[] { EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kBodyRear, EPartsEquipRegion.kBubble })
        {
            var items = ItemTable.Get()!.Rows
                .Where(item => item.Type1 == (int)EItemType1.kEquip && item.Type3 == (int)region && !kept.Contains(item.ID)).ToList();
            if (items.Count == 0 || call.Random.NextDouble() >= DressChance)
                continue;
            var worn = Pick(call, items);
            (region == EPartsEquipRegion.kBubble ? bot.bubbles : bot.parts).Add(worn.ID);
            bot.total_costume_point += worn.CostumePoint;
        }
    }

    private static T Pick<T>(Call call, List<T> choices) => choices[call.Random.Next(choices.Count)];
}
