using Kiv.Simulation.Players;

namespace Kiv.Client.Tutorials;

/// <summary>An event of the match for which new players get a tip.</summary>
/// <param name="Player">The player who was trapped, freed or popped, or whose number of points has grown.</param>
/// <param name="Coord">The cell on which an item has appeared from a box.</param>
public sealed record GameTipEvent(GameTipEvent.EType Type, Player? Player = null, StCellCoord Coord = default, int ItemID = 0)
{
    /// <summary>Values from 10001 on are used by scripts. Values from 20001 on are the ids of the hints for beginners.</summary>
    public enum EType
    {
        kTuGameStart = 10001, kTuItemUnboxed, kTuMyPlayerInBubble,
        kTuEnemyInBubble = 10005, kTuSavedCompanion, kTuKilledEnemy, kTuMyPlayerRespawned,
        kTuEatStatItem = 10012, kTuMyPlayerBurstEndangered,
        kGameMyPlayerRespawned = 20001, kGameEatGlove, kGameEatShoes, kGameEatCooltimeDrink, kGameEatSuperTimeDrink, kGameEatAnyVehicle, kGameEatTurtle,
        kGameEatUFO, kGameEatRedDevil, kGameEatUltraBubble, kGameEatSuperman, kGameEatInvisibleCape, kGameAirplaneStarted, kGameHitHardBlockOnce,
        kGameCanUseNeedle, kGameCompanionInBubble, kGameEnemyInBubble, kGameSavedCompanion, kGameKilledEnemy, kGameEatBalloon, kGameEatSuperTurtle,
        kGameEatPower, kGameEatSpeed, kGameEatDumpling, kGameSpawnDumplingByDeath, kGameEatFlag, kGameEatAnyItem,
        kGameBountyRaised = 20104, kGameMyPlayerInBubble, kGameInOwnWater,
    }
}
