/*
 * Copies the state of a tactics match into the fields of a screen object and passes clicks on
 * cells to a callback. Show rewrites the board, the pieces and the player panels, with values from
 * the current turn where it has them and from the match logic otherwise. Update only animates the
 * glow of the cells that the last Show stored, so other changes appear only after another call of
 * Show. Callers number cells as the logic does, and CellAt translates that to the screen's order.
 */
using System.Numerics;
using Kiv.Engine.Ui;
using static Kiv.Client.Tactics.ResourceReference;
using static Kiv.Client.Tactics.TurnTacticsLogic;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Tactics;

/// <summary>
/// Draws the board and its panels for the current state of the game and of the turn. The keys and the game pad select the cells.
/// </summary>
internal sealed class TurnTacticsView
{
    private const float CellSize = 52, PanelOffset = 476, GlowPeriod = 1.5f;

    private static readonly Color Glowing = Color.Parse("#00B84A"), DeadTint = new(0.2f, 0.2f, 0.2f, 1), Unusable = Color.Parse("#FF4040");

    private readonly ProxyData_Tactics _screen;
    /// <summary>
    /// Indexed by the logic's coord, unlike _screen.Cells, which needs PlaceOf(coord).
    /// </summary>
    private readonly SceneObject?[] _cellObjects = new SceneObject?[COLS * ROWS];
    private Dictionary<int, int>? _movable;
    private double? _glowStart;

    public TurnTacticsView(ProxyData_Tactics screen, Action<int> onMapClick)
    {
        _screen = screen;
        foreach (var coord in Enumerable.Range(0, COLS * ROWS))
        {
            CellAt(coord).Floor.Value = FloorAt(coord);
            // The foreach gives each lambda its own coord. With the shared variable of a for loop,
            // each button would report COLS * ROWS.
            CellAt(coord).Button.Value = () => onMapClick(coord);
            // The search must come before the renaming, which replaces the name it looks for. A
            // missing cell object throws in the next line, not later in Select.
            _cellObjects[coord] = screen.Object.FindName($"Cell_{PlaceOf(coord)}", includeInactive: true);
            _cellObjects[coord]!.Name = $"Cell({GetLogicColumn(coord)}x{GetLogicRow(coord)})";
        }
    }

    /// <param name="water">The cells with water while bubbles burst. Null at all other times.</param>
    public void Show(TurnTacticsLogic logic, PlayerTurn? turn, HashSet<int>? water)
    {
        (_screen.BoardActive.Value, _screen.NextTurnActive.Value) = (true, water != null);
        _screen.LeftScoreText.Value = I18N.Format("TACTICS:WORD_LEFT_SCORE", logic.GetTeamScore(0));
        _screen.RightScoreText.Value = I18N.Format("TACTICS:WORD_RIGHT_SCORE", logic.GetTeamScore(1));
        for (var coord = 0; coord < COLS * ROWS; coord++)
        {
            // A null from the turn means that it has nothing of its own for this cell, so the
            // logic's value shows.
            ShowCell(CellAt(coord), turn?.ObjectAt(coord) ?? logic.Cells[coord], turn?.BubbleAt(coord) ?? logic.BubbleAt(coord), logic.Turn);
            CellAt(coord).BurstActive.Value = water?.Contains(coord) == true;
        }
        // Compares references, not contents: the pulse restarts when the turn supplies another
        // dictionary, and goes on if the same one is modified.
        if (_movable != turn?.Movable)
            (_movable, _glowStart) = (turn?.Movable, null);
        ShowPieces(logic, turn);
        foreach (var (order, player) in logic.Players.Index())
        {
            var (phase, isCurrent) = (_screen.Phases[order], player == turn?.Player);
            phase.PlayerName.Value = player.Info.Name;
            phase.Background.ColorValue = ColorOf(player.Team).WithAlpha(isCurrent ? 1 : 0.3f);
            ShowInfo(_screen.Infos[player.Info.ID], player, player.Stats);
            // The current player's panel is hidden here because ShowTurn fills the TurnPlayer
            // panel with the stats of the turn instead.
            _screen.Infos[player.Info.ID].Shown.Value = !isCurrent;
        }
        _screen.TurnPlayer.Shown.Value = turn != null;
        if (turn != null)
            ShowTurn(turn);
    }

    public void Select(int coord) => EventSystem.Current?.Select(_cellObjects[coord]);

    /// <summary>Call this once a frame. The cells in reach pulse, and the pulse begins with the full green.</summary>
    public void Update(double now)
    {
        // Subtracts as double before the cast, so a large clock value loses no precision. At 0 s
        // the cosine gives intensity 1 (green), at 0.75 s it gives 0 (white).
        var intensity = (MathF.Cos((float)(now - (_glowStart ??= now)) * MathF.Tau / GlowPeriod) + 1) / 2;
        // The floor is green too, so the pulse changes to white to stay visible.
        var glow = Color.Lerp(Color.White, Glowing, intensity);
        for (var coord = 0; coord < COLS * ROWS; coord++)
            CellAt(coord).Glow.ColorValue = glow.WithAlpha(_movable?.ContainsKey(coord) == true ? 0.75f : 0);
    }

