using System.Text.Json.Serialization;
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>What the hero takes from stage to stage. It is stored, so that the player can continue the run after a restart.</summary>
public sealed class MMGameContext
{
    public bool IsPlayerDamagedLastStage { get; set; } = true;
    public bool HasBlackMarketAppeared { get; set; }
    public bool HasGoldGgomulAppeared { get; set; }

    public MMPlayerData PlayerData { get; set; } = new();
    public StStageInfo[] StageInfos { get; set; } = [];
    public int CurrentStageIndex { get; set; }
    public int CurrentChapter { get; set; }
    public int CashRevivalLeft { get; set; }
    public int RedVirir { get; set; }

    /// <summary>The coins of a cleared room that are still on their way to the hero.</summary>
    public int RedVirirOnFloor { get; set; }

    [JsonIgnore]
    public DecoTheme MapDecoTheme => MMMapLoader.GetDecoTheme(CurrentChapter);

    [JsonIgnore]
    public StStageInfo CurrentStageInfo => StageInfos[CurrentStageIndex];

    /// <summary>Creates a new run. Returns null if this character can't be played here, or if the chapter has no stages.</summary>
    /// <param name="stageID">The number of the first stage to play, counted from 1.</param>
    /// <param name="stageInfoOverrides">Stages to play instead of the chapter's own.</param>
    public static MMGameContext? Create(
        int chapterID, int stageID, int characterID, List<int>? decorations = null, IReadOnlyCollection<StStageInfo>? stageInfoOverrides = null)
    {
        StStageInfo[] stages = stageInfoOverrides is { Count: > 0 } ? [.. stageInfoOverrides]
            : [.. MMStagesTable.Get()?.GetStages(chapterID).Select(StStageInfo.Of) ?? []];
        if (stages.Length == 0 || MMPlayerData.CreateFromTableData(characterID, decorations) is not { } player)
            return null;
        return new()
        {
            CurrentChapter = chapterID,
            CurrentStageIndex = stageID - 1,
            PlayerData = player,
            StageInfos = stages,
            CashRevivalLeft = MMConfigGeneralTable.GetInt("MMUser:RevivalCount"),
        };
    }

    public void SetCurrentStageByID(int stageID) => CurrentStageIndex = stageID - 1;

    /// <summary>
    /// Takes over the values from the server. They can lower what the stored run says, but never raise it. A
    /// new run starts with full health.
    /// </summary>
    public MMGameContext Patch(CSMMEnterGame request, SCMMEnterGame? reply)
    {
        if (reply?.in_game_status is not { } status)
            return this;
        var isResumed = request.ShouldSerializestage_id();
        PlayerData = PlayerData with
        {
            HP = isResumed ? Math.Min(PlayerData.HP, status.max_hp) : status.max_hp,
            MaxHP = status.max_hp,
            BaseAD = status.attack,
            Level = Math.Min(PlayerData.Level, status.level),
            Exp = Math.Min(PlayerData.Exp, status.exp),
            AddOnIDs = [.. status.apply_addons.SelectMany(addOn => Enumerable.Repeat(addOn.add_on_id, Math.Max(addOn.apply_count, 0)))],
        };
        (RedVirir, RedVirirOnFloor) = (Math.Min(RedVirir + RedVirirOnFloor, status.earned_red_virir), 0);
        CashRevivalLeft = Math.Min(CashRevivalLeft, status.revive_left);
        CurrentChapter = request.chapter;
        if (isResumed)
            SetCurrentStageByID(request.stage_id);
        return this;
    }
}

public readonly record struct StStageInfo(int StageID, int StageNumber, int Difficulty, int RedVirir, bool IsAngel, bool IsBoss, string BGM)
{
    public static StStageInfo Of(MMStagesTable.MMStagesData row) => new(row.ID, row.StageNo, row.Difficulty, row.Gold, row.HasAngel, row.IsBoss, row.BGM);
}
