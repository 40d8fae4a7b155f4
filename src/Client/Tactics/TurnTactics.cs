using static Kiv.Client.Tactics.MessagePopupPanel;
using static Kiv.Client.Tactics.TurnTacticsLogic;

namespace Kiv.Client.Tactics;

/// <summary>
/// A board game in which two teams of two players share one screen. This class leads from the first message through the rounds to the end.
/// Nothing is saved.
/// </summary>
public sealed class TurnTactics : Component, IUpdate
{
    private Random _random = null!;
    private Action _leave = null!;
    private InitialPopupPanel _setup = null!;
    private TurnTacticsView _view = null!;
    private HashSet<int>? _water;

    /// <summary>Null until the first game starts.</summary>
    public TurnTacticsLogic Logic { get; private set; } = null!;

    /// <summary>Null between two turns.</summary>
    public PlayerTurn? Current { get; private set; }

    public static TurnTactics Open(Random random, Action leave)
    {
        var game = new SceneObject("TurnTactics").Add<TurnTactics>();
        (game._random, game._leave, game._setup) = (random, leave, new(random));
        game.Welcome();
        return game;
    }

    public void Update() => _view.Update(Host.Clock.Time);

    private void Welcome()
    {
        var screen = KivUIs.Instance.Open<ProxyData_Tactics>(UISlotType.kTactics_Board);
        _view = new(screen, OnMapClick);
        foreach (var bubble in screen.ExecuteBubbles)
            bubble.Button.Value = OnBubbleClick;
        screen.FinishTurn.Value = () => ShowYesNo(I18N.Get("TACTICS:MSG_FINISH"), FinishTurn);
        screen.ResetTurn.Value = () => ShowYesNo(I18N.Get("TACTICS:MSG_RESET"), () => StartPlayerTurn(Current!.Player));
        screen.NextTurnButton.Value = OnNextTurn;
        ShowOk(I18N.Get("TACTICS:MSG_WELCOME"), StartCharacterSetting);
    }

    private void StartCharacterSetting() => _setup.Show(players =>
    {
        _random.Shuffle(players);
        Logic = new(MapDef.Meadow, players, _random);
        Announce(0);
    });

    private void Announce(int order)
    {
        Redraw();
        var round = Logic.Turn + 1;
        if (Logic.CheckFinish())
            GameOver();
        else if (Logic.Players.ElementAtOrDefault(order) is not { } player)
            ShowOk(I18N.Format("TACTICS:MSG_ACTION", round), CommitAction);
        else if (player.DeadTurn is { } dead)
            ShowOk(I18N.Format("TACTICS:MSG_DEAD", round, player.Info.Name, dead + RESURRECT_TURN + 1 - Logic.Turn), () => Announce(order + 1));
        else if (player.BubbledTurn is { } trapped)
            ShowOk(I18N.Format("TACTICS:MSG_TRAPPED", round, player.Info.Name, trapped + BUBBLE_OUT_TURN + 1 - Logic.Turn), () => StartPlayerTurn(player));
        else
            ShowOk(I18N.Format("TACTICS:MSG_TURN", round, player.Info.Name), () => StartPlayerTurn(player));
    }

    private void GameOver()
    {
        Show(I18N.Format("TACTICS:MSG_GAME_OVER", Logic.Turn, Logic.GetTeamScore(0), Logic.GetTeamScore(1)),
            ("TACTICS:WORD_AGAIN", StartCharacterSetting), ("TACTICS:WORD_LEAVE", _leave));
    }

    private void StartPlayerTurn(Player player)
    {
        Current = new(Logic, player);
        Redraw();
        _view.Select(Current.Coord);
    }

    private void OnMapClick(int coord)
    {
        if (Current == null)
            return;
        if (!Current.TryMoveTo(coord))
            ShowOk(I18N.Format("TACTICS:MSG_CANNOT_MOVE", GetLogicColumn(coord), GetLogicRow(coord)));
        Redraw();
    }

    private void OnBubbleClick()
    {
        if (!Current!.TryPutBubble())
            ShowOk(I18N.Format("TACTICS:MSG_OCCUPIED", GetLogicColumn(Current.Coord), GetLogicRow(Current.Coord)));
        Redraw();
    }

    private void FinishTurn()
    {
        var turn = Current!;
        Current = null;
        turn.Finish();
        Announce(Logic.Players.IndexOf(turn.Player) + 1);
    }

    private void CommitAction()
    {
        _water = Logic.CommitAction();
        Redraw();
    }

    private void OnNextTurn()
    {
        _water = null;
        Logic.EndTurn();
        Announce(0);
    }

    private void Redraw() => _view.Show(Logic, Current, _water);
}
