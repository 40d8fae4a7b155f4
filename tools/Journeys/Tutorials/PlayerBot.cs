using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Simulation.Players;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Tutorials;

/// <summary>
/// Plays a tutorial as a person does. The bot reads what the tutorial asks for, and answers with real
/// keys and clicks. It has no special abilities.
/// </summary>
public sealed class PlayerBot(Driver game)
{
    /// <summary>The name of the picture that is taken after a task.</summary>
    public const string Outcome = "outcome";

    /// <summary>If a tutorial asks for nothing new for this many seconds, it counts as stuck.</summary>
    private const float Patience = 70;

    private const int FramesToRead = 12, FramesToSeeOutcome = 40, WhimsEndAtLoss = 4, FramesToCross = 20;

    private readonly HashSet<Key> _held = [];
    private readonly HashSet<Goal> _seen = [];
    private IEnumerator<Key?>? _deeds;
    private OpenRequest? _request;
    private int _frames;
    private int _outcomeIn;
    private Player? _runner;
    private StCellCoord? _marked;
    private int _crossed = FramesToCross;

    /// <summary>
    /// Whether the bot fails once in each exercise that allows it, either as the script describes or by letting the time run out.
    /// </summary>
    public bool FailsOnce { get; init; } = true;

    /// <summary>Whether the bot uses only the mouse.</summary>
    public bool PlaysByMouse
    {
        get;
        init => (field, game.Hands) = (value, value ? Hands.Mouse : game.Hands);
    }

    /// <summary>How many seconds the bot is late whenever it waits for the right moment.</summary>
    public float Reaction { get; init; }

    /// <summary>If this is set, the bot presses random keys for a while before it does its task.</summary>
    public Random? Whims { get; init; }

    /// <summary>
    /// If this is set, the bot doesn't stop when it first comes to a marked cell. It runs on, and presses all buttons this many frames later.
    /// </summary>
    public int? PressesOnTheRun { get; init; }

    /// <summary>Whether a picture is taken of each task and its result.</summary>
    public bool ShootsTasks { get; init; } = true;

    public bool ShootsLines { get; init; } = true;

    /// <summary>Everything that the tutorial has asked for, by the key of its text or the name of its control.</summary>
    public List<string> Asked { get; } = [];

    /// <summary>Exercises in which the bot was supposed to fail once, but which were never repeated.</summary>
    public HashSet<Goal> Unlost { get; } = [];

    /// <summary>How often exercises were repeated.</summary>
    public int Losses { get; private set; }

    public void PlayUntil(Func<bool> isOver)
    {
        List<string> lacks = [];
        Debug.Written += NoteLack;
        try
        {
            for (var total = 0; !isOver(); total++)
            {
                game.Check(lacks.Count == 0, $"the tutorial has all it needs: {string.Join(" ", lacks)}");
                if (_frames * Driver.Frame > Patience || total * Driver.Frame > 10 * Patience)
                    game.Check(false, $"the tutorial goes on. {DescribeStall()}");
                Step();
            }
            Hold(null);
        }
        finally
        {
            Debug.Written -= NoteLack;
        }

        void NoteLack(LogKind kind, string message)
        {
            if (kind == LogKind.Warning && (message.Contains("speech table") || message.Contains("guide didn't find")))
                lacks.Add(message);
        }
    }

    private static string NameOf(OpenRequest? request) => request switch
    {
        GoalRequest goal => goal.What,
        ConfirmRequest confirm => confirm.What,
        TargetRequest target => target.Name,
        _ => "nothing",
    };

    private string DescribeStall() => $"It waits for {NameOf(_request)}, after {string.Join(", ", Asked.TakeLast(3))}. "
        + string.Join(" ", game.Host.Root.Find<MatchScript>()?.GameCon.Players.Select(static player => player.ToString()) ?? []);

