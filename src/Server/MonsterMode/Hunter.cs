/*
 * Keeps what an account has reached in the Monster Mode across runs, and answers the client's
 * requests to show it, choose a hero and claim first clear rewards. Of is the usual way in: it
 * gives a new player the starting items once and returns the stored record. NoteCleared moves
 * MaxChapter and MaxStage forward, and HasCleared compares a stage with them to decide whether a
 * claim is allowed. Show settles a won run before it builds its reply.
 */
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>An account's progress in the Monster Mode.</summary>
[Stored("monster hunter")]
public sealed class Hunter
{
    public const int NormalBoxTicket = 260000;
    private const int FirstWeapon = 310100;

    public bool HasBegun { get; set; }
    public PlayMode LastPlayMode { get; set; } = PlayMode.PlayMode_PVP;

    /// <summary>The hero that the player has chosen. If its row has gone, this is the first one. 0 for a new player.</summary>
    public int Character
    {
        get => field == 0 || MMPlayerCharacterTable.GetTableRow(field) != null ? field : 1;
        set;
    }

    public int Exp { get; set; }
    public int MaxChapter { get; set; } = 1;

    /// <summary>The last stage cleared in <see cref="MaxChapter"/>.</summary>
    public int MaxStage { get; set; }
    /// <summary>
    /// The row IDs of the rewards already claimed. Claim looks here to refuse a second payment.
    /// </summary>
    public List<int> FirstClearRewards { get; set; } = [];

    /// <summary>Null between runs.</summary>
    public Run? Run { get; set; }

    /// <summary>
    /// Worked out from Exp at each read, so the two can't disagree.
    /// </summary>
    public int Level => MMUserExpTable.Get()!.Rows.GetLevel(Exp);

    /// <summary>Returns the account's progress. New players get their first items here.</summary>
    public static Hunter Of(Account account)
    {
        var hunter = account.Get<Hunter>();
        if (hunter.HasBegun)
            return hunter;
        (hunter.HasBegun, hunter.Character) = (true, account.Get<Loadout>().Character);
        // HasBegun is already true here, so another call to Of, even during these grants, returns
        // early and gives nothing twice.
        account.Inventory.Grant(NormalBoxTicket, 1);
        account.Get<Gear>().Wear(hunter.Character, account.Inventory.Grant(FirstWeapon, 1).item.item_idx);
        return hunter;
    }

    /// <summary>
    /// A piece counts only if its grade is above 0 and its character still has a row. The inventory
    /// is read when the result is enumerated.
    /// </summary>
    public static IEnumerable<int> CharactersOf(Account account) =>
        from piece in account.Inventory.OfType(EItemType1.kCharacterPiece)
        where piece.Holding.Grade > 0 && MMPlayerCharacterTable.GetTableRow(piece.Row.Type2) != null
        select piece.Row.Type2;

    /// <summary>
    /// With MaxChapter 3 and MaxStage 4, stages 2-9 and 3-4 count as cleared, but 3-5 and 4-1
    /// don't.
    /// </summary>
    public bool HasCleared(int chapter, int stage) => chapter < MaxChapter || chapter == MaxChapter && stage <= MaxStage;

    public void NoteCleared(int chapter, int stage)
    {
        if (HasCleared(chapter, stage))
            return;
        // If chapter 2 ends with stage 10, clearing that stage stores (3, 0), and HasCleared still
        // accepts 2-10. Without a chapter 3, it stores (2, 10). The chapter must have a row.
        var opensNext = stage >= MMChaptersTable.GetTableRow(chapter)!.MaxStage && MMChaptersTable.GetTableRow(chapter + 1) != null;
        (MaxChapter, MaxStage) = opensNext ? (chapter + 1, 0) : (chapter, stage);
    }

    /// <summary>
    /// Reads the record without Of, so that a login alone doesn't hand out the first items.
    /// </summary>
    [Listener]
    private static void TellPlayMode(Call call, LoggedIn login) => login.User.last_play_mode = login.Account.Get<Hunter>().LastPlayMode;

    [Handler]
    private static void SelectPlayMode(Call call, CSSelectPlayMode request) => call.Me.Get<Hunter>().LastPlayMode = request.play_mode;

    [Handler]
    private static SCShowMonsterModeInfo Show(Call call, CSShowMonsterModeInfo request)
    {
        var (me, hunter) = (call.Me, Of(call.Me));
        // The player won this run, but closed the game before the last stairs. So its reward is paid now.
        if (hunter.Run is { Waiting: null })
            RunHandlers.PayOut(me);
        // Refill runs inside this initializer, before the items are described below, so counts
        // read there include regenerated keys. Chapter and stage are 0 between runs.
        var user = new PbMMUser
        {
            monster_level = hunter.Level, monster_exp = hunter.Exp, max_chapter = hunter.MaxChapter, max_stage = hunter.MaxStage,
            red_virir = me.Inventory.Count(EMoneyType.kRedVirir), diamond = me.Inventory.Diamond, golden_key_refresh_ts = GoldenKeys.Refill(me).CountedFrom,
            current_chapter = hunter.Run?.Chapter ?? 0, current_stage = hunter.Run?.ResumeStage ?? 0, current_character = hunter.Character,
        };
        user.first_clear_history.AddRange(hunter.FirstClearRewards);
        user.mm_inventory.AddRange(
            from item in ItemTable.Get()!.Rows
            where item is { Type1: (int)EItemType1.kMMItem, Type2: not (int)MMItemTableEnums.EType2.kEquip }
            select me.Inventory.Describe(item.ID));
        user.equip_inventory.AddRange(me.Get<Gear>().Pieces.Keys.Select(me.Get<Gear>().Describe));
        user.characters.AddRange(CharactersOf(me).Select(character => Gear.DescribeCharacter(me, character)));
        user.passive_skills.AddRange(me.Get<Training>().Levels.Select(skill => new PbMMPassiveSkill { skill_id = skill.Key, skill_level = skill.Value }));
        user.passive_skill_depth = me.Get<Training>().Depth;
        return new() { user = user };
    }

    [Handler]
    private static SCMMSelectCharacter Select(Call call, CSMMSelectCharacter request)
    {
        Refusal.Unless(CharactersOf(call.Me).Contains(request.character_id), EC_MM_CHARACTER_NO_EXIST);
        // A run in progress keeps its own Character, so this choice takes effect with the next
        // run.
        return new() { char_id = Of(call.Me).Character = request.character_id };
    }

    [Handler]
    private static SCMMFirstClearReward Claim(Call call, CSMMFirstClearReward request)
    {
        var hunter = Of(call.Me);
        // Rows with chapter 0 are skipped, so a request for chapter 0 finds nothing and is refused
        // as invalid.
        var row = MMFirstClearRewardTable.Get()!.Rows.FirstOrDefault(row => row.Chapter != 0 && (row.Chapter, row.Stage) == (request.chapter, request.stage));
        Refusal.If(row == null, EC_MM_FIRST_CLEAR_INVALID);
        Refusal.If(hunter.FirstClearRewards.Contains(row.ID), EC_MM_FIRST_CLEAR_DUPLICATE);
        Refusal.Unless(hunter.HasCleared(row.Chapter, row.Stage), EC_MM_FIRST_CLEAR_NOT_AVAILABLE);
        hunter.FirstClearRewards.Add(row.ID);
        var reply = new SCMMFirstClearReward();
        reply.rewards.AddRange(call.Me.Inventory.Grant(row.GetRewards()));
        reply.first_clear_history.AddRange(hunter.FirstClearRewards);
        return reply;
    }
}
