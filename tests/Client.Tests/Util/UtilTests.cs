/*
 * Checks small helpers of the client: routines that can be disposed, a thrown object's path, two
 * kinds of single components, stored preferences, the choice of language and the team colours. A
 * test gets its own host, and frames pass only through Run. Preferences are checked both through
 * their properties and through the text that the host stores. The class is in the Host collection,
 * so it doesn't run beside other classes of it that use the same shared state.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Tables.Texts;
using R3;
using Xunit;

namespace Kiv.Client.Tests.Util;

[Collection("Host")]
public sealed class UtilTests : IDisposable
{
    private readonly ClientHost _test = new();

    public void Dispose() => _test.Dispose();

    [Fact]
    public void A_routine_tells_its_end_or_its_error_but_not_its_cancellation()
    {
        // The failure goes to the error callback and is also reported to the host, so it must be
        // announced.
        _test.ExpectError("TimeoutException: failed");
        var owner = new SceneObject("Owner").Add<Actor>();
        var events = new List<string>();
        owner.StartDisposableRoutine(Steps("a"), onComplete: () => events.Add("a completed"));
        owner.StartDisposableRoutine(Failing(), e => events.Add(e.Message), () => events.Add("wrong"));
        // The first step runs inside the call, so b is recorded although the routine is disposed
        // at once; its completion never comes.
        owner.StartDisposableRoutine(Steps("b"), onComplete: () => events.Add("wrong")).Dispose();
        _test.Run(4);
        Assert.Equal(["a", "b", "failed", "a completed"], events);

        owner.StartDisposableRoutine(Steps("c"), onComplete: () => events.Add("wrong"));
        // Disabling the owner ends its routine like a cancellation, without a completion, and a
        // disabled owner refuses new ones.
        owner.Enabled = false;
        _test.Run(4);
        Assert.Equal("c", events[^1]);
        Assert.Throws<InvalidOperationException>(() => owner.StartDisposableRoutine(Steps("d")));

        IEnumerator Steps(string name)
        {
            events.Add(name);
            yield return null;
            yield return null;
        }

        IEnumerator Failing()
        {
            yield return Observable.Return(Unit.Default).WaitForEnd();
            // The error arises in a nested routine and a frame later, so it has to travel up to
            // the callback of the outer one.
            yield return Inner();
        }

        IEnumerator Inner()
        {
            yield return null;
            throw new TimeoutException("failed");
        }
    }

    /// <summary>
    /// The half point equals the way point in both rows, so the path runs through it. As the
    /// control point of a quadratic curve, (1, 2) would only give (1, 1) halfway to (2, 0).
    /// </summary>
    [Theory]
    [InlineData(2, 0, 1, 2, 1, 2)]
    [InlineData(0, 4, 0, 3, 0, 3)]
    public void A_throw_passes_the_way_point_and_ends_at_the_target(float x, float y, float wayX, float wayY, float halfX, float halfY)
    {
        var stone = new SceneObject("Stone");
        _test.Host.StartRoutine(stone.Throw(new Vector2(x, y), new Vector2(wayX, wayY), duration: 0.4f));
        _test.Run(10);
        Assert.True(Vector3.Distance(new Vector3(halfX, halfY, 0), stone.Transform.Position) < 0.01f, $"{stone.Transform.Position}");
        // One frame of five seconds far exceeds the duration of 0.4, yet the stone must stop
        // exactly at the target, and the frames after it must not move it.
        _test.Run(1, seconds: 5);
        _test.Run(10);
        Assert.Equal(new Vector3(x, y, 0), stone.Transform.Position);
    }

    [Fact]
    public void A_single_component_is_made_once_and_again_after_its_end()
    {
        var first = Manager.Instance;
        Assert.Same(first, Manager.Instance);
        // The next access makes a new component once the object of the old one is destroyed.
        first.Object.Destroy();
        Assert.NotSame(first, Manager.Instance);
    }

    [Fact]
    public void A_single_component_of_the_whole_run_has_no_successor()
    {
        var own = new SceneObject("Own").Add<Reporter>();
        Assert.Same(own, Reporter.Instance);
        Assert.True(own.IsFirstInstantiate);
        // Once the first one has ended, Instance stays null, and even a component added later
        // doesn't take its place.
        own.Object.Destroy();
        _test.Run();
        Assert.Null(Reporter.Instance);
        Assert.False(new SceneObject("Late").Add<Reporter>().IsFirstInstantiate);
        Assert.Null(Reporter.Instance);
    }

    [Fact]
    public void Preferences_keep_their_type()
    {
        var preferences = DevicePreferences.Instance;
        Assert.Equal(I18N.Localization.kMaxLocal, preferences.Localization);
        Assert.Equal(0.5f, preferences.SoundBgmVolume);
        preferences.SoundBgmVolume = 0.25f;
        preferences.SoundIsBgmOn = false;
        preferences.InterfaceJoyStickType = DevicePreferences.EJoyStickType.kPad1;
        preferences.SkipMatchingBreakTimePopupToday = "now";
        Assert.Equal((0.25f, false, DevicePreferences.EJoyStickType.kPad1, "now"),
            (preferences.SoundBgmVolume, preferences.SoundIsBgmOn, preferences.InterfaceJoyStickType, preferences.SkipMatchingBreakTimePopupToday));
        // Values are stored as texts, enums by their number, and the date-like "now" is not among
        // them. Replacing the escaped quotes keeps the check independent of how the JSON writes
        // them.
        Assert.Equal("""{"Localization":"9","BgmVolume":"0.25","IsBgmOn":"false","JoyStickType":"0"}""",
            Host.Current.Preferences.GetString("DevicePreferences").Replace("\\u0022", "\""));
    }

    [Fact]
    public void Settings_of_older_versions_are_taken_over_and_damaged_ones_begin_anew()
    {
        var stored = Host.Current.Preferences;
        // A word for a number, a pad that doesn't exist and a null: these fall back to 1, kPad0
        // and true without spoiling the rest.
        stored.Set("DevicePreferences", """{"EffectVolume":"loud","JoyStickType":"7","VibrationOn":null}""");
        // Single keys hold their values as floats, so 0 stands for false and 7 for kThai. They
        // must be stored before the constructor runs, which reads them and removes them.
        stored.Set("DevicePreferences.BgmVolume", 0.25f);
        stored.Set("DevicePreferences.IsBgmOn", 0f);
        stored.Set("DevicePreferences.Localization", 7f);
        var preferences = new DevicePreferences();
        Assert.Equal((0.25f, false, I18N.Localization.kThai), (preferences.SoundBgmVolume, preferences.SoundIsBgmOn, preferences.Localization));
        Assert.Equal((1f, DevicePreferences.EJoyStickType.kPad0, true),
            (preferences.SoundEffectVolume, preferences.InterfaceJoyStickType, preferences.BasicVibrationOn));
        Assert.DoesNotContain(stored.Keys, static key => key.StartsWith("DevicePreferences.", StringComparison.Ordinal));
    }

    /// <summary>
    /// Thai is chosen where it comes first, but not behind zh-CN. The other lists give English,
    /// even the one that contains ko-KR.
    /// </summary>
    [Theory]
    [InlineData(new[] { "de-DE", "ko-KR" }, I18N.Localization.kEnglish)]
    [InlineData(new[] { "zh-CN", "th-TH" }, I18N.Localization.kEnglish)]
    [InlineData(new[] { "th-TH", "en-US" }, I18N.Localization.kThai)]
    [InlineData(new[] { "pt-BR" }, I18N.Localization.kEnglish)]
    public void The_game_begins_in_a_language_of_the_system(string[] system, I18N.Localization expected)
    {
        GameLanguage.Choose(system);
        Assert.Equal(expected, I18N.Locale);
        // A language kept in the preferences wins over that of the system.
        DevicePreferences.Instance.Localization = I18N.Localization.kSimplifiedChinese;
        GameLanguage.Choose(system);
        Assert.Equal(I18N.Localization.kSimplifiedChinese, I18N.Locale);
        // The locale is static and would outlast this test, so it is set to Korean for those that
        // follow.
        I18N.Locale = I18N.Localization.kKorean;
    }

    [Fact]
    public void Every_team_has_its_colours()
    {
        var constants = GraphicConstant.Instance;
        // The arrays need one entry for each possible team, and the names must differ as well.
        Assert.All([constants.TeamBgColors, constants.TeamTextColor, constants.TeamTextOutlineColor, constants.InGameUITeamColors,
            constants.TeamTotalKillScoreLabelColors],
            colors => Assert.Equal(GraphicConstant.DEFAULT_MAX_TEAM, colors.Length));
        Assert.Equal(GraphicConstant.DEFAULT_MAX_TEAM, constants.TeamCharacterMeshColors.Length);
        Assert.Equal(GraphicConstant.DEFAULT_MAX_TEAM, constants.TeamNameKey.Distinct().Count());
        Assert.Equal(constants.LadderColor.Bronze, constants.GetLadderBGColor(0));
        Assert.Equal((Color.White, Color.Black), (constants.GetLadderBGColor(18), constants.GetBingoDifficultyColor(3)));
    }

    private sealed class Actor : Component;

    private sealed class Manager : JOVSingleton<Manager>;

    private sealed class Reporter : ComponentSingleton<Reporter>;
}
