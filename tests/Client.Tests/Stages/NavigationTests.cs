/*
 * Moves through stages and screens in a headless client and compares the hooks that ran, in their
 * order, with the expected ones. The nested classes write their hook calls to the static CallLog,
 * where + means entered and - means left; Calls runs a frame, then returns and empties the log.
 * Stages change while a frame runs, so a test has to run one before it checks them. The
 * constructor registers the nested classes and drops the calls of the start.
 */
using Kiv.Client.Stages;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Xunit;
using static Kiv.Client.Stages.StageEnum;
using static Kiv.Client.Stages.UISceneManager;

namespace Kiv.Client.Tests.Stages;

public sealed class NavigationTests : IDisposable
{
    /// <summary>
    /// Static because the container gets the nested classes as types, so their instances hold no
    /// reference to the test.
    /// </summary>
    private static readonly List<string> CallLog = [];
    private readonly ClientHost _game = new();

    public NavigationTests()
    {
        // GetNestedTypes without flags returns public types alone, so a new stage or screen must
        // be public to be registered.
        GameStageContainer.Instance.Initialize(types: typeof(NavigationTests).GetNestedTypes());
        // Comparing the null just assigned with null yields true: going back is enabled, with no
        // behaviour that replaces the normal step. The handler is static and one test changes it,
        // so it is set again before each test.
        EnabledBackBtn = (out behaviour) => (behaviour = null) == null;
        Calls();
    }

    private static string History => string.Join(' ', Scenes.Select(scene => scene.GetType().Name));

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// A row holds the moves, the history after them and the calls of the last move. In "Lobby Shop
    /// Play back", Shop stays in the history while Play runs, so going back enters Lobby and opens
    /// Shop again.
    /// </summary>
    [Theory]
    [InlineData("Login Lobby", "Launch Login Lobby", "-Login +Lobby")]
    [InlineData("Play", "Launch Login Lobby Play", "-Launch +Play")]
    [InlineData("Lobby Shop Mail", "Launch Lobby Shop Mail", "close:Shop open:Mail")]
    [InlineData("Lobby Shop Mail Shop", "Launch Lobby Shop", "close:Mail open:Shop")]
    [InlineData("Lobby Shop Mail back", "Launch Lobby Shop", "close:Mail open:Shop")]
    [InlineData("Lobby Shop back", "Launch Lobby", "close:Shop backward:Lobby returned:Lobby")]
    [InlineData("Lobby back", "Launch Lobby", "")]
    [InlineData("Lobby Shop Play back", "Launch Lobby Shop", "-Play +Lobby open:Shop")]
    [InlineData("Lobby Shop Play <Lobby", "Launch Lobby", "-Play +Lobby backward:Lobby")]
    [InlineData("Lobby Shop Mail <Lobby", "Launch Lobby", "close:Mail backward:Lobby returned:Lobby")]
    [InlineData("Lobby <Lobby", "Launch Lobby", "")]
    [InlineData("Lobby Play Launch", "Launch", "-Play +Launch")]
    [InlineData("Lobby ModeSelect", "Launch Lobby", "")]
    public void The_last_move_has_these_effects(string moves, string history, string calls)
    {
        var last = "";
        foreach (var move in moves.Split(' '))
        {
            // Screens are opened, "<" rewinds and other words go forward. For "<Lobby" the slice
            // is "Lobby", which parses as kLobby. Play needs its own arm because its enum member
            // is kGamePlay.
            _ = move switch
            {
                "back" => MoveBack() == EMoveBackResult.kSucceeded,
                "Shop" => Open<Shop>(),
                "Mail" => Open<Mail>(),
                "Play" => MoveNext(kGamePlay),
                ['<', .. var stage] => Rewind(Enum.Parse<StageEnum>("k" + stage)),
                _ => MoveNext(Enum.Parse<StageEnum>("k" + move)),
            };
            // Every move gets its own frame, and overwriting the value leaves the calls of the
            // last one.
            last = Calls();
        }
        Assert.Equal((history, calls, EMoveState.kNotMoving), (History, last, MoveState));
    }

    [Fact]
    public void Changes_of_one_frame_run_in_order()
    {
        MoveNext(kGamePlay);
        Calls();
        // Lobby isn't in the history yet, but the rewind enters it all the same. The move to Play
        // queued behind it then runs in the same frame.
        Rewind(kLobby);
        MoveNext(kGamePlay);
        Assert.Equal("-Play +Lobby backward:Lobby -Lobby +Play", Calls());
        MoveBack();
        Open<Shop>();
        MoveNext(kGamePlay);
        Calls();
        MoveBack();
        // Rewind calls Lobby's hooks before the stage change that MoveBack requested, so they come
        // ahead of -Play. Shop has left the history by then and isn't opened again.
        Rewind(kLobby);
        Assert.Equal("backward:Lobby returned:Lobby -Play +Lobby", Calls());
    }

    [Fact]
    public void A_stage_is_left_when_its_task_has_concluded_or_for_the_launcher()
    {
        var batch = new AsyncResult<bool>.Concluder();
        // The move to Login stays pending while this task is open, so the next frame logs nothing.
        // Concluding it lets the following frame change the stage.
        GameStageContainer.GetScene(kLaunch)!.AddFinalizeTask(batch.Request);
        MoveNext(kLogin);
        Assert.Equal("", Calls());
        batch.Conclude(true);
        Assert.Equal("-Launch +Login", Calls());

        // This task never concludes, so the move to Lobby can't go ahead. Rewinding to Launch
        // doesn't wait for it and also discards that move: +Lobby never appears.
        GameStageContainer.GetScene(kLogin)!.AddFinalizeTask(new AsyncResult());
        MoveNext(kLobby);
        Rewind(kLaunch);
        Assert.Equal("-Login +Launch backward:Launch", Calls());
        MoveNext(kLogin);
        Assert.Equal("-Launch +Login", Calls());
    }