    /// <summary>
    /// Mirrors the rows and keeps the column: row 0 becomes ROWS - 1. Applying it twice gives the
    /// first coord again.
    /// </summary>
    private static int PlaceOf(int coord) => GetCoord(GetLogicColumn(coord), ROWS - 1 - GetLogicRow(coord));

    private static void ShowCell(ProxyData_Tactics.CellView cell, ObjectType thing, Bubble? bubble, int round)
    {
        cell.Thing.Value = Of(thing);
        cell.BlockActive.Value = !thing.CanPass();
        cell.ItemActive.Value = thing.IsItem();
        cell.BubbleActive.Value = bubble != null;
        if (bubble == null)
            return;
        cell.Bubble.Value = BubbleOf(bubble.Owner.Team);
        // The second number is the turns left: a bubble placed in turn 4 shows BUBBLE_BURST_TURN -
        // 2 in turn 6.
        cell.BubbleInfo.Value = I18N.Format("TACTICS:MSG_BUBBLE", bubble.Power, bubble.PlacedTurn + BUBBLE_BURST_TURN - round);
    }

    private static void ShowInfo(ProxyData_Tactics.PlayerInfoPanel panel, Player player, Stats stats)
    {
        panel.PlayerName.Value = player.Info.Name;
        panel.InBubble.Value = player.InBubble;
        panel.Background.ColorValue = ColorOf(player.Team);
        panel.PlayerIcon.Value = Of(player.Info.CharType);
        panel.PlayerIcon.ColorValue = player.IsDead ? DeadTint : Color.White;
        var max = player.CharAttr.Max;
        panel.PlayerAttr.Value = $"B {Bar(stats.Bubble, max.Bubble)}\nP {Bar(stats.Power, max.Power)}\n"
            + $"S {Bar(stats.Speed, max.Speed)}\nA {Bar(stats.Action, max.Action)}";

        // Value 2 of 5 gives [OOXXX]. The value must lie between 0 and max, because a negative
        // repeat count throws.
        static string Bar(int value, int max) => $"[{new string('O', value)}{new string('X', max - value)}]";
    }

    private ProxyData_Tactics.CellView CellAt(int coord) => _screen.Cells[PlaceOf(coord)];

    private void ShowPieces(TurnTacticsLogic logic, PlayerTurn? turn)
    {
        // False sorts before true, so the current player gets the last piece. Pieces can change
        // owners between calls, so the loop sets each field again.
        var players = logic.Players.OrderBy(player => player == turn?.Player).ThenByDescending(CoordOf);
        foreach (var (piece, player) in _screen.Pieces.Zip(players))
        {
            var coord = CoordOf(player);
            piece.Shown.Value = !player.IsDead;
            piece.InBubble.Value = player.InBubble;
            piece.Face.Value = Of(player.Info.CharType);
            (piece.Name.Value, piece.Name.ColorValue) = (player.Info.Name, ColorOf(player.Team));
            piece.Place.SetValue(Command.kAnchorPosition, new Vector2(GetLogicColumn(coord), GetLogicRow(coord)) * CellSize);
        }

        // During a turn, the moving player's position comes from the turn, not from the player.
        int CoordOf(Player player) => player == turn?.Player ? turn.Coord : player.Coord;
    }

    private void ShowTurn(PlayerTurn turn)
    {
        var (player, hand) = (turn.Player, turn.Player.SkillsInHand);
        ShowInfo(_screen.TurnPlayer, player, turn.Stats);
        _screen.TurnPlace.SetValue(Command.kAnchorPosition, new Vector2(player.Team == 0 ? -PanelOffset : PanelOffset, 0));
        foreach (var (i, button) in _screen.ExecuteBubbles.Index())
            button.Shown.Value = i < turn.BubbleLeft;
        foreach (var (i, card) in _screen.SkillDecks.Index())
        {
            card.Shown.Value = i < hand.Count;
            // Starts a new group where the skill differs from the one before: A, A, B gets spacing
            // at 0 and 2. Equal skills must be adjacent in the hand to form one group.
            card.SpacingBefore.Value = i < hand.Count && (i == 0 || hand[i] != hand[i - 1]);
            if (i < hand.Count)
            {
                card.SkillIcon.Value = Of(hand[i]);
                card.SkillIcon.ColorValue = SkillInfo.Get(hand[i]).CanUse(player) ? Color.White : Unusable;
            }
        }
    }
}
