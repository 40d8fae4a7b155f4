using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using static Kiv.Client.Minigames.MinigameHelper;

namespace Kiv.Client.Minigames;

// The match of a minigame and its players. It uses the scripted match of the tutorials.
public abstract partial class Minigame
{
    protected const int Purify = 2013011, Shield = 2003011;

    public TutorialController_Game Game { get; private set; } = null!;
    public SingleGameCore Core => Game.GameLogic;
    public Player MyPlayer => Core.MyPlayer!;

    protected abstract LetterBoard Board { get; }
    protected virtual LessonSetup Setup => new();

    /// <summary>Creates the match. It doesn't run until <see cref="StartMatch"/> is called.</summary>
    protected void SetupGame()
    {
        Game = Own(new TutorialController_Game(_flow, Own(new TutorialController_UI()), (ulong)Seed) { GameCoreUpdate = false });
        Game.LoadGame(Board.ToJson(), Setup with { StartLater = true });
    }

    protected void StartMatch()
    {
        Game.StartGameLogic();
        Game.GameCoreUpdate = true;
        foreach (var part in TutorialController_Game.AllParts)
            Game.UnlockGamepadComponent(part);
    }

    protected void RemovePad()
    {
        Game.PadView.Lock();
        Game.Presentation.IsActivated = false;
        MyPlayer.StopMoving();
    }

    /// <summary>Adds a player without skills. The player is visible at once unless <c>spec</c> hides them.</summary>
    protected Player Summon(StPlayerSpec spec, StCellCoord cell)
    {
        var player = Game.SummonPlayer(spec, cell);
        player.ClearSkills();
        return player;
    }

    /// <summary>Adds a player who stays hidden in the corner of the board until <see cref="Appear"/> is called.</summary>
    protected Player SummonHidden(ECharacterIds character, int team) => Summon(new(team, character) { IsHidden = true }, (0, 0));

    protected Player SummonMe(StCellCoord cell, StPlayerSpec? spec = null)
    {
        var me = Summon(spec ?? UserCharacter(), cell);
        Game.SetPlayerAsPC(me);
        return me;
    }

    protected IEnumerator Appear(Player player, StCellCoord cell)
    {
        Game.SetPosition(player, cell);
        yield return null;
        Game.SetPlayerVisible(player, true);
    }

    protected void ForceOutOfBalloon(Player player)
    {
        if (player.IsInBalloonState)
            Core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(player);
    }

    protected void PlayPlayerAnimation(Player player, JOVMeshCharacter.EState state) => Game.GetPlayerView(player).Figure.Play(state);

    protected IEnumerator Dance(Player player)
    {
        Game.StopNpcMoving(player);
        Game.GetPlayerView(player).Pose = null;
        TutorialController_Game.Turn(player, EDirectionType.kDown);
        yield return null;
        PlayPlayerAnimation(player, JOVMeshCharacter.EState.kLevelUp);
    }
}
