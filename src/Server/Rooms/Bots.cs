using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Server;

/// <summary>The computer players of a room.</summary>
internal static class Bots
{
    private const int Temperaments = 3, PlayerLevelsPerBotLevel = 5, Gentlest = 2, Toughest = 8, NameChoice = 6;
    private const int EvenForm = 4, HelpedMatches = 3;
    private const int FirstMatchesAlone = 5, GoodRival = 4, SlotsPerGoodRival = 4;
    private const int LevelsBelow = 3, LevelsAbove = 2, NearRating = 200;

    /// <summary>Between two teams, a difference of one level counts as much as this difference of ratings.</summary>
    private const int RatingPerLevel = 40;

    /// <summary>Players have all their skill slots from this level on. Below it, nobody meets players of a higher level, who have more skills.</summary>
    private const int LevelOfLastSlot = 4;

    /// <summary>
    /// In tag, computer players are at least as good as at this form. Weaker runners are soon caught, and then nobody can get away from so many hunters.
    /// </summary>
    private const int LowestFormInTag = 8;

    /// <summary>
    /// In a duel, the computer player is as good as at a form that is higher by this. Most of the player's form comes from matches in which weak
    /// team-mates lost points too.
    /// </summary>
    private const int FormInDuel = 3;

    /// <summary>The id of the gentlest level in the table of AI levels.</summary>
    public const int GentleRival = 901;

    /// <summary>The level of computer players who help a beginner. They must be able to trap opponents, which the gentlest ones hardly can.</summary>
    private const int Helper = 5;
    private const double DressChance = 0.4;

    /// <summary>The item that looks like the crown of the king of the beach.</summary>
    private const int Crown = 120002;

    /// <summary>Up to this level, only one of a person's computer rivals has skills that take control away.</summary>
    private const int CalmLevel = 10;

    /// <summary>A win is clear if the other team is behind by more than this share of the winner's points.</summary>
    private const double ClearWin = 1 / 3.0;

    /// <summary>Computer players don't get any better above this form.</summary>
    public const int BestForm = EvenForm + Toughest - 1;

    public static int LevelOf(CustomAiMode difficulty) => difficulty switch { CustomAiMode.CAM_EASY => GentleRival, CustomAiMode.CAM_HARD => 9, _ => 5 };

    /// <summary>
    /// The level in a match against the computer. On hard, the people's mates are a little worse than the rivals, because equal mates would win the match
    /// for them.
    /// </summary>
    public static int LevelOf(CustomAiMode difficulty, bool isMate) => LevelOf(difficulty) - (isMate && difficulty == CustomAiMode.CAM_HARD ? 1 : 0);

    /// <summary>How strong a computer player counts for the ladder. The id of the gentlest level is high, but its players are the weakest.</summary>
    public static int StrengthOf(int level) => level == GentleRival ? 0 : level;

    /// <summary>The form at which computer players are about as good as people of this level.</summary>
    public static int FormAtLevel(int level) => Math.Min(EvenForm - 1 + Gentlest + level / PlayerLevelsPerBotLevel, BestForm);

    /// <summary>
    /// How much the form of a player changes after a match. It rises twice as much after a clear win between two teams, so that the player soon
    /// meets equal rivals.
    /// </summary>
    /// <param name="success">1 for the best side, and 0 for the last.</param>
    /// <param name="scores">The scores of the teams.</param>
    public static int StepAfter(double success, IReadOnlyList<int> scores) =>
        success <= 0.5 ? success.CompareTo(0.5) : scores.Count == 2 && scores.Max() - scores.Min() > scores.Max() * ClearWin ? 2 : 1;

    /// <summary>Whether the computer players in the team help a player after so many matches. A player who has won them clearly needs no help.</summary>
    public static bool NeedsHelp(int matches, int form) => matches < HelpedMatches && form < EvenForm;

    /// <summary>A beginner who has won gets weaker helpers, so that the next win isn't boring.</summary>
    public static int HelperAtForm(int form) => Math.Max(1, Helper - form);

    /// <summary>The level of all computer players in a match. Below an average form, they are the gentlest.</summary>
    public static int LevelAtForm(int form) => form < EvenForm ? GentleRival : Math.Min(form - EvenForm + 1, Toughest);

    /// <summary>
    /// In a player's first matches of survival, most rivals are gentle, whatever the player has won in other modes, because there is no second chance.
    /// One in four is good, so that the win isn't easy.
    /// </summary>
    public static int LevelInFirstSurvivals(int slot) => slot % SlotsPerGoodRival == SlotsPerGoodRival - 1 ? GoodRival : GentleRival;

