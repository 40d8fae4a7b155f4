using Kiv.Simulation.Players;

namespace Kiv.Client.Tutorials;

/// <summary>A match event that a beginner gets a tip for.</summary>
/// <param name="Player">Who was trapped, freed or popped.</param>
/// <param name="Coord">Where an item has come out of its box.</param>
public sealed record GameTipEvent(GameTipEvent.EType Type, Player? Player = null, StCellCoord Coord = default, int ItemID = 0)
{
    /// <summary>Those from 10001 are for scripts, those from 20001 are the keys of the beginner's hints.</summary>
    public enum EType
    {
        kTuGameStart = 10001, kTuItemUnboxed, kTuMyPlayerInBubble,
        kTuEnemyInBubble = 10005, kTuSavedCompanion, kTuKilledEnemy, kTuMyPlayerRespawned,
        kTuEatStatItem = 10012, kTuMyPlayerBurstEndangered,
        kGameMyPlayerRespawned = 20001, kGameEatGlove, kGameEatShoes, kGameEatCooltimeDrink, kGameEatSuperTimeDrink, kGameEatAnyVehicle, kGameEatTurtle,
        kGameEatUFO, kGameEatRedDevil, kGameEatUltraBubble, kGameEatSuperman, kGameEatInvisibleCape, kGameAirplaneStarted, kGameHitHardBlockOnce,
        kGameCanUseNeedle, kGameCompanionInBubble, kGameEnemyInBubble, kGameSavedCompanion, kGameKilledEnemy, kGameEatBalloon, kGameEatSuperTurtle,
        kGameEatPower, kGameEatSpeed, kGameEatDumpling, kGameSpawnDumplingByDeath, kGameEatFlag, kGameEatAnyItem,
    }
}