    [Fact]
    public void A_screen_that_refuses_or_fails_to_close_leaves_the_history_usable()
    {
        MoveNext(kLobby);
        Open<Shop>();
        var shop = (Shop)GetLastScene()!;
        shop.MayClose = () => false;
        Assert.Equal(EMoveBackResult.kFailedTransition, MoveBack());
        // The exception passes through MoveBack to the caller. Shop must still be the last entry
        // afterwards, or the final MoveBack would skip it.
        shop.MayClose = () => throw new InvalidOperationException();
        Assert.Throws<InvalidOperationException>(() => MoveBack());
        shop.MayClose = () => true;
        Assert.Equal("Launch Lobby Shop", History);
        Assert.Equal(EMoveBackResult.kSucceeded, MoveBack());
    }

    [Fact]
    public void The_back_button_decides_unless_the_entry_ignores_it()
    {
        MoveNext(kLobby);
        Open<Shop>();
        Open<Mail>();
        // Now there is a behaviour, so MoveBack runs it and reports kInBackwardPreMove instead of
        // success. The tuple reads History after that call, when the inner MoveBack has removed
        // Mail, and nothing more.
        EnabledBackBtn = (out behaviour) => (behaviour = () => MoveBack()) != null;
        Assert.Equal((EMoveBackResult.kInBackwardPreMove, "Launch Lobby Shop"), (MoveBack(), History));
        EnabledBackBtn = null;
        Assert.Equal(EMoveBackResult.kTemporarilyDisabledBackFeature, MoveBack());
        // The entry's own flag outweighs the missing handler, so this step back succeeds where the
        // last one was refused.
        MoveNext(kGamePlay, ignoreGlobalBackBtnVisibility: true);
        Assert.Equal(EMoveBackResult.kSucceeded, MoveBack());
    }

    [Fact]
    public void Escape_closes_popups_before_screens_and_stops_at_one_that_discards_it()
    {
        MoveNext(kLobby);
        Calls();
        Open<Shop>();
        // The popup shown last gets Escape first. The first press unloads willing; the second
        // reaches stubborn, which swallows it, so Shop stays open until stubborn is hidden.
        var (stubborn, willing) = (new PopupImpl(), new PopupImpl<AllowBackBtn>());
        stubborn.Show();
        willing.Show();
        Escape();
        Escape();
        Assert.Equal((true, false, "Launch Lobby Shop"), (willing.AlreadyUnloaded, stubborn.AlreadyUnloaded, History));
        stubborn.Hide();
        Escape();
        Assert.Equal("Launch Lobby", History);
    }

    /// <summary>
    /// Returns true so that it fits the boolean arms of the switch over moves.
    /// </summary>
    private static bool Open<T>() where T : StageImpl
    {
        GameStageContainer.GetScene(kLobby)!.GetStageImpl<T>()!.Open(null);
        return true;
    }

    private void Escape()
    {
        ((HeadlessPlatform)_game.Host.Platform).Events.AddRange([new KeyEvent(Key.Escape, true), new KeyEvent(Key.Escape, false)]);
        _game.Run();
    }

    /// <summary>Runs one more frame, and returns the calls that were made since the last check.</summary>
    private string Calls()
    {
        _game.Run();
        var calls = string.Join(' ', CallLog);
        CallLog.Clear();
        return calls;
    }

    public abstract class RecordingStage : GameStage
    {
        public override void EnterStage(StageContext? context) => CallLog.Add($"+{GetType().Name}");
        public override void ExitStage() => CallLog.Add($"-{GetType().Name}");
        public override void OnEnterBackward() => CallLog.Add($"backward:{GetType().Name}");
        public override void OnReturnFromImpl() => CallLog.Add($"returned:{GetType().Name}");
    }

    public abstract class RecordingScreen : StageImpl
    {
        public Func<bool> MayClose { get; set; } = () => true;

        public override void Open(StageContext? context)
        {
            // The screen enters itself in the history, which closes the screen before it, so
            // close:Shop is logged ahead of open:Mail.
            MoveNext(this, context);
            CallLog.Add($"open:{GetType().Name}");
            IsVisible = true;
        }

        public override bool Close()
        {
            if (!MayClose())
                return false;
            // A screen that is already hidden logs nothing. After "Lobby Shop Mail <Lobby" the log
            // has close:Mail but no second close:Shop, since opening Mail had hidden Shop.
            if (IsVisible)
                CallLog.Add($"close:{GetType().Name}");
            IsVisible = false;
            return true;
        }
    }

    [Stage(kLaunch)] public sealed class Launch : RecordingStage;
    [Stage(kLogin)] public sealed class Login : RecordingStage;
    [Stage(kLobby)] public sealed class Lobby : RecordingStage;
    [Stage(kGamePlay)] public sealed class Play : RecordingStage;
    [ScreenOf(kLobby)] public sealed class Shop : RecordingScreen;
    [ScreenOf(kLobby)] public sealed class Mail : RecordingScreen;
}