    /// <summary>
    /// Adapts the computer players of a searched match to the people's form. In a beginner's first
    /// matches, those in the same team help the beginner. In a match against the computer, they play at the chosen level.
    /// </summary>
    public static void FollowForm(Call call, Room room)
    {
        CalmRivals(call, room);
        if (room.Players.FirstOrDefault(static seat => seat.Bot is { ai_level_of_difficulty: not CustomAiMode.CAM_NONE }) is { } chosen)
        {
            var ownTeam = room.People.First().Team;
            foreach (var seat in room.Players.Where(static seat => seat.Bot != null))
                seat.BotLevel = LevelOf(chosen.Bot!.ai_level_of_difficulty, isMate: seat.Team == ownTeam);
            return;
        }
        var people = room.People.Where(seat => seat.Slot != Room.Observing).ToList();
        var accounts = people.ConvertAll(seat => new Account(call, seat.OpenId));
        var form = (int)accounts.Average(MatchRecords.FormOf);
        var areBeginners = people.DistinctBy(seat => seat.Team).Count() == 1
            && accounts.TrueForAll(account => NeedsHelp(account.Get<MatchRecords>().History.Count, form));
        var areNewToSurvival = IsSurvivalAlone(room.Mode) && AreNewTo(IsSurvivalAlone);
        var isDuel = room.Mode.TeamMemberCount() == 1;
        var areNewAlone = IsFightAlone(room.Mode) && AreNewTo(IsFightAlone);
        var arePlain = areNewToSurvival || accounts.Exists(static account => account.Get<MatchRecords>().IsInFirstMatches);
        var level = areNewAlone && !isDuel ? GentleRival
            : LevelAtForm(ModeRules.Get(room.Mode, room.Players.Count()).IsTag ? Math.Max(form, LowestFormInTag) : isDuel ? form + FormInDuel : form);
        var pressesBeginner = areNewAlone || (areBeginners && level == GentleRival && !room.Mode.IsIndividualMatch());
        foreach (var seat in room.Players.Where(seat => seat.Bot != null))
        {
            if (arePlain && !seat.IsParty && ConfusesOthers(seat.Bot!.skills.super_skill))
                seat.Bot.skills.super_skill = Pick(call, Skills(ESkillClassType.kSuperSkill).FindAll(static skill => !TakesControl(skill)));
            var isHelper = areBeginners && seat.Team == people[0].Team;
            seat.BotLevel = areNewToSurvival ? LevelInFirstSurvivals(seat.Slot) : isHelper ? HelperAtForm(form) : level;
            seat.Beginner = isHelper || areNewToSurvival || pressesBeginner ? people[seat.Slot % people.Count].Slot : null;
            // Beginners would take a bubble that looks like a strawberry for an item.
            if (areBeginners)
                seat.Bot!.bubbles.Clear();
        }
        if (areNewToSurvival)
        {
            // Those with the highest levels are the good ones.
            var bots = room.Players.Where(static seat => seat.Bot != null).OrderBy(static seat => seat.Bot!.user_level).ToList();
            foreach (var (seat, strength) in bots.Zip(bots.Select(static seat => seat.BotLevel).OrderBy(StrengthOf).ToList()))
                seat.BotLevel = strength;
        }

        bool AreNewTo(Func<GameMode, bool> isSuch) =>
            accounts.TrueForAll(account => account.Get<MatchRecords>().CountMatches(isSuch) < FirstMatchesAlone);
    }

