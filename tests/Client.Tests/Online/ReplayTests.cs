/*
 * Tests replays from recording to playback: the binary file and its description, the filter that
 * thins out moves, the cuts that skip and scale time, and the player on screen. Record plays a
 * whole match and publishes what the first client recorded, and several tests then read, damage or
 * play that. Damaged and forged replays may end in an error, but only in the expected way. The
 * tests that provoke logged errors clear Errors at their end, because the base class checks the
 * list on disposal.
 */
using System.Text;
using System.Text.Json;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Results;
using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Xunit;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Tests.Online;

using StEntry = GameReplayComponent.StPlayConfigure.StEntry;

public sealed class ReplayTests : OnlineTest
{
    /// <summary>
    /// Player 1 pops player 3 at 5000. The film normally runs 700 ms longer, to 5700, but a bubble
    /// that catches player 1 at 5300 ends it there. One that catches somebody else changes nothing.
    /// </summary>
    [Fact]
    public void Best_moments_end_before_their_star_is_trapped()
    {
        Assert.Equal(5300, EndOfFilm(trapped: 1));
        Assert.Equal(5700, EndOfFilm(trapped: 2));

        static int EndOfFilm(uint trapped) => BestMoments.Cut(new()
        {
            Messages = new(
            [
                GameReplayContext.StMessage.Of(5000, MessageType.sc_match_dead, new SCMatchDead { object_id = 3, toucher_id = 1 }),
                GameReplayContext.StMessage.Of(5300, MessageType.sc_match_in_bubble, new SCMatchInBubble { object_id = trapped }),
            ]),
        }, player: 1).Entries![^1].EndTimeInMs;
    }

    [Fact]
    public void The_file_has_its_layout_and_reads_back()
    {
        var replay = Record();
        var bytes = replay.SerializeBinary();
        var first = replay.Messages.Peek();
        // The file opens with a marker and the version, 28. Then come the marker of the message
        // chunk, the number of messages and the first record, whose length counts three more
        // integers of 4 bytes each and the body. The next test damages these same offsets.
        int[] head = [4097, 28, 4098, replay.Messages.Count, 12 + first.Body.Length, 0, first.Body.Length, 533];
        Assert.Equal(head, Enumerable.Range(0, head.Length).Select(i => BitConverter.ToInt32(bytes, 4 * i)));
        Assert.Equal(4100, BitConverter.ToInt32(bytes, bytes.Length - 4));
        Assert.Contains("\"MatchConfig\":{\"Constants\":{\"in_game\":{\"bubble_burst_duration_in_ms\":",
            Encoding.UTF8.GetString(bytes), StringComparison.Ordinal);
        Assert.DoesNotContain(replay.Messages, record => record.MessageType is MessageType.sc_match_ping or MessageType.sc_match_change_user_controller);
        // Bytes after the end marker are ignored, and writing the replay again gives the same
        // file.
        Assert.Equal(bytes, GameReplayContext.ParseProtobuf([.. bytes, 1, 2, 3]).SerializeBinary());
    }

    [Fact]
    public void A_file_that_is_cut_off_or_damaged_is_refused_or_played_but_breaks_nothing()
    {
        var replay = Record();
        var (bytes, map) = (replay.SerializeBinary(), Encoding.UTF8.GetString(LocalMatch.ReadMapFile(replay.MetaInfo.MapID)));
        // Every prefix lacks the end marker, so each must be refused, even the empty one.
        for (var length = 0; length < bytes.Length; length += 37)
            Assert.Throws<FormatException>(() => GameReplayContext.ParseProtobuf(bytes[..length]));
        Assert.Equal("version: 27 is invalid format to read", Assert.Throws<FormatException>(() => GameReplayContext.ParseProtobuf(With(4, 27))).Message);
        Assert.Equal("chunk: kMessages read failure", Assert.Throws<FormatException>(() => GameReplayContext.ParseProtobuf(With(8, 4099))).Message);
        // A record that claims to be longer than the file must lead to the same exception, not to
        // a huge allocation or a read past the end.
        Assert.Throws<FormatException>(() => GameReplayContext.ParseProtobuf(With(16, int.MaxValue)));

        var random = new Random(1);
        for (var round = 0; round < 60; round++)
        {
            try
            {
                // Overwrites four bytes at a random place. The reader may refuse the result, but
                // if it accepts it, 20 seconds of play must not throw anything other than a
                // FormatException.
                var replayer = new GameReplayContext.Replayer(GameReplayContext.ParseProtobuf(With(random.Next(bytes.Length - 4), random.Next())));
                using var core = GameReplayComponent.CreateGame(replayer, map);
                core.Start(core.PlayStart);
                for (var frame = 0; frame < 100; frame++)
                {
                    replayer.Update(0.2f);
                    core.Update(0.2f);
                }
            }
            catch (FormatException)
            {
                // The reader may reject a damaged replay, but only with this exception.
            }
        }
        // Playing damaged messages may log errors, which are no failure here.
        Errors.Clear();

        byte[] With(int offset, int number) => [.. bytes[..offset], .. BitConverter.GetBytes(number), .. bytes[(offset + 4)..]];
    }

