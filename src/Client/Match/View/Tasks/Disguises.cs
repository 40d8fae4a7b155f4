using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Tables.Match;
using static Kiv.Simulation.Events.PlayerViewCamouflageTask;

namespace Kiv.Client.Match;

/// <summary>Players who are disguised as a block of the map. Before the disguise ends, it flickers faster and faster.</summary>
internal sealed class Disguises(MatchView view)
{
    private readonly Dictionary<uint, Disguise> _worn = [];

    public void Apply(PlayerViewCamouflageTask order, PlayerView player)
    {
        var worn = _worn.GetValueOrDefault(order.UID);
        // Ignores the end of an earlier disguise if the player has a newer one.
        if (order.Step != ECamouflageStepType.kStart && order.Sender != null && worn?.Sender != null && worn.Sender != order.Sender)
            return;
        switch (order.Step)
        {
            case ECamouflageStepType.kStart:
                player.Disguise = FindLook(order.CamouflageIndex);
                _worn[order.UID] = new Disguise(player, order.Sender, player.Disguise);
                break;
            case ECamouflageStepType.kFinalizeStart when worn != null:
                (worn.EndsFrom, worn.EndsIn) = (view.Time, order.FinalizingDuration);
                break;
            case ECamouflageStepType.kFinalized:
                player.Disguise = null;
                _worn.Remove(order.UID);
                break;
        }
    }

    public void Update()
    {
        foreach (var worn in _worn.Values)
            if (worn.EndsIn > 0)
            {
                var share = Math.Clamp((view.Time - worn.EndsFrom) / worn.EndsIn, 0, 1);
                worn.Player.Disguise = MathF.Sin(MathF.Tan(share + 0.3f) * 20) > 0 ? worn.Look : null;
            }
    }

    /// <summary>Finds the picture of one of up to three blocks. The map defines them, or else its theme.</summary>
    private Sprite? FindLook(int index)
    {
        var map = MapsTable.GetTableRow(view.Core.MapID);
        var theme = MapThemesTable.Get()?.GetRowBySymbolName(view.Art.Theme);
        return index switch
        {
            1 => Find(map?.CamouflagableTileObject2) ?? Find(theme?.CamouflagableTileObject2),
            2 => Find(map?.CamouflagableTileObject3) ?? Find(theme?.CamouflagableTileObject3),
            _ => Find(map?.CamouflagableTileObject1) ?? Find(theme?.CamouflagableTileObject1),
        };

        Sprite? Find(int? block) => MapObjectsTable.GetTableRow(block ?? 0) is { } row ? view.Art.Object(row.Visual) : null;
    }

    private sealed class Disguise(PlayerView player, object? sender, Sprite? look)
    {
        public PlayerView Player => player;
        public object? Sender => sender;
        public Sprite? Look => look;
        public float EndsFrom { get; set; }
        public float EndsIn { get; set; }
    }
}
