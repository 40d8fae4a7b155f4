/*
 * Gives the model tests a common ground: a client host, English texts, a server clock set to noon,
 * a logged-in player and small tables whose ids match the constants. xUnit creates a new instance
 * for each test, so the constructor prepares and Dispose cleans up around every single one. The
 * tables sit in a loader that all tests share, so Use remembers each table it displaces and
 * Dispose puts them back before it ends the host. A test that needs other rows calls Use again in
 * its body, on top of the ones set here.
 */
using Kiv.Client.Models;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Monster;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Client.Tests.Models;

/// <summary>New models for the player "me" at noon. They use a few small tables instead of the game's.</summary>
public abstract class ModelTest : IDisposable
{
    /// <summary>
    /// These ids must agree with the rows in UseTables. The row of a piece names its owner in
    /// Type2: 85 points to skill 5, 93 to character 3 and 144 to pet 4.
    /// </summary>
    protected const int Coins = 1001, Gems = 1009, RedCoins = 1014, Hat = 11, OtherHat = 12, Core = 60, Ring = 100, Emoticon = 120;
    protected const int Skill = 5, SkillPiece = 85, Character = 3, CharacterPiece = 93, Pet = 4, PetPiece = 144, Sword = 300, Scroll = 210000;

    protected static readonly DateTime Noon = new(2026, 3, 2, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Displaced tables, the latest first.
    /// </summary>
    private readonly List<TableDataBase> _replaced = [];

    protected ModelTest()
    {
        // Game is ready here because field and property initializers run before the constructor's
        // body. This load has to come before UseTables, which lays the small tables over the full
        // ones and keeps the full ones for Dispose.
        if (I18NAllTable.Get() == null)
            GameTables.Load(Game.Host.Resources);
        I18N.Locale = I18N.Localization.kEnglish;
        UseTables();
        ServerTime.SetCurrentUtcServerTime(Noon);
        User.ServerData.LoginID.Value = "me";
    }

    protected static long Now => ServerTime.UtcNow.ToTimestamp();
    protected static UserData.Manager User => DataManager.User;
    protected static InventoryData.Manager Inventory => DataManager.Inventory;
    protected static MatchDataContainer Room => DataManager.Match.CustomData.Data;

    protected ClientHost Game { get; } = new();

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        // Goes from the latest table to the earliest. If a test replaced a small table again, the
        // small one goes back first and the full one after it, so the full one stays.
        _replaced.ForEach(DataTableLoader.Instance.SetTableData);
        Game.Dispose();
    }

    protected static PbAddedItem Added(int id, int count) => new() { item = new() { item_id = id, item_count = count } };

    /// <summary>
    /// The uid doubles as the slot's index in these tests, and the player with uid 0 leads the
    /// room.
    /// </summary>
    protected static MatchSlot Player(int uid, string id, int team = 0) =>
        new() { uid = uid, platform_id = id, team = team, character_id = Character, type = MatchSlotUserType.MUT_USER, leader = uid == 0 };

    /// <summary>
    /// Builds a room of 16 slots in which a slot is available if no user has its index as uid. With
    /// the users 0, 1 and 2, the slots 3 to 15 are available.
    /// </summary>
    protected static SCMatchRoomJoined RoomOf(int mySlot, params MatchSlot[] users)
    {
        var room = new SCMatchRoomJoined { game_mode = GameMode.GM_STANDARD_CUSTOM, slot_index = mySlot, match_id = "r", map_hash = [] };
        room.users.AddRange(users);
        room.slots.AddRange(Enumerable.Range(0, 16).Select(index => new MatchSlotState { available = users.All(user => user.uid != index) }));
        return room;
    }

    /// <summary>Returns a list that collects every value which the field publishes from now on.</summary>
    protected static List<T> Listen<T>(DataField<T> field)
    {
        var heard = new List<T>();
        field.OnChanged += heard.Add;
        return heard;
    }

    /// <summary>Moves the clocks forward and runs one frame.</summary>
    protected void Pass(double seconds) => Game.Step(seconds);