    private void Step()
    {
        if (!ReferenceEquals(_request, OpenRequest.Current))
            Notice(OpenRequest.Current);
        if (game.IsShown(UISlotType.kGlobal_NetworkPendingUI) || game.IsShown(UISlotType.kGlobal_Network_OkCancelMessageBox))
        {
            // The screen is blocked until the server has answered.
            game.Run();
            return;
        }
        if (--_outcomeIn == 0 && _request == null && ShootsTasks)
            game.Shot(Outcome);
        if (PressesOnTheRun != null && RunsAcross())
            return;
        if (++_frames < FramesToRead || _request == null)
            Hold(null);
        else if (_frames == FramesToRead && (_request is ConfirmRequest ? ShootsLines : ShootsTasks))
            game.Shot(NameOf(_request).Split(':', '/')[^1].ToLowerInvariant());
        else
            Answer(_request);
    }

    private void Notice(OpenRequest? request)
    {
        if (_request is GoalRequest)
            _outcomeIn = FramesToSeeOutcome;
        if (request is GoalRequest { Failure: not null } first)
            Unlost.Add(first.Goal);
        else if (request is GoalRequest again)
            Unlost.Remove(again.Goal);
        if (request is GoalRequest { What: not "" } task && I18N.Get(task.What) is var text)
        {
            // A player who has just walked off the place that the task names must go back first.
            var isAway = task.Goal.Solution is [Deed.Go go, ..] && task.Game.GameLogic.MyPlayer!.TargetCoord != go.Cell;
            game.Check(isAway || TutorialKeys.Marks.All(mark => !text.Contains(mark.Mark) || !task.Game.IsLocked(mark.Part)), $"the buttons in “{text}” work");
        }
        if (request is GoalRequest asked && !_seen.Add(asked.Goal))
            Losses++;
        else if (request is GoalRequest { Goal.Solution: { Count: <= 2 } and [Deed.Go way, ..] } walk)
            (_runner, _marked) = (walk.Game.GameLogic.MyPlayer, way.Cell);
        (_request, _deeds, _frames) = (request, null, 0);
        if (request != null)
            Asked.Add(NameOf(request));
    }

    private void Answer(OpenRequest request)
    {
        if (request is TargetRequest { Key: { } key } && game.Hands != Hands.Mouse)
            Hold(GameKey.KeyOf(key));
        else if (request is TargetRequest target && game.IsShown(target.Name))
            game.Click(target.Name);
        else if (request is GoalRequest goal)
            Hold(NextKey(goal));
        else if (PlaysByMouse && game.IsShown(UISlotType.kGuide_GuidePopup))
            game.Click("GuidePopupOk");
        else if (PlaysByMouse)
            game.ClickPointer();
        else
            Hold(request is ConfirmRequest && _held.Count == 0 ? Key.Return : null);
    }

    private Key? NextKey(GoalRequest request)
    {
        if (Whims != null && Losses < WhimsEndAtLoss && _frames == FramesToRead + 1)
            _deeds = BotHands.Fumble(Whims).GetEnumerator();
        _deeds ??= (PlaysByMouse ? new MouseHands(request.Game, game, Reaction) : new BotHands(request.Game, Reaction))
            .Play(FailsOnce ? request.Failure ?? request.Goal.Solution : request.Goal.Solution).GetEnumerator();
        if (_deeds.MoveNext())
            return _deeds.Current;
        _deeds = null;
        return null;
    }

    /// <summary>Runs a frame with the same keys if the player is just crossing a marked cell.</summary>
    private bool RunsAcross()
    {
        if (_marked != null && _runner!.TargetCoord == _marked && _held.Count > 0)
            (_marked, _crossed) = (null, 0);
        if (_crossed >= FramesToCross)
            return false;
        var isPress = _crossed++ == PressesOnTheRun;
        game.Tell([.. BotHands.Buttons.Where(_ => isPress || _crossed == PressesOnTheRun + 2).Select(key => new KeyEvent(key, isPress))]);
        return true;
    }

    /// <summary>Runs a frame with only that key down.</summary>
    private void Hold(Key? key)
    {
        List<InputEvent> events = [.. _held.Where(held => held != key).Select(static held => new KeyEvent(held, IsDown: false))];
        _held.RemoveWhere(held => held != key);
        if (key is { } wanted && _held.Add(wanted))
            events.Add(new KeyEvent(wanted, IsDown: true));
        game.Tell([.. events]);
    }
}
