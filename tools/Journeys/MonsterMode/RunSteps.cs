using System.Numerics;
using Kiv.Client.MonsterMode;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Things that players do in a run of Monster Mode, done with keys.</summary>
public static class RunSteps
{
    private static readonly (Key Key, Vector2 Way)[] Arrows =
        [(Key.Left, -Vector2.UnitX), (Key.Right, Vector2.UnitX), (Key.Down, -Vector2.UnitY), (Key.Up, Vector2.UnitY)];

    extension(Driver game)
    {
        public MMGameLauncher Launcher => game.Host.Root.Find<MMGameLauncher>()!;
        public MMGameLevel Room => game.Launcher.Run!.Level;
        public MMPlayer Hero => game.Room.Player;

        /// <summary>Starts a run from the lobby, without the server.</summary>
        public void StartTestRun(int chapter, int stage)
        {
            GameStageMMTestInGame.Enter(new() { ChapterID = chapter, StageNo = stage, Seed = 1 });
            game.UntilStage(StageEnum.kMMTestInGame);
            game.UntilRoom();
        }

        public void UntilRoom()
        {
            game.Until(() => !game.IsShown(UISlotType.kMMLevelTransition));
            game.Run(0.1f);
        }

        /// <summary>
        /// Holds the arrow keys that point in this direction, and releases the others. A key is held if the way in
        /// its direction is longer than the least distance.
        /// </summary>
        public void Steer(Vector2 way, float least, HashSet<Key> held)
        {
            foreach (var (key, along) in Arrows)
                if (Vector2.Dot(way, along) > least is var isWanted && (isWanted ? held.Add(key) : held.Remove(key)))
                    game.Tell(new KeyEvent(key, isWanted));
        }

        /// <summary>Walks around obstacles towards the goal until the condition is true.</summary>
        public void WalkTo(Vector2 goal, Func<bool> until)
        {
            var held = new HashSet<Key>();
            for (var frame = 0; frame < 1200 && !until(); frame++)
            {
                var (board, at) = (game.Room.Board, game.Hero.Position);
                var path = board.GetShortestPath(new(at), new(Vector2.Min(goal, new(board.Width - 0.5f, board.Height - 0.5f))), EMMPassage.None);
                var next = path.Count > 1 ? path[1].Center : goal;
                game.Steer(next - at, 0.1f, held);
                game.Run();
            }
            game.Steer(default, 0, held);
            game.Check(until(), $"the hero gets to {goal}");
        }

        public void Meet(MMObjectType type, UISlotType window)
        {
            MMNPC? Find() => game.Room.Things.OfType<MMNPC>().FirstOrDefault(npc => npc.Type == type);
            game.Until(() => Find() != null);
            game.WalkTo(Find()!.Position, () => game.IsShown(window));
        }

        /// <summary>Goes to everybody in the room and accepts their offers with keys, but buys nothing.</summary>
        /// <returns>Who was in the room.</returns>
        public List<MMObjectType> MeetEverybody()
        {
            var waiting = game.Room.Things.OfType<MMNPC>().Where(static npc => !npc.IsLeaving).ToList();
            foreach (var npc in waiting)
            {
                game.WalkTo(npc.Position, () => game.Room.Prompt != null || npc.IsLeaving || npc.IsGone);
                game.Run(0.8f);
                if (game.IsShown(UISlotType.kMMIngame_BlackMarket))
                    game.Click("BlackMarket/Close");
                else
                {
                    game.Key(Key.Right);
                    game.Key(Key.Return);
                }
                game.Until(() => game.Room.Prompt == null);
                game.Until(() => !game.Host.Clock.IsPaused);
            }
            return waiting.ConvertAll(npc => npc.Type);
        }

        /// <summary>Meets the visitors who are left, such as a trader, and leaves the room.</summary>
        public void TakeStairs()
        {
            game.MeetEverybody();
            game.Until(() => game.Room.Phase == MMGameLevel.EPhase.StairOpen);
            var room = game.Room;
            game.WalkTo(room.Board.Corridor.Center + Vector2.UnitX, () => room.Result != null);
            if (game.Launcher.Run!.IsOver)
                return;
            game.Until(() => game.Room != room);
            game.UntilRoom();
        }

        /// <summary>
        /// Defeats and pops all monsters without a fight. At each new level it takes the first offer, until all loot is collected.
        /// </summary>
        public void ClearRoom() => game.Until(() =>
        {
            foreach (var monster in game.Room.Monsters.ToArray())
            {
                monster.ApplyDamage(new(monster.HP, EDamageType.kNormal));
                if (monster.IsInBalloon)
                    monster.Position = game.Hero.Position;
            }
            if (game.IsShown(UISlotType.kMMIngame_LevelUp))
                game.Click("Offer0/Button");
            return game.Room.Phase > MMGameLevel.EPhase.Looting && !game.Hero.IsWaitingLevelup;
        });

        public void Fall() => game.Hero.ApplyDamage(new(game.Hero.HP, EDamageType.kNormal));
    }
}
