using System.Collections;
using Kiv.Tables.Match;

namespace Kiv.Client.Minigames;

/// <summary>A short match on this computer that is either cleared or failed. Each object plays only one game.</summary>
public abstract partial class Minigame : IDisposable
{
    private static readonly Dictionary<EMinigameType, Func<Minigame>> MinigameTypeMap = new()
    {
        [EMinigameType.kSample] = static () => new MinigameSample(),
        [EMinigameType.kAvoidWaterCannon] = static () => new MinigameAvoidWaterCannon(),
        [EMinigameType.kCatchVop] = static () => new MinigameCatchVop(),
        [EMinigameType.kCharacterMatching] = static () => new MinigameCharacterMatching(),
        [EMinigameType.kSaveBox] = static () => new MinigameSaveBox(),
        [EMinigameType.kAIBattleSample] = static () => new MinigameVSSample(),
        [EMinigameType.kAIBattleNinja] = static () => new MinigameVSNinja(),
        [EMinigameType.kAIBattleIce] = static () => new MinigameVSIce(),
        [EMinigameType.kAIBattleSuperLumi] = static () => new MinigameVSSuperLumi(),
    };

    private readonly Stack<IDisposable> _owned = [];
    private Flow _flow = null!;

    public enum EMinigameType
    {
        kSample, kAvoidWaterCannon, kCatchVop, kCharacterMatching, kSaveBox, kAIBattleSample, kAIBattleNinja, kAIBattleIce, kAIBattleSuperLumi,
    }

    public enum EFinishType { kFailed, kCleared }

    public event Action? OnMinigameLoadFinished;
    public event Action? OnMinigameStart;
    public event Action<EFinishType>? OnMinigameResult;
    public event Action<EFinishType>? OnMinigameFinished;

    /// <summary>Raised if the game can't be loaded or can't continue. No other event follows.</summary>
    public event Action<Exception>? OnBroken;

    public abstract EMinigameType MinigameType { get; }
    public int Difficulty { get; private set; }
    public int Seed { get; private set; }

    protected Random Random => field ??= new(Seed);
    protected Host Host => _flow.Host;

    public static Minigame Create(EMinigameType type, int difficulty, int? seed = null)
    {
        var game = MinigameTypeMap.TryGetValue(type, out var create) ? create() : throw new ArgumentException($"Failed to find type : {type}");
        (game.Difficulty, game.Seed) = (difficulty, seed ?? GlobalRandom.Source.Next());
        return game;
    }

    public void Start()
    {
        _flow = new SceneObject("Minigame", Host.Current.Root).Add<Flow>();
        Run(MainRoutine());
    }

    public void Dispose()
    {
        _flow?.StopRoutines();
        while (_owned.TryPop(out var part))
            part.Dispose();
        _flow?.Object.Destroy();
    }

    /// <summary>Runs a routine at the same time as the game, until the game is disposed.</summary>
    public Routine Run(IEnumerator steps) => _flow.StartRoutine(steps.Catch(error =>
    {
        _flow.StopRoutines();
        OnBroken.SafeInvoke(error);
    }));

    public int[]? IntListFromTable(string key) => ConfigMinigameTable.Get()?.GetSetting($"{MinigameType}", key, Difficulty);

    public int[] IntListFromTable(string key, int[] fallback) => IntListFromTable(key) ?? fallback;

    public int IntFromTable(string key, int fallback) => IntListFromTable(key) is [var first, ..] ? first : fallback;

    public bool BoolFromTable(string key, bool fallback) => IntFromTable(key, fallback ? 1 : 0) != 0;

    public bool[] BoolListFromTable(string key, bool[] fallback) => IntListFromTable(key) is { } list ? [.. list.Select(static value => value != 0)] : fallback;

    protected static IEnumerator Until(Func<bool> condition)
    {
        while (!condition())
            yield return null;
    }

    /// <summary>Reads a time from the table and converts it to seconds. The table and the fallback use milliseconds.</summary>
    protected float SecondsFromTable(string key, int fallback) => IntFromTable(key, fallback) / 1000f;

    /// <summary>Returns the value for this level from a list in the table. Null if the list is too short.</summary>
    protected int? AtLevel(string key, int level) => IntListFromTable(key) is { } list && level < list.Length ? list[level] : null;

    protected abstract IEnumerator MainRoutine();

    protected T Own<T>(T part) where T : IDisposable
    {
        _owned.Push(part);
        return part;
    }

    protected void RaiseLoadFinished() => OnMinigameLoadFinished.SafeInvoke();

    protected void RaiseStart() => OnMinigameStart.SafeInvoke();

    protected void RaiseResult(EFinishType result) => OnMinigameResult.SafeInvoke(result);

    /// <summary>Ends the game. All routines of the script are stopped.</summary>
    protected void Finish(EFinishType result)
    {
        _flow.StopRoutines();
        OnMinigameFinished.SafeInvoke(result);
    }

    private sealed class Flow : Component;
}