    [Fact]
    public void The_description_reads_back_with_its_slots_and_its_result()
    {
        var match = Start(GM_21_STANDARD_2V2, seconds: 1);
        match.UntilOver();
        var result = match.Clients[0].Result!;
        var info = new StReplayInfo
        {
            MapId = 3, PlayDateTime = new DateTime(2026, 1, 7, 12, 0, 0, DateTimeKind.Local), MatchResultToken = result,
            SlotDatas = [new() { Nickname = "Ann", Character = new() { Id = 4, Parts = [120001] } }],
        };
        // The description sets neither a number nor a ranking, so they read back as -1 and null.
        var read = StReplayInfo.FromJson(info.ToJson());
        Assert.Equal((-1, 3, info.PlayDateTime, null), (read.ReplayID, read.MapId, read.PlayDateTime, read.SurvivalRanking));
        Assert.Equal(("Ann", 120001), (read.SlotDatas[0].Nickname, read.SlotDatas[0].Character.Parts.Single()));
        Assert.Equal(MessageFormat.Write(result), MessageFormat.Write(read.MatchResultToken!));
        Assert.Throws<JsonException>(() => StReplayInfo.FromJson("""{"MatchResultToken":{"results":null}}"""));
    }

    /// <summary>
    /// A move is kept if it is far enough from the last one kept, or if it is a new stop. From 1.2
    /// to 1.25 is too little, while the stop at 1.26 stays because a player must not seem to walk
    /// on. The same stop again is dropped. The filter remembers the last move, so the order of the
    /// list matters.
    /// </summary>
    [Fact]
    public void Of_the_moves_those_stay_that_show_and_every_stop()
    {
        var filter = new GameReplayContext.UDPMoveFilter();
        (float X, bool IsStopped, bool IsKept)[] moves =
            [(1, true, true), (1, true, false), (1.2f, false, true), (1.25f, false, false), (1.26f, true, true), (1.26f, true, false)];
        Assert.Equal(moves.Select(move => move.IsKept), moves.Select(move =>
            filter.Filter(new() { packed_moves = { NetworkUtil.Pack(0, 0, new(move.X, 1), 9, move.IsStopped) } }).packed_moves.Count > 0));
    }

    /// <summary>
    /// The word with stamp 0 is dropped and must not be remembered either. Otherwise the stop at 5
    /// with stamp 300 would look like a repeat and be lost.
    /// </summary>
    [Fact]
    public void An_echo_without_a_stamp_does_not_hide_the_next_word_at_its_place()
    {
        var filter = new GameReplayContext.UDPMoveFilter();
        (uint Stamp, float X)[] moves = [(100, 1), (0, 5), (300, 5)];
        Assert.Equal([1, 0, 1], moves.Select(move =>
            filter.Filter(new() { packed_moves = { NetworkUtil.Pack(move.Stamp, 0, new(move.X, 1), 9, true) } }).packed_moves.Count));
    }

    /// <summary>
    /// The windows run from 1 to 3 seconds at half speed and from 5 to 6 at double speed, ends
    /// included. Outside them the step leads straight to the next window at scale 1: from 0.4 it is
    /// 0.6, from 3.2 it is 1.8. After the last window both answers are 0.
    /// </summary>
    [Theory]
    [InlineData(0.4f, 0.6f, 1)]
    [InlineData(1.5f, 0.02f, 0.5f)]
    [InlineData(3, 0.02f, 0.5f)]
    [InlineData(3.2f, 1.8f, 1)]
    [InlineData(5, 0.02f, 2)]
    [InlineData(6, 0.02f, 2)]
    [InlineData(6.1f, 0, 0)]
    public void A_cut_leaps_from_window_to_window(float time, float step, float scale)
    {
        var answer = new GameReplayComponent.StPlayConfigure([new StEntry(1000, 2000, 0.5f), new StEntry(5000, 1000, 2)]).GetTimeDelta(time, 0.02f);
        Assert.Equal(step, answer.TimeDelta, 0.001f);
        Assert.Equal(scale, answer.TimeScale);
    }

