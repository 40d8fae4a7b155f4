using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>What the player does in one step. The caller has to keep a press until a step has read it.</summary>
/// <param name="Move">The direction, with any length; y is up.</param>
public readonly record struct MMInput(Vector2 Move, bool Skill = false, bool Item1 = false, bool Item2 = false);

/// <summary>One chapter, played stage by stage. With the same seed, input and replies, it always goes the same way.</summary>
public sealed class MMRun
{
    public const float StepTime = 0.02f;

    private readonly ITextSource _maps;
    private MMGameLevel? _level;

    /// <param name="hooks">Sends the requests to the server; null for a run without a server.</param>
    /// <param name="status">The status with which the server let the player start the run.</param>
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

    /// <summary>
    /// The latest status from the server. Its offers are for the stage that was just cleared. The map, the gold monster and
    /// the drops are for the next stage.
    /// </summary>
    public PbMMInGameStatus Status { get; internal set; }

    public SimRandom Random { get; }

    /// <summary>The speed of the game during the slow motion of the last hit. The argument goes from 0 to 1 in that time.</summary>
    public Func<float, float> FinalShotTimeScaler { get; init; } = static _ => 1;

    public MMGameLevel Level => _level ?? throw new InvalidOperationException("No stage has been started.");

    /// <summary>What has happened, the oldest first. The caller reads the list after a step, and then clears it.</summary>
    public List<MMRecord> Records { get; } = [];

    /// <summary>The window that waits for an answer, if there is one.</summary>
    public MMPrompt? Prompt => _level?.Prompt;

    public bool IsLastStage => Context.CurrentStageIndex + 1 == Context.StageInfos.Length;

    /// <summary>Whether the run has ended: the hero has lost, or has taken the stairs of the last stage.</summary>
    public bool IsOver => Level.Result == EGameLevelResult.kFailed || Level.Result == EGameLevelResult.kCleared && IsLastStage;

    /// <summary>Builds the stage. The server has chosen its map.</summary>
    /// <param name="startFromPrevious">Whether the run is continued. A stage that the player had already cleared then has no monsters.</param>
    /// <param name="map">A map to play instead, as the editor does.</param>
    /// <exception cref="MMMapException">The map is missing or can't be read, or the row of something on it has a fault.</exception>
    public void StartNewStage(int stageIndex, bool startFromPrevious = false, MMMapFile? map = null)
    {
        if (stageIndex < 0 || stageIndex >= Context.StageInfos.Length)
            throw new IndexOutOfRangeException($"pStageIndex({stageIndex}) is out range of StageInfo({Context.StageInfos.Length})");
        var id = Context.StageInfos[stageIndex].StageID;
        var stage = MMStagesTable.GetTableRow(id) ?? throw new MMMapException($"stage {id} has no row");
        // A run that was left in its first room goes on there. The server still waits for this room, so its monsters are back.
        startFromPrevious &= Status.stage != stage.StageNo;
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
            // If the next stage can't be opened, the run stays in the stage before it.
            Context.CurrentStageIndex = before;
            throw new MMMapException($"stage {id} can't be built: {error.Message}");
        }
        standAlone?.DrawOffers(Status);
    }

    /// <summary>Called when the hero has taken the stairs, except in the last stage.</summary>
    public void StartNextStage()
    {
        Context.IsPlayerDamagedLastStage = Level.IsPlayerDamaged;
        StartNewStage(Context.CurrentStageIndex + 1);
    }

    /// <summary>Lets <see cref="StepTime"/> pass, unless a window has stopped the game.</summary>
    public void Step(MMInput input) => Level.Step(input);

    /// <summary>Answers the <see cref="Prompt"/> and closes it. Answers that it doesn't have are ignored.</summary>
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
