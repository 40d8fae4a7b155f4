/*
 * Gives a land on the board its look and its click from its table row. The authored ID selects the
 * row, Init picks the pictures by LandType, and a click hands the land to the callback that Init
 * received.
 */
using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy.Events;

namespace Kiv.Client.Events;

/// <summary>A land on the map. The template holds only the land's place and id; everything else comes from the table.</summary>
public sealed class TreasureIslandLand : Component
{
    [Authored("land")]
    public int ID;

    public JOVImage Ground = null!, Sign = null!;
    public JOVButton Button = null!;
    public SceneObject Check = null!, Fx = null!;

    /// <summary>
    /// Looked up on every access; a land without a row throws at once, with its ID in the message.
    /// </summary>
    public TreasureIslandMapTable.TreasureIslandMapData MapData =>
        TreasureIslandMapTable.GetTableRow(ID) ?? throw new InvalidDataException($"The island has a land {ID} that its table lacks.");

    public TreasureLandType LandType => (TreasureLandType)MapData.Type;

    public Vector2 LocalPosition => Object.Get<UiRect>()!.AnchoredPosition;

    public void Init(Action<TreasureIslandLand> peek)
    {
        // A battle shows the item it rewards as its sign, while an unlisted type becomes a plain
        // land without a sign.
        var (ground, sign) = LandType switch
        {
            TreasureLandType.TILT_BATTLE => ("battle", UIResourceWrapper.LoadItemSprite(MapData.RewardId)),
            TreasureLandType.TILT_FORK => ("fork", Art("fork")),
            TreasureLandType.TILT_GOLD_KEY => ("key", Art("key")),
            TreasureLandType.TILT_GOAL => ("goal", Art("flag")),
            _ => ("plain", null),
        };
        Ground.Sprite = Art($"land_{ground}");
        Sign.Sprite = sign;
        // Other lands cannot be clicked, so the callback receives battle lands only.
        Button.Object.ActiveSelf = LandType == TreasureLandType.TILT_BATTLE;
        Button.Clicked += () => peek(this);
    }

    internal static Sprite? Art(string name) => JOVResources.Load<Sprite>($"UI/Events/art/{name}");
}