    [Fact]
    public void A_replay_plays_on_screen_to_its_end_and_gives_the_clock_back()
    {
        var replay = Record();
        using var game = new Journeys.Driving.Driver();
        game.Prepare();
        var maps = new GameMapManager(game.Host.Resources, game.UserFolder, bytes => bytes, bytes => bytes, (_, _) => { });
        var cut = new GameReplayComponent.StPlayConfigure([new StEntry(9000, 1000, 0.5f, FocusPlayerUID: 1), new StEntry(14000, 2000, 2)]);
        var isOver = false;
        using (var component = GameReplayComponent.Create(replay, cut))
        {
            component.Initialize(game.Host, maps);
            component.Play(() => isOver = true, error => Assert.Fail(error.ToString()));
            game.Run(1);
            // At half speed the first window of 1000 ms takes two seconds, so after one second it
            // still sets the scale and the followed player.
            Assert.Equal((0.5f, 1u), (game.Host.Clock.Scale, component.Presentation.View.Camera.Following!.Player.UID));
            game.Until(() => isOver, atMost: 3);
            Assert.True(component.GameLogic.IsFinished);
        }
        // Disposing the component has to restore the clock, which the rest of the game shares.
        Assert.Equal(1, game.Host.Clock.Scale);

        using var stray = GameReplayComponent.Create(new() { Messages = replay.Messages, MetaInfo = replay.MetaInfo with { MapName = "../../no map" } });
        Assert.Throws<FileNotFoundException>(() => stray.Initialize(game.Host, maps));
    }

    [Fact]
    public void A_forged_replay_plays_or_reports_an_error_and_never_hangs()
    {
        var match = Start(GM_21_STANDARD_2V2, seconds: 1);
        match.UntilOver();
        var (honest, player) = (match.Clients[0].Recorder.Publish(), match.Clients[0].Core!.Players[0]);
        using var game = new Journeys.Driving.Driver();
        game.Prepare();
        game.AllowError("");
        var maps = new GameMapManager(game.Host.Resources, game.UserFolder, bytes => bytes, bytes => bytes, (_, _) => { });
        var random = new Random(1);
        var (types, start) = (RemoteGameCore.GamePlayMessages.ToArray(), match.Judge.Core.PlayStart.SecToMs());
        for (var round = 0; round < 20; round++)
        {
            // The 600 messages lie 2 ms apart and so fill 1.2 seconds of play. The finished match
            // lends them plausible values.
            var forged = random.GetItems(types, 600).Select((type, i) =>
                GameReplayContext.StMessage.Of(start + 2 * (uint)i, type, Nonsense.InventRecord(MessageTable.GetType(type)!, player, random)));
            // The honest first message stays in front, so that the game can be set up before the
            // nonsense arrives.
            using var component = GameReplayComponent.Create(new() { Messages = new([honest.Messages.Peek(), .. forged]), MetaInfo = honest.MetaInfo });
            component.Initialize(game.Host, maps);
            var isOver = false;
            // Either outcome ends the round. Only a replay that calls neither callback fails, by
            // running into the limit below.
            component.Play(() => isOver = true, _ => isOver = true);
            game.Until(() => isOver, atMost: 5);
        }
        Errors.Clear();
    }

    [Fact]
    public void A_replay_does_not_stand_still_where_the_line_was_cut()
    {
        var match = Start(GM_21_STANDARD_2V2);
        match.UntilPlaying();
        match.Run(5);
        World.Network.IsDown = true;
        match.Run(5);
        World.Network.IsDown = false;
        match.Run(3);
        var latest = 0u;
        foreach (var record in match.Clients[0].Recorder.Publish().Messages)
        {
            // Records play in the order of the queue, so one with an old stamp behind a newer one
            // comes late. After a record of 10000, one of 8300 still passes and one of 8299 fails.
            Assert.True(latest <= record.Timestamp + 1700, $"{record.MessageType} of {record.Timestamp} comes only at {latest}");
            latest = Math.Max(latest, record.Timestamp);
        }
    }

    /// <summary>
    /// Each call plays a new match of 12 seconds to its end, with Ann and Bob.
    /// </summary>
    private GameReplayContext Record()
    {
        var match = Start(GM_21_STANDARD_2V2, seconds: 12);
        match.UntilOver();
        return match.Clients[0].Recorder.Publish();
    }
}