    /// <summary>Adds a computer player on the first free slot, with a name that nobody in this room has.</summary>
    /// <param name="difficulty">Without a difficulty, the computer player is about as good as people of this level.</param>
    /// <param name="characterId">0 for any character.</param>
    public static Seat Add(Call call, Room room, CustomAiMode difficulty, int playerLevel, int characterId = 0)
    {
        var profiles = room.People.Select(person => new Account(call, person.OpenId).Profile).ToList();
        var free = AIFakeUserAsiaTable.Get()!.Rows.Where(row => room.Seats.TrueForAll(seat => seat.Bot?.nickname != row.Nickname) && !IsNamesake(row)).ToList();
        // All players of a team wear the same colour. People can tell which figure is theirs because computer players avoid their characters.
        var taken = CharactersOf(call, room.People.Select(static seat => seat.OpenId));
        // A name always belongs to the same character, so that people recognise these players. Neighbours have the level of their accounts, and all others
        // grow with the person. Those whom the people have never met come first, and then those whom they met longest ago. Those of the last match come
        // again only when there is nobody else of about the person's level.
        var highest = playerLevel < LevelOfLastSlot ? playerLevel : Math.Min(playerLevel + LevelsAbove, UserExpTable.Get()!.Rows[^1].Level);
        var (person, neighbours) = (room.FindPerson(call), Neighbours.All(call).ToDictionary(Neighbours.NameKeyOf));
        var records = room.People.Select(person => new Account(call, person.OpenId).Get<MatchRecords>()).ToList();
        var met = records.SelectMany(static record => record.Likeable).ToHashSet();
        var known = records.SelectMany(static record => record.History).OrderByDescending(static past => past.match_timestamp)
            .SelectMany(static past => past.team_snapshots.Concat(past.enemy_snapshots)).Select(static other => other.nickname).Distinct().Reverse().ToList();
        var row = Pick(call, [.. free.OrderBy(row => (characterId > 0 && row.CharacterId != characterId, characterId == 0 && taken.Contains(row.CharacterId),
                !IsNear(row), met.Contains(IdOf(row)), room.Seats.Count(seat => seat.Bot?.character_id == row.CharacterId),
                known.IndexOf(row.Nickname)))
            .TakeWhile((row, index) => index == 0 || index < NameChoice && IsNear(row) && !met.Contains(IdOf(row))
                && (characterId == 0 || row.CharacterId == characterId))]);
        var character = CharacterTable.GetTableRow(characterId > 0 ? characterId : row.CharacterId)!;
        var slot = room.FreeSlot();
        var seat = new Seat
        {
            // The list of players to invite recognises those who are in the room by their accounts.
            OpenId = room.IsCustom && neighbours.TryGetValue(row.Nickname, out var account) ? account.OpenId : IdOf(row),
            Slot = slot,
            Team = room.TeamFor(slot),
            BotLevel = difficulty == CustomAiMode.CAM_NONE ? Math.Min(Gentlest + playerLevel / PlayerLevelsPerBotLevel, Toughest) : LevelOf(difficulty),
        };
        seat.Bot = new MatchSlot
        {
            type = MatchSlotUserType.MUT_AI,
            platform_id = seat.OpenId,
            nickname = row.Nickname,
            user_level = neighbours.GetValueOrDefault(row.Nickname)?.Profile.Level
                ?? Math.Clamp(playerLevel - LevelsBelow + row.Index % (LevelsBelow + LevelsAbove + 1), 1, highest),
            character_id = (uint)character.ID,
            char_color = ChooseColor(call, room, character),
            profile_image_idx = Profile.PictureOf(character.ID),
            profile_border = Profile.DefaultBorder,
            ai_level_of_difficulty = difficulty,
            skills = new PbSkill { super_skill = Pick(call, Skills(ESkillClassType.kSuperSkill)) },
        };
        seat.Bot.skills.skills.AddRange(Skills(ESkillClassType.kNormalSkill).Select(id => (id, call.Random.Next())).OrderBy(draw => draw.Item2).Take(2)
            .Select(draw => draw.id));
        Dress(call, room, seat.Bot);
        room.Seats.Add(seat);
        return seat;

        // Each person reads the names of computer players in their own language.
        bool IsNamesake(AIFakeUserAsiaTable.AIFakeUserAsiaData row) => profiles.Select(static reader => I18N.ToClientType(reader.Language)).Distinct()
            .Any(language => profiles.Exists(person => I18N.Get(row.Nickname, language).Equals(person.Nickname, StringComparison.OrdinalIgnoreCase)));

        static string IdOf(AIFakeUserAsiaTable.AIFakeUserAsiaData row) => $"{ComputerAccount.Prefix}room-{row.Index}";

        bool IsNear(AIFakeUserAsiaTable.AIFakeUserAsiaData row) => !neighbours.TryGetValue(row.Nickname, out var neighbour)
            || (neighbour.Profile.Level >= playerLevel - LevelsBelow && neighbour.Profile.Level <= highest && neighbour.GapTo(person, room.Mode) <= NearRating);
    }

    public static HashSet<int> CharactersOf(Call call, IEnumerable<string> people) =>
        [.. people.Select(openId => new Account(call, openId).Get<Loadout>().Character)];

    /// <summary>
    /// Adds a neighbour who is in a player's party or was invited. If a person in the room has the same character, the neighbour takes another
    /// one.
    /// </summary>
    public static Seat Add(Room room, Account neighbour, int? team)
    {
        var (profile, character) = (neighbour.Profile, neighbour.Get<Loadout>().Character);
        if (CharactersOf(neighbour.Call, room.People.Select(static seat => seat.OpenId)).Contains(character))
            character = 0;
        var seat = Add(neighbour.Call, room, room.Mode.IsCustomType() ? CustomAiMode.CAM_NORMAL : CustomAiMode.CAM_NONE, profile.Level, character);
        seat.OpenId = neighbour.OpenId;
        seat.Team = team ?? seat.Team;
        seat.IsReady = room.Mode.IsCustomType();
        seat.Bot!.platform_id = neighbour.OpenId;
        seat.Bot.nickname = Neighbours.NameInMatches(neighbour);
        seat.Bot.user_level = profile.Level;
        // The party has already seen the neighbour and their skills in the lobby.
        var loadout = neighbour.Get<Loadout>();
        seat.Bot.skills = new PbSkill { super_skill = loadout.SuperSkill, skills = { loadout.Skills[0], loadout.Skills[1] } };
        seat.Bot.total_costume_point = 0;
        seat.Bot.parts.Clear();
        seat.Bot.bubbles.Clear();
        return seat;
    }