    /// <param name="rows">The rows as JSON, with single quotes.</param>
    protected void Use<T>(string rows) where T : Table<T>, new()
    {
        var table = new T();
        // Every single quote becomes a double one, so a value can't contain an apostrophe. The
        // check comes before the swap: rows that don't load fail the test with their faults and
        // leave the loader as it was.
        Assert.True(table.LoadDataFromText($"[{rows.Replace('\'', '"')}]"), string.Join('\n', table.Faults));
        if (Table<T>.Get() is { } original)
            _replaced.Insert(0, original);
        DataTableLoader.Instance.SetTableData(table);
    }

    private void UseTables()
    {
        Use<ItemTable>("""
            {'ID':1001,'Type1':4,'Type2':1}, {'ID':1009,'Type1':4,'Type2':9}, {'ID':1014,'Type1':4,'Type2':14}, {'ID':1010,'Type1':4,'Type2':10},
            {'ID':11,'Type1':1,'Type3':3,'Grade':2}, {'ID':12,'Type1':1,'Type3':3}, {'ID':20,'Type1':2}, {'ID':3011001,'Type1':3}, {'ID':50,'Type1':5},
            {'ID':60,'Type1':6,'Grade':1}, {'ID':70,'Type1':7}, {'ID':85,'Type1':8,'Type2':5}, {'ID':93,'Type1':9,'Type2':3}, {'ID':100,'Type1':10},
            {'ID':110,'Type1':11}, {'ID':120,'Type1':12,'Type3':7}, {'ID':13010001,'Type1':13}, {'ID':13020001,'Type1':13}, {'ID':144,'Type1':14,'Type2':4},
            {'ID':150,'Type1':15}, {'ID':160,'Type1':16,'Type2':1}, {'ID':17011001,'Type1':17}, {'ID':300,'Type1':30,'Type2':1},
            {'ID':210000,'Type1':30,'Type2':2}
            """);
        Use<GameModesTable>("""
            {'ID':103,'GameType':2,'PlaceIndexType':2}, {'ID':405,'GameRule':4}, {'ID':601,'TeamColorType':2}, {'ID':602,'TeamColorType':1},
            {'ID':2001,'GameType':1,'ModeGroup':2000}, {'ID':2002,'ModeGroup':2000}, {'ID':2101,'ModeGroup':2100},
            {'ID':1001,'ModeGroup':2200,'RestsInBreaks':true}, {'ID':1002,'ModeGroup':2200}, {'ID':2204,'ModeGroup':2200}
            """);
        Use<CharacterTable>("{'ID':3,'CharacterPieceId':93,'DefaultColorID':1,'Order':5}, {'ID':6,'Order':1}");
        // Characters, skills, pets and cores all grow in the same two steps, with counts of 10 and
        // 20 and prices of 100 and 200, so tests can expect the same numbers for each.
        Use<ConfigCharacterGradeTable>("{'CharacterId':3,'MaxLevel':2,'LevelupCount':[10,20],'LevelupPriceType':1,'LevelupPrice':[100,200]}");
        Use<SkillTable>("{'ID':5}");
        Use<ConfigSkillLevelTable>("{'SkillId':5,'MaxLevel':2,'LevelupCount':[10,20],'LevelupPriceType':1,'LevelupPriceValue':[100,200]}");
        Use<PetTable>("{'ID':4,'PieceId':144,'PieceCount':[10,20],'VirirPrice':[100,200]}");
        Use<ConfigCoreGradeTable>("{'Grade':1,'MaxLevel':2,'LevelupCoreCount':[10,20],'LevelupPriceType':1,'LevelupPrice':[100,200]}");
        // The four indices differ, so a digit in an expected colour string tells both the row and
        // the side it came from. Character 3 has row 1 as its default.
        Use<ConfigColorsTable>("{'Id':1,'OwnerColorIndex':3,'OpponentColorIndex':7}, {'Id':2,'OwnerColorIndex':4,'OpponentColorIndex':5}");
        Use<ChatBubbleEmojisTable>("{'ID':7}");
        Use<MMPartsTable>("{'ID':300}");
    }
}
