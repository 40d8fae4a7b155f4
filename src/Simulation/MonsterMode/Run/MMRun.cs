using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>What the player does in one step. A press must be held until a step has read it.</summary>
/// <param name="Move">Any length; y is up.</param>
public readonly record struct MMInput(Vector2 Move, bool Skill = false, bool Item1 = false, bool Item2 = false);

/// <summary>One chapter, played stage by stage. The same seed, input and replies give the same run.</summary>
public sealed class MMRun
{
    public const float StepTime = 0.02f;

    private readonly ITextSource _maps;
    private MMGameLevel? _level;

    /// <param name="hooks">Null for a run without a server.</param>
    /// <param name="status">From the reply to entering.</param>
    public MMRun(MMGameContext context, IMMRunHooks? hooks, PbMMInGameStatus? status, ITextSource maps, ulong seed)
    {
        Context = context;
        Hooks = hooks ?? new MMStandAloneHooks(this);
        Status = status ?? new();
        Random = new(seed);
        _maps = maps;
    }

    public MMGameContext Context { get; }

    public IMMRunHooks Hooks { get; }

    public bool IsStandAlone => Hooks is MMStandAloneHooks;

    /// <summary>The latest status from the server. Its offers belong to the stage just cleared; map, gold monster and drops to the next.</summary>
    public PbMMInGameStatus Status { get; internal set; }

    public SimRandom Random { get; }

    /// <summary>The game's speed over the slow motion of a last hit, from 0 to 1.</summary>
    public Func<float, float> FinalShotTimeScaler { get; init; } = static _ => 1;

    public MMGameLevel Level => _level ?? throw new InvalidOperationException("No stage has been started.");

    /// <summary>In chronological order. The caller that steps the run empties the list.</summary>
    public List<MMRecord> Records { get; } = [];

    /// <summary>The window on top, if any.</summary>
    public MMPrompt? Prompt => _level?.Prompt;

    public bool IsLastStage => Context.CurrentStageIndex + 1 == Context.StageInfos.Length;

    /// <summary>Lost, or the last stairs taken.</summary>
    public bool IsOver => Level.Result == EGameLevelResult.kFailed || Level.Result == EGameLevelResult.kCleared && IsLastStage;

    /// <summary>Builds the stage on the map that the server has named.</summary>
    /// <param name="startFromPrevious">A resumed run: the stage was cleared before, and is shown empty.</param>
    /// <param name="map">Played in place of the stage's own, as the editor does.</param>
    /// <exception cref="MMMapException">The map is missing or can't be read, or a row of what is on it has a fault.</exception>
    public void StartNewStage(int stageIndex, bool startFromPrevious = false, MMMapFile? map = null)
    {
        if (stageIndex < 0 || stageIndex >= Context.StageInfos.Length)
            throw new IndexOutOfRangeException($"pStageIndex({stageIndex}) is out range of StageInfo({Context.StageInfos.Length})");
        var id = Context.StageInfos[stageIndex].StageID;
        var stage = MMStagesTable.GetTableRow(id) ?? throw new MMMapException($"stage {id} has no row");
        var standAlone = Hooks as MMStandAloneHooks;
        standAlone?.PrepareStage(stage);
        map ??= MMMapFile.Load(_maps, startFromPrevious && standAlone == null ? GetPreviousMap(Status.map_id) : Status.map_id);
        var before = Context.CurrentStageIndex;
        Context.CurrentStageIndex = stageIndex;
        try
        {
            _level = new(this, new(map, stage), startFromPrevious);
        }
        catch (Exception error) when (error is InvalidDataException or ArgumentException or IndexOutOfRangeException)
        {
            // A run whose next room can't be opened ends in the room before.
            Context.CurrentStageIndex = before;
            throw new MMMapException($"stage {id} can't be built: {error.Message}");
        }
        standAlone?.DrawOffers(Status);
    }

    /// <summary>After the stairs of a stage that is not the last.</summary>
    public void StartNextStage()
    {
        Context.IsPlayerDamagedLastStage = Level.IsPlayerDamaged;
        StartNewStage(Context.CurrentStageIndex + 1);
    }

    /// <summary>Lets <see cref="StepTime"/> pass, unless the level is frozen.</summary>
    public void Step(MMInput input) => Level.Step(input);

    /// <summary>Closes the <see cref="Prompt"/>. An answer that it doesn't offer is ignored.</summary>
    public void Answer(int index) => Level.Answer(index);

    internal static int ToSteps(float seconds) => (int)MathF.Ceiling(Math.Clamp(seconds, 0, 1e6f) / StepTime - 0.01f);

    internal static void Replace<T>(List<T> list, IEnumerable<T> items)
    {
        T[] copy = [.. items];
        list.Clear();
        list.AddRange(copy);
    }

    private static string GetPreviousMap(string map)
    {
        var stages = MMStagesTable.Get();
        return stages?.GetStageOfMap(map) is { } waiting
            && stages.GetStages(waiting.ChapterID).FirstOrDefault(row => row.StageNo == waiting.StageNo - 1) is { } previous
            ? previous.MapJsonPath0
            : map;
    }
}