    /// <summary>
    /// Exchanges computer players between the teams until this no longer makes the sums of the ratings and levels more equal. People see both before the
    /// match.
    /// </summary>
    internal static void SpreadOverTeams(Call call, Room room, List<Seat> bots)
    {
        if (room.Mode.IsIndividualMatch())
            return;
        var users = room.Players.Select(seat => room.Describe(call, seat)).ToDictionary(static user => user.uid);
        var pairs = bots.SelectMany((one, index) => bots.Skip(index + 1).Select(other => (One: one, Other: other))).ToList();
        while (pairs.Count > 0 && pairs.MinBy(UnfairnessAfter) is var best && UnfairnessAfter(best) < Unfairness())
            Exchange(best);

        long UnfairnessAfter((Seat One, Seat Other) pair)
        {
            Exchange(pair);
            var result = Unfairness();
            Exchange(pair);
            return result;
        }

        // For the same players, the sum of the squares is lowest when the teams are equal.
        long Unfairness() => room.Players.GroupBy(static seat => seat.Team, seat => users[seat.Slot]).Sum(static team =>
            Square(team.Sum(static user => user.ladder_rating)) + Square(RatingPerLevel * team.Sum(static user => user.user_level)));

        static long Square(long number) => number * number;

        static void Exchange((Seat One, Seat Other) pair) => (pair.One.Team, pair.Other.Team) = (pair.Other.Team, pair.One.Team);
    }

    public static List<int> Skills(ESkillClassType type) => SkillChoice.GetSkills(type, KivServer.ContentVersion, forBots: true).ConvertAll(row => row.ID);

    /// <summary>Like people, computer players only have the skill slots that are open at their level.</summary>
    public static MatchPlayer Equip(Seat seat, GameMode mode)
    {
        var bot = seat.Bot!;
        var character = CharacterTable.GetTableRow((int)bot.character_id)!;
        return new MatchPlayer(character.ID, seat.Team)
        {
            AI = new AIPattern((uint)(seat.Slot % Temperaments + 1), 0, (uint)seat.BotLevel) { Beginner = (uint?)seat.Beginner },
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

    /// <summary>Somebody new couldn't play if several rivals stunned, silenced and slowed them in turn.</summary>
    private static void CalmRivals(Call call, Room room)
    {
        var people = room.People.Where(static seat => seat.Slot != Room.Observing).ToList();
        if (!people.Exists(seat => new Account(call, seat.OpenId).Profile.Level <= CalmLevel))
            return;
        var rivals = room.Players.Where(seat => seat.Bot != null && people.Exists(person => person.Team != seat.Team)).Select(static seat => seat.Bot!.skills);
        var (supers, basics) = (FindCalm(ESkillClassType.kSuperSkill), FindCalm(ESkillClassType.kNormalSkill));
        foreach (var skills in rivals.Where(static skills => skills.skills.Append(skills.super_skill).Any(TakesControl)).Skip(1).ToList())
        {
            if (TakesControl(skills.super_skill))
                skills.super_skill = Pick(call, supers);
            for (var slot = 0; slot < skills.skills.Count; slot++)
            {
                if (TakesControl(skills.skills[slot]))
                    skills.skills[slot] = Pick(call, [.. basics.Except(skills.skills)]);
            }
        }

        static List<int> FindCalm(ESkillClassType type) => Skills(type).FindAll(static skill => !TakesControl(skill));
    }

    private static bool TakesControl(int skill) => SkillUtility.GetHarm(skill)
        .Overlaps([EBuffType.kStun, EBuffType.kReverseController, EBuffType.kDisableUseSkill, EBuffType.kExhaust, EBuffType.kChangeSpeed]);

    private static bool ConfusesOthers(int skill) => SkillUtility.GetEffects(skill).Overlaps([EBuffType.kReverseController, EBuffType.kStun]);

    /// <summary>Whether each player fights alone in survival. The server offers two such modes in turn.</summary>
    private static bool IsSurvivalAlone(GameMode mode) => mode.IsSurvival() && mode.IsIndividualMatch();

    /// <summary>Whether each player fights alone and comes back: in a duel, in the free-for-all, for pearls or for the crown.</summary>
    private static bool IsFightAlone(GameMode mode) => mode.IsIndividualMatch() && mode.CanReviveAfterDeath();

    private static T Pick<T>(Call call, List<T> choices) => choices[call.Random.Next(choices.Count)];
}
