using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Input;

namespace Kiv.Journeys.Tutorials;

/// <summary>Plays a tutorial as a person does: it reads what is asked, and answers by real keys and clicks. It is granted nothing.</summary>
public sealed class PlayerBot(Driver game)
{
    /// <summary>The name of the picture that follows a task.</summary>
    public const string Outcome = "outcome";

    /// <summary>A tutorial that asks for nothing new for this many seconds counts as stuck.</summary>
    private const float Patience = 70;

    private const int FramesToRead = 12, FramesToSeeOutcome = 40, WhimsEndAtLoss = 4;

    private readonly HashSet<Key> _held = [];
    private readonly HashSet<Goal> _seen = [];
    private IEnumerator<Key?>? _deeds;
    private OpenRequest? _request;
    private int _frames;
    private int _outcomeIn;

    /// <summary>Loses each free exercise once, where the script says how or time runs out.</summary>
    public bool FailsOnce { get; init; } = true;

    public bool AimsByPointer { get; init; }

    /// <summary>Seconds by which it is late whenever it has waited for the right moment.</summary>
    public float Reaction { get; init; }

    /// <summary>With it, the bot presses keys at random for a while before it does what it is asked for.</summary>
    public Random? Whims { get; init; }

    /// <summary>Whether each task and what comes of it gets a picture.</summary>
    public bool ShootsTasks { get; init; } = true;

    public bool ShootsLines { get; init; } = true;

    /// <summary>All that was asked for, by its text's key or its control's name.</summary>
    public List<string> Asked { get; } = [];

    /// <summary>Exercises that were to be lost once, and never came a second time.</summary>
    public HashSet<Goal> Unlost { get; } = [];

    /// <summary>How often an exercise came again.</summary>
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
        if (request is GoalRequest asked && !_seen.Add(asked.Goal))
            Losses++;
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
        else
            Hold(request is ConfirmRequest && _held.Count == 0 ? Key.Return : null);
    }

    private Key? NextKey(GoalRequest request)
    {
        if (Whims != null && Losses < WhimsEndAtLoss && _frames == FramesToRead + 1)
            _deeds = BotHands.Fumble(Whims).GetEnumerator();
        _deeds ??= new BotHands(request.Game, AimsByPointer ? game : null, Reaction)
            .Play(FailsOnce ? request.Failure ?? request.Goal.Solution : request.Goal.Solution).GetEnumerator();
        if (_deeds.MoveNext())
            return _deeds.Current;
        _deeds = null;
        return null;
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
