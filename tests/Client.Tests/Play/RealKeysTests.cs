using Kiv.Client.App;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Xunit;

namespace Kiv.Client.Tests.Play;

/// <summary>
/// The game in its window, played by nothing but key presses: the brain of a computer player decides, the keyboard does.
/// Frames count for a sixtieth of a second each, however fast they run. Pictures of each step go to artifacts/keys.
/// </summary>
public class RealKeysTests
{
    private static readonly (Key Key, EDirectionType Direction)[] Arrows =
        [(Key.Up, EDirectionType.kUp), (Key.Right, EDirectionType.kRight), (Key.Down, EDirectionType.kDown), (Key.Left, EDirectionType.kLeft)];

    private static string Project
    {
        get
        {
            var folder = new DirectoryInfo(AppContext.BaseDirectory);
            while (!Directory.Exists(Path.Combine(folder.FullName, "content")))
                folder = folder.Parent!;
            return folder.FullName;
        }
    }

    [Fact]
    public void KeysWinAMatchLoseAMatchAndStartAnother()
    {
        using var keyboard = VirtualKeyboard.Open();
        Assert.SkipWhen(keyboard == null, "there is no virtual display here");
        var time = new SteppedTime();
        var window = new GameWindow(new WindowOptions { Title = "Kiv", VerticalSync = false, SmoothEdges = false });
        using var host = new Host(new HostOptions(window, Resources.OfProgram(), new Preferences()) { Time = time });
        var errors = new List<Exception>();
        host.ErrorReported += errors.Add;
        GameStart.Prepare(host, ["en"]);
        var game = new LocalGame(host, MatchPlan.Default with
        {
            Mode = GameMode.GM_STANDARD_1V1, Duration = 90,
            Players = [new() { Team = 1 }, new() { Character = 3, AILevel = 3 }],
        });
        game.Start();
        Run(2);
        Shoot("1-countdown");

        // Luck plays too: it goes on until there was one of each.
        var (hasWon, hasLost) = (false, false);
        for (var match = 0; !hasWon || !hasLost; match++)
        {
            Assert.True(match < 8, $"won: {hasWon}, lost: {hasLost}");
            var outcome = Play(brain: hasWon ? 1 : 10, picture: !hasWon ? "2-match" : "4-match");
            Run(0.5f);
            if (outcome == MatchOutcome.Win)
                Shoot("3-won");
            if (outcome == MatchOutcome.Lose)
                Shoot("5-lost");
            (hasWon, hasLost) = (hasWon | outcome == MatchOutcome.Win, hasLost | outcome == MatchOutcome.Lose);
            var before = game.Stage;
            Tap(Key.Return);
            Assert.NotSame(before, game.Stage);
        }
        Run(4);
        Assert.True(game.Stage!.Match.Core.HasStarted);
        Shoot("6-again");
        Assert.Empty(errors);

        MatchOutcome Play(int brain, string picture)
        {
            var stage = game.Stage!;
            var (core, me) = (stage.Match.Core, stage.Match.Core.MyPlayer!);
            var wantsBubble = false;
            using var bot = new AIView(core, me, 2, 0, brain) { PutBubble = _ => wantsBubble = true };
            // It only thinks: the match doesn't run it.
            core.RemoveAIView(bot);
            me.SetAIPattern(isAI: false, 0, 0, 0);
            for (var frame = 0; !stage.IsResultShown; frame++)
            {
                Assert.True(frame < 60 * 200, "the match doesn't end");
                if (core.HasStarted && !stage.Match.IsOver)
                {
                    wantsBubble = false;
                    var wish = Think(bot, me);
                    // Who is to lose gives up after a while: it stays beside its own bubbles.
                    if (brain == 1 && frame > 1200)
                        (wish, wantsBubble) = (EDirectionType.kNone, frame % 60 < 5);
                    foreach (var (key, direction) in Arrows)
                        keyboard.Set(key, wish == direction);
                    keyboard.Set(Key.Space, wantsBubble);
                    keyboard.Set(Key.D2, frame % 600 < 5);
                }
                Run();
                if (frame == 900)
                    Shoot(picture);
            }
            foreach (var (key, _) in Arrows)
                keyboard.Set(key, false);
            keyboard.Set(Key.Space, false);
            keyboard.Set(Key.D2, false);
            return stage.Match.Ranks.Single(rank => rank.Player.IsMe).Outcome;
        }

        void Tap(Key key)
        {
            keyboard!.Set(key, true);
            Run(0.1f);
            keyboard.Set(key, false);
            Run(0.1f);
        }

        void Run(float seconds = 1 / 60f)
        {
            for (var frames = Math.Max(1, (int)MathF.Round(seconds * 60)); frames > 0; frames--)
            {
                time.Advance(TimeSpan.FromSeconds(1 / 60.0));
                host.Graphics.IsDrawing = false;
                host.RunFrame();
            }
        }

        void Shoot(string name)
        {
            var folder = Directory.CreateDirectory(Path.Combine(Project, "artifacts", "keys")).FullName;
            using var capture = host.On(FramePhase.End, () => File.WriteAllBytes(Path.Combine(folder, name + ".png"), host.Graphics.Capture().ToPng()));
            host.Graphics.IsDrawing = true;
            time.Advance(TimeSpan.FromSeconds(1 / 60.0));
            host.RunFrame();
        }
    }

    /// <summary>Where the brain would walk. The player itself must not feel it.</summary>
    private static EDirectionType Think(AIView bot, Player me)
    {
        var (angle, isStanding) = (me.FacingAngle, me.Toward == EDirectionType.kNone);
        (me.DisableSuperSkillProgrammatically, me.DisableNormalSkill01Programmatically, me.DisableNormalSkill02Programmatically) = (true, true, true);
        me.SetFacingAngleForce(angle);
        bot.UpdateInSystem();
        var wish = me.Toward;
        me.SetFacingAngle(angle, isStanding);
        (me.DisableSuperSkillProgrammatically, me.DisableNormalSkill01Programmatically, me.DisableNormalSkill02Programmatically) = (false, false, false);
        return wish;
    }
}
