/*
 * Builds a plaza view without a server and fills it with figures that are partly configured by the
 * caller and partly drawn at random. The caller sets the properties and fills Players, and then
 * calls Start, which runs SetUp as a routine. SetUp loads the map, opens the view and its UI,
 * hooks both into the frame update and hands one index after another to AddPlayer. AddPlayer turns
 * the names of the clothes into item ids, and starts a PlayerContextAI routine for a figure that
 * nobody steers. The clothes, starting places and actions share one random generator, so the order
 * of the draws is part of the result.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Plaza;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Journeys.Plaza;

/// <summary>A plaza without a server, in which a dressed crowd walks and acts by itself.</summary>
public sealed class TestPlazaLauncher(Host host)
{
    private const string RandomPart = "RANDOM";
    /// <summary>
    /// Shop rows with this character number are the fallback when a character has no items of its
    /// own for a part.
    /// </summary>
    private const int AnyCharacter = 0;

    private static readonly EState[] Emotions =
        [EState.kStand, EState.kHappy, EState.kJump, EState.kAngry, EState.kDancing, EState.kSad, EState.kStun, EState.kDeath, EState.kLose];

    /// <summary>
    /// The seed is fixed, so the sequence of numbers repeats from run to run. One more draw
    /// anywhere shifts the ones after it.
    /// </summary>
    private readonly Random _random = new(1);

    /// <summary>
    /// The items that a character can wear, by the part of the body. An item is listed once for each row of the shop that sells it.
    /// </summary>
    private readonly ILookup<(int Character, string? PartType), int> _itemsByCharAndPart = ShopTable.Get()!.Rows
        .ToLookup(static goods => (goods.CharacterID, CharacterPartTable.GetTableRow(goods.ItemID)?.PartType), static goods => goods.ItemID);

    /// <summary>
    /// Set by SetUp before the first AddPlayer, which writes to it.
    /// </summary>
    private ProxyData_Plaza _ui = null!;

    public List<PlayerConfig> Players { get; } = [];
    public int MyPlayerIndex { get; init; }
    public int RandomCharacterCount { get; init; }
    public int MapID { get; init; } = 1;

    /// <summary>For measurements: all figures walk without a pause, including the player's own.</summary>
    public bool OnlyWalks { get; init; }

    /// <summary>Null if the map or the player is missing.</summary>
    public PlazaView? View { get; private set; }

    public static PlayerConfig Dressed(int character) =>
        new(character) { Head = RandomPart, Body = RandomPart, HeadTop = RandomPart, HeadFront = RandomPart, BodyRear = RandomPart };

    public void Start() => host.StartRoutine(SetUp());

    private IEnumerator SetUp()
    {
        // The index is checked before the random players are appended, so it must point at a
        // player that the caller configured.
        if (PlazaMap.Load(MapID) is not { } map || MyPlayerIndex < 0 || MyPlayerIndex >= Players.Count)
            yield break;
        Players.AddRange(Enumerable.Range(0, RandomCharacterCount).Select(_ => DrawPlayer()));
        var view = View = new PlazaView(map);
        _ui = KivUIs.Instance.Open<ProxyData_Plaza>(UISlotType.kPlaza_Main);
        var controller = new PlazaPlayerController(view, static _ => { }, static () => { });
        // Registered before the first figure exists, so the plaza already runs while the crowd is
        // still being added. The controller goes first, so that the view's update in the same
        // frame follows the player's input.
        host.On(FramePhase.Update, () =>
        {
            controller.UpdatePlayerController(host.Clock.Delta, takesKeys: true);
            view.Update(host.Clock.Delta);
        });
        for (var i = 0; i < Players.Count; i++)
        {
            AddPlayer(i);
            yield return null;
        }
        (_ui.DeveloperButtonsActive.Value, _ui.AddCharacterButton.Value) = (true, AddRandomPlayer);
        (_ui.EnableShimmerButton.Value, _ui.DisableShimmerButton.Value) = (() => SetShimmerEffect(true), () => SetShimmerEffect(false));
        // Writes the current setting back to itself, which brings the two buttons in line with it.
        SetShimmerEffect(JOVAfterImageMeshStaticBatchedEffect.EnableGlobally);
    }

    private void SetShimmerEffect(bool isOn) =>
        (JOVAfterImageMeshStaticBatchedEffect.EnableGlobally, _ui.EnableShimmerButtonActive.Value, _ui.DisableShimmerButtonActive.Value) = (isOn, !isOn, isOn);

    /// <summary>
    /// The upper bound is exclusive, so this draws a character from 1 to 5.
    /// </summary>
    private PlayerConfig DrawPlayer() => Dressed(_random.Next(1, 6));

    private void AddRandomPlayer()
    {
        // AddPlayer reads the configuration by index, so the entry must be in the list first. The
        // new index lies beyond MyPlayerIndex, so the figure acts by itself.
        Players.Add(DrawPlayer());
        AddPlayer(Players.Count - 1);
    }

    private void AddPlayer(int index)
    {
        var (config, start) = (Players[index], View!.Map.RandomStartingPosition(_random));
        var profile = new PbPlazaUser
        {
            open_id = $"LoginID{index:00}", nickname = $"Player{index:00}", char_id = config.CharacterType, pos_x = start.X, pos_y = start.Y,
        };
        (string Name, string Type)[] parts = [(config.Head, "head"), (config.Body, "body"), (config.HeadTop, "headtop"), (config.HeadFront, "headfront"),
            (config.BodyRear, "bodyrear"), (config.Effect, "effect")];
        // A part without an item gives null, which OfType drops. A player from Dressed has no
        // effect and so gets at most five ids.
        profile.parts.AddRange(parts.Select(part => PartNameToID(config.CharacterType, part.Name, part.Type)).OfType<int>());
        var player = View.AddPlayer(profile, isLocal: index == MyPlayerIndex);
        _ui.DescLabel.Value = $"Characters: {View.Players.Count}";
        _ui.PlazaPlayerList.Add([new PlazaPlayerScrollItemData(profile)], keepPosition: true);
        if (index != MyPlayerIndex || OnlyWalks)
            host.StartRoutine(PlayerContextAI(player));
    }

    private int? PartNameToID(int character, string name, string partType) => name != RandomPart
        ? CharacterPartTable.Get()!.Rows.FirstOrDefault(row => row.Name == name && row.PartType == partType)?.ItemID
        : partType == "effect" ? null : GetRandomItemID(character, partType) ?? GetRandomItemID(AnyCharacter, partType);

    /// <summary>
    /// A lookup gives an empty sequence for an unknown key, which ends as null here. An item with
    /// two shop rows is twice as likely to be drawn.
    /// </summary>
    private int? GetRandomItemID(int character, string partType) =>
        _itemsByCharAndPart[(character, partType)].ToList() is [_, ..] items ? items[_random.Next(items.Count)] : null;

    private IEnumerator PlayerContextAI(PlazaPlayer player)
    {
        while (true)
        {
            // Choice 0 plays an emotion and waits 5 seconds, 1 starts a walk and waits 1 second,
            // and 2 idles for 1 to 4 seconds. The next choice can therefore come before a walk has
            // ended, except with OnlyWalks, which waits for the arrival.
            var choice = OnlyWalks ? 1 : _random.Next(3);
            if (choice == 0)
                player.Animate(Emotions[_random.Next(Emotions.Length)]);
            if (choice == 1)
                player.TriggerMoveTo(View!.Map.RandomPassPosition(_random));
            yield return OnlyWalks ? Wait.Until(() => player.HasArrived) : Wait.Seconds(choice switch { 0 => 5, 1 => 1, _ => _random.Next(1, 5) });
        }
    }

    /// <summary>The clothes of a figure, by their names in the part table. If a name is empty, the character keeps its own part.</summary>
    public sealed record PlayerConfig(
        int CharacterType, string Head = "", string Body = "", string HeadTop = "", string HeadFront = "", string BodyRear = "", string Effect = "");
}
