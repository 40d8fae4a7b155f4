using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Platform;
using Kiv.Journeys.Driving;
using Kiv.Protocol;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Xunit;

namespace Kiv.Client.Tests.Play;

/// <summary>
/// Plays the game in its window with nothing but key presses. A computer player decides what to do, and the keyboard does it. Each frame
/// counts as a sixtieth of a second, however fast it runs. Pictures of each step are saved in artifacts/keys.
/// </summary>
public class RealKeysTests
{
    private static readonly (Key Key, EDirectionType Direction)[] Arrows =
        [(Key.Up, EDirectionType.kUp), (Key.Right, EDirectionType.kRight), (Key.Down, EDirectionType.kDown), (Key.Left, EDirectionType.kLeft)];

    internal static string Project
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
    public void Keys_win_a_match_lose_a_match_and_start_another()
    {
        using var keyboard = VirtualKeyboard.Open();
        Assert.SkipWhen(keyboard == null, "there is no virtual display here");
        var folder = Directory.CreateDirectory(Path.Combine(Project, "artifacts", "keys")).FullName;
        using var driver = new Driver(new DriverOptions
        {
            Window = () => new GameWindow(new WindowOptions { Title = "Kiv", VerticalSync = false, SmoothEdges = false }),
            OnPicture = (name, picture) => File.WriteAllBytes(Path.Combine(folder, name + ".png"), picture.ToPng()),
        });
        driver.ShootsNewScreens = false;
        driver.Prepare();
        var game = new LocalGame(driver.Host, MatchPlan.Default with
        {
            Mode = GameMode.GM_STANDARD_1V1, Duration = 90, Seed = 2,
            Players = [new() { Team = 1 }, new() { Character = 3, AILevel = 1 }],
        });
        game.Start();
        driver.Run(2);
        driver.Shot("1-countdown");

        // Plays until one match was won and another one lost.
        var (hasWon, hasLost) = (false, false);
        for (var match = 0; !hasWon || !hasLost; match++)
        {
            Assert.True(match < 8, $"won: {hasWon}, lost: {hasLost}");
            var outcome = Play(brain: hasWon ? 1 : 10, picture: !hasWon ? "2-match" : "4-match");
            driver.Run(0.5f);
            if (outcome == MatchOutcome.Win)
                driver.Shot("3-won");
            if (outcome == MatchOutcome.Lose)
                driver.Shot("5-lost");
            (hasWon, hasLost) = (hasWon | outcome == MatchOutcome.Win, hasLost | outcome == MatchOutcome.Lose);
            var before = game.Stage;
            Tap(Key.Return);
            Assert.NotSame(before, game.Stage);
        }
        driver.Run(4);
        Assert.True(game.Stage!.Match.Core.HasStarted);
        driver.Shot("6-again");

        MatchOutcome Play(int brain, string picture)
        {
            var stage = game.Stage!;
            var (core, me) = (stage.Match.Core, stage.Match.Core.MyPlayer!);
            var wantsBubble = false;
            using var bot = new AIView(core, me, 2, 0, brain) { PutBubble = _ => wantsBubble = true };
            // The bot only decides which keys to press, so the match must not run it too.
            core.RemoveAIView(bot);
            me.SetAIPattern(isAI: false, 0, 0, 0);
            for (var frame = 0; !stage.IsResultShown; frame++)
            {
                Assert.True(frame < 60 * 200, "the match doesn't end");
                // To win, the player needs a rival who stops moving after a while. Otherwise the match might end in a draw.
                if (brain == 10 && frame == 600)
                {
                    var rival = core.Players.Single(player => !player.IsMe);
                    core.SetBrain(rival, pattern: null);
                    rival.SetFacingAngle(rival.FacingAngle, stopped: true);
                }
                if (core.HasStarted && !stage.Match.IsOver)
                {
                    wantsBubble = false;
                    var wish = Think(bot, me);
                    // To lose, the player stays beside their own bubbles.
                    if (brain == 1 && frame > 1200)
                        (wish, wantsBubble) = (EDirectionType.kNone, frame % 60 < 5);
                    foreach (var (key, direction) in Arrows)
                        keyboard.Set(key, wish == direction);
                    keyboard.Set(Key.Space, wantsBubble);
                    keyboard.Set(Key.D2, frame % 600 < 5);
                }
                driver.Run();
                if (frame == 900)
                    driver.Shot(picture);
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
            driver.Run(0.1f);
            keyboard.Set(key, false);
            driver.Run(0.1f);
        }
    }

    /// <summary>
    /// Returns the direction in which the bot would walk. Afterwards the player's state is restored, so that only the keys move the player.
    /// </summary>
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
