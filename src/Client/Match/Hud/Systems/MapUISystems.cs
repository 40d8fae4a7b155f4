using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.World;
using Kiv.Tables.Guides;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <param name="Value">True to show the small map, false for the large one.</param>
public sealed record ActiveMinimapEventData(bool Value) : IKivEventData;

/// <summary>
/// A small picture of the board with a countdown for the safe zone. Its button switches between the small and the large map.
/// </summary>
public abstract class MapUISystem(bool isSmall) : GameUISystem
{
    private bool _isSmallChosen = true;

    public bool IsShown => Model.Active;

    protected ProxyData_MapUI Model { get; private set; } = null!;
    protected Minimap Board { get; private set; } = null!;

    public override void Update(float delta)
    {
        // Both maps receive the key press, so only the small one handles it.
        var input = Token.View.Host.Input;
        if (isSmall && IsActivated && (input.WasPressed(Key.M) || input.WasPressed(PadButton.LeftStick)))
            Core.Events.SendEvent(new ActiveMinimapEventData(!_isSmallChosen));
        // The map is hidden if the screen already shows the whole board.
        Model.Active.Value = IsActivated && Core.GameModeConfig.ScoringShowMinimap == 1 && _isSmallChosen == isSmall && !Token.View.Camera.SeesWholeBoard;
        Model.MagneticGaugeRoot.Value = Info.MagneticZoneProgressActive;
        Model.MagneticGauge.SetFillAmount?.Invoke(Info.MagneticZoneProgress.Value);
    }

    /// <summary>Switches to the small map, because the large one would cover the close-up at the end of the match.</summary>
    public override void OnMatchEnd() => _isSmallChosen = true;

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        Model = (isSmall ? Info.MinimapUIHolder : Info.CentermapUIHolder).Open<ProxyData_MapUI>();
        Board = Model.Object.Find<Minimap>(includeInactive: true)!;
        Board.Show(Token.View);
        Model.SwapButton.OnPointerDown = () => Core.Events.SendEvent(new ActiveMinimapEventData(!isSmall));
        Listen<ActiveMinimapEventData>(chosen => _isSmallChosen = chosen.Value);
    }
}

/// <summary>The small map in a corner of the screen. It scrolls with the watched player in its middle.</summary>
[HudSystem(EGameUISystemType.kMinimap)]
public sealed class MinimapUISystem() : MapUISystem(isSmall: true);

/// <summary>The large map, which shows the whole board in the middle of the screen.</summary>
[HudSystem(EGameUISystemType.kCenterMap)]
public sealed class CentermapUISystem() : MapUISystem(isSmall: false)
{
    private static readonly Vector2 Rim = new(24);

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        base.OnInitialize(row);
        Model.Window.SetValue(Command.kSizeDelta, new Vector2(Core.Width, Core.Height) * Board.PixelPerTile + Rim);
    }
}

public sealed class ProxyData_MapUI : ProxyData
{
    public readonly BoolField Active = new();
    public readonly JOVRectTransformField Window = new();
    public readonly BoolField MagneticGaugeRoot = new();
    public readonly SpriteField MagneticGauge = new();
    public readonly ButtonField SwapButton = new();
}
