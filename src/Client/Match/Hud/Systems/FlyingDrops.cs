using System.Numerics;
using Kiv.Engine.Drawing;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>Drops that appear where a player was popped and then fly to the score that they increase.</summary>
internal sealed class FlyingDrops(ProxyData_ScoreBoard.Drop[] models)
{
    private const float Swelling = 0.25f, Flight = 0.45f, Largest = 1.6f;

    private readonly List<Drop> _flying = [];

    public int Count => _flying.Count;

    /// <summary>Starts a drop. Returns false if too many drops are flying already. Both positions are in units of the interface.</summary>
    public bool TryAdd(Vector2 from, Vector2 to, Sprite? picture, Action? landed)
    {
        if (Array.Find(models, static model => !model.Shown) is not { } free)
            return false;
        (free.Picture.Value, free.Shown.Value) = (picture, true);
        _flying.Add(new Drop(free, from, to, landed));
        Place(_flying[^1]);
        return true;
    }

    public void Update(float delta)
    {
        for (var i = _flying.Count - 1; i >= 0; i--)
        {
            var drop = _flying[i];
            drop.Time += delta;
            Place(drop);
            if (drop.Time < Swelling + Flight)
                continue;
            drop.Model.Shown.Value = false;
            _flying.RemoveAt(i);
            drop.Landed.SafeInvoke();
        }
    }

    private static void Place(Drop drop)
    {
        var swollen = Math.Clamp(drop.Time / Swelling, 0, 1);
        var way = Math.Clamp((drop.Time - Swelling) / Flight, 0, 1);
        drop.Model.Place.SetValue(Command.kPosition, Vector2.Lerp(drop.From, drop.To, way * way * way));
        drop.Model.Place.SetValue(Command.kScale, new Vector3(1 + (Largest - 1) * swollen * (1 - way)));
    }

    private sealed record Drop(ProxyData_ScoreBoard.Drop Model, Vector2 From, Vector2 To, Action? Landed)
    {
        public float Time { get; set; }
    }
}
