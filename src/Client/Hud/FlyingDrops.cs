/*
 * Moves a fixed set of drops from the view model of the score board. Add takes a drop that isn't
 * shown, Update ages each one and lets Place compute its position and size, and a drop that has
 * arrived is hidden and so free again. Start must come before Add, as it supplies the board and
 * the colors.
 */
using System.Numerics;
using Kiv.Client.Ui.Framework.Root;
using Command = Kiv.Client.Ui.Framework.Binding.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Hud;

/// <summary>Drops that swell where somebody was popped and then fly to the score they add to.</summary>
internal sealed class FlyingDrops
{
    /// <summary>
    /// In seconds, apart from the largest scale; a drop lives for 0.7 seconds in all.
    /// </summary>
    private const float Swelling = 0.25f, Flight = 0.45f, Largest = 1.6f;

    private readonly List<Drop> _flying = [];
    private ProxyData_ScoreBoard _board = null!;
    private int[] _colors = [];

    public int Count => _flying.Count;

    public void Start(ProxyData_ScoreBoard board, IEnumerable<int> teams)
    {
        _board = board;
        // Indexed by side, so the teams must come in the same order as the board's sides.
        _colors = [.. teams.Select(HudToken.GetColor)];
    }

    /// <param name="from">Part of the view, from its lower left corner.</param>
    public void Add(Vector2 from, int side)
    {
        var free = Array.FindIndex(_board.Drops, drop => !drop.Shown);
        // With all drops in the air, a further one is left out.
        if (free < 0)
            return;
        var model = _board.Drops[free];
        model.Picture.Value = Pictures.Hud($"portrait_{_colors[side]}_sign");
        model.Shown.Value = true;
        // Moves the origin to the center: 0.75 across a canvas 1000 wide becomes 250.
        _flying.Add(new Drop(model, (from - new Vector2(0.5f)) * KivUIs.Instance.GetCanvasSize, side));
        // Placed at once, or it would show where its last flight ended until the next Update.
        Place(_flying[^1]);
    }

    public void Update(float delta)
    {
        // Runs backwards, so that removing a drop doesn't skip another.
        for (var i = _flying.Count - 1; i >= 0; i--)
        {
            var drop = _flying[i];
            drop.Time += delta;
            Place(drop);
            if (drop.Time < Swelling + Flight)
                continue;
            drop.Model.Shown.Value = false;
            _flying.RemoveAt(i);
        }
    }

    private void Place(Drop drop)
    {
        var swollen = Math.Clamp(drop.Time / Swelling, 0, 1);
        var way = Math.Clamp((drop.Time - Swelling) / Flight, 0, 1);
        // Asked for at each step, so the flight follows a board that moves.
        var target = _board.Sides[drop.Side].Place.GetPosition();
        // The cube starts slowly and ends fast: after half the flight time only an eighth of the
        // way is done.
        var place = Vector2.Lerp(drop.From, new Vector2(target.X, target.Y), way * way * way);
        drop.Model.Place.SetValue(Command.kPosition, place);
        // Grows from 1 to 1.6 before the flight, is 1.3 halfway through it and lands at 1.
        drop.Model.Place.SetValue(Command.kScale, new Vector3(1 + (Largest - 1) * swollen * (1 - way)));
    }

    private sealed class Drop(ProxyData_ScoreBoard.Drop model, Vector2 from, int side)
    {
        public ProxyData_ScoreBoard.Drop Model => model;
        public Vector2 From => from;
        public int Side => side;
        public float Time;
    }
}
