/*
 * Checks which match sounds reach the user: footsteps, bushes, a shield hit, a pop and events with
 * an old timestamp. The footstep tests hand Footsteps a callback that collects clips in a list,
 * and call its Update after running the match. The other tests attach a GameSoundPlayer to the
 * match view and ask the shared SoundClipController what is playing, so they initialise that
 * controller first.
 */
using Kiv.Client.Match;
using Kiv.Client.Tests.View;
using Kiv.Client.Util;
using Kiv.Simulation.Events;
using Kiv.Simulation.Skills;
using Xunit;

namespace Kiv.Client.Tests.Hud;

public sealed class MatchSoundTests
{
    /// <summary>An empty board. Its second row from below is all bushes.</summary>
    private static readonly string Lanes = string.Join('\n', Enumerable.Range(0, 13).Select(static row => new string(row == 11 ? 'U' : '.', 15)));

    [Fact]
    public void Only_the_steps_of_the_user_and_of_the_three_nearest_in_sight_are_played()
    {
        // Rows in which the players stand, indexed by uid. The user is in row 0, so the others are
        // 1, 7, 9, 11 and 12 rows away. Row 1 is the bush row, which hides uid 1, and of the four
        // left the one at 12 is the fourth nearest, so 7, 9 and 11 remain.
        int[] lanes = [0, 1, 7, 9, 11, 12];
        using var match = new ViewedMatch(Lanes, [0, .. Enumerable.Repeat(1, lanes.Length - 1)]);
        match.Run(4);
        var steps = new List<(string Clip, SoundPlace Place)>();
        var footsteps = new Footsteps(match.View, new Earshot(match.View), (clip, place) => steps.Add((clip, place)));
        for (uint uid = 0; uid < lanes.Length; uid++)
        {
            match.Stand(uid, 0, lanes[uid]);
            match.Core.Events.SendEvent(new UserMoveInputEventData(uid, true, 90));
        }
        // Lets everybody get going, then drops the steps of this run-up so that the count and the
        // distance below cover the same two seconds.
        Run(0.2f);
        steps.Clear();
        var start = match[0].Motion.Position.X;
        Run(2);

        // Distinct loudness levels stand for the distinct walkers: 0 dB for the user and one
        // quieter level for each of the three others.
        Assert.Equal([0, -9, -11, -13], steps.Select(static step => Decibels(step.Place)).Distinct().OrderDescending());
        Assert.All(steps, static step => Assert.Equal("step-forest", step.Clip));
        // One step is due for each 0.9 units walked, with a tolerance of one step for where the
        // stride began.
        Assert.Equal((match[0].Motion.Position.X - start) / 0.9f, steps.Count(static step => step.Place == SoundPlace.Near), 1f);

        // Column 14 is the last of the 15, so the user still pushes against the edge but covers no
        // ground, and no near step may sound.
        match.Stand(0, 14, 0);
        Run(0.1f);
        steps.Clear();
        Run(1);
        Assert.DoesNotContain(steps, static step => step.Place == SoundPlace.Near);

        void Run(float seconds)
        {
            for (var frame = 0; frame < seconds * 60; frame++)
            {
                match.Run(1 / 60f);
                footsteps.Update();
            }
        }
    }

    [Fact]
    public void Only_the_way_into_a_thicket_is_heard()
    {
        using var match = new ViewedMatch(Lanes, 0, 1, 1, 1, 1);
        match.Run(4);
        var sounds = new List<string>();
        var footsteps = new Footsteps(match.View, new Earshot(match.View), (clip, _) => sounds.Add(clip));
        for (uint uid = 0; uid < 5; uid++)
            match.Stand(uid, (int)uid, 2);
        // An update in the open row 2 comes first, so that the move to row 1 counts as entering
        // the bushes.
        Update();
        for (uint uid = 0; uid < 5; uid++)
            match.Stand(uid, (int)uid, 1);
        Update();
        // Five players enter but four are heard: the user and three others.
        Assert.Equal(4, sounds.Count(static clip => clip == "bush_in"));
        // Each player moves one column along the same bush row. They change cells without leaving
        // the thicket, so the count must stay at 4.
        for (uint uid = 0; uid < 5; uid++)
            match.Stand(uid, (int)uid + 1, 1);
        Update();
        Assert.Equal(4, sounds.Count(static clip => clip == "bush_in"));

        void Update()
        {
            match.Run(0.2f);
            footsteps.Update();
        }
    }

    [Fact]
    public void Water_rings_on_a_shield()
    {
        const int Umbrella = 2003011;
        using var match = new ViewedMatch(".....", 0, 1);
        SoundClipController.Instance.Initialize();
        using var sounds = new GameSoundPlayer(match.View);
        match.Run(4);
        match.Stand(0, 1, 0);
        match.Stand(1, 4, 0);
        match.Core.Events.SendEvent(new EffectOfSkillEventData(0, Umbrella, 1, match[0].Player.TargetCoord, ScopeAreaData.EmptyAreaData));
        // The bubble lies one cell from the user with power 1, so its water just reaches them. The
        // fuse of 0.2 s ends within the 0.3 s run below.
        match.AddBubble(1, 2, 0, power: 1, fuse: 0.2f);
        Assert.False(SoundClipController.Instance.IsPlaying("shield-hit"));
        match.Run(0.3f);
        Assert.True(SoundClipController.Instance.IsPlaying("shield-hit"));
        Assert.False(match[0].IsTrapped);
    }

    [Fact]
    public void A_pop_is_heard_where_it_is_seen_not_where_the_player_will_come_back()
    {
        // The row is 80 cells long so that the place of return can be far out of earshot of the
        // user in column 1.
        using var match = new ViewedMatch(new string('.', 80), 0, 1);
        SoundClipController.Instance.Initialize();
        using var sounds = new GameSoundPlayer(match.View);
        match.Run(4);
        match.Stand(0, 1, 0);
        match.Stand(1, 4, 0);
        match.Run(1);
        match.Core.TryPop(match[1].Player);
        match.Run(0.1f);
        // Proves that the target coordinate has already jumped to the far half, though the pop
        // happened near column 4. A sound placed by that coordinate would be too distant to hear.
        Assert.True(match[1].Player.TargetCoord.X > 40);
        Assert.True(SoundClipController.Instance.IsPlaying("popped"));
    }

    [Fact]
    public void What_happened_during_a_lost_connection_is_not_heard()
    {
        using var match = new ViewedMatch(".....", 0, 1);
        SoundClipController.Instance.Initialize();
        using var sounds = new GameSoundPlayer(match.View);
        match.Run(8);
        // The stale time must come first, because a clip started by the current one could still be
        // playing when silence is checked.
        foreach (var (time, isHeard) in new[] { (1000u, false), (match.Core.CurrentTimestamp, true) })
        {
            match.Core.Events.SendEvent(new AirPlaneStartEventData([], time));
            match.Core.Events.SendEvent(new PlayerEscapedEventData(match[0].Player, null, time));
            match.Run(0.1f);
            Assert.Equal((isHeard, isHeard), (SoundClipController.Instance.IsPlaying("airplane"), SoundClipController.Instance.IsPlaying("freed")));
        }
    }

    /// <summary>
    /// Turns a loudness factor into rounded decibels, so that levels compare as whole numbers: 1
    /// gives 0, and about 0.355 gives -9. The factor must be above zero for the logarithm to be
    /// finite.
    /// </summary>
    private static int Decibels(SoundPlace place) => (int)MathF.Round(20 * MathF.Log10(place.Loudness));
}
