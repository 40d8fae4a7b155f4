namespace Kiv.Simulation.Events;

public enum EFeverModeReason
{
    kNone = 0,
    kTime = 1,
    kPlayerKills = 2,
}

public sealed record FeverModeOnEventData(EFeverModeReason FeverModeReason) : IKivEventData;

public sealed record HonerAchieveEventData(int HonorID, uint PlayerID, uint EventTimestamp) : IKivEventData;

/// <summary>The state of the scores. Without maps nothing has been scored yet.</summary>
public sealed class ScoreInfoEventData : ITimeBaseEvent
{
    public const int NoGoal = -1;

    /// <summary>The score that ends the match; negative for none.</summary>
    public int GoalScore { get; init; } = NoGoal;

    /// <summary>Score by team, in the order in which the teams came.</summary>
    public OrderedDictionary<uint, uint> TeamScoreMap { get; init; } = [];

    /// <summary>Score by player UID.</summary>
    public OrderedDictionary<uint, uint> UserScoreMap { get; init; } = [];

    public uint Timestamp { get; init; }

    public ScoreChangeReason ScoreChangeReason { get; init; }

    uint ITimeBaseEvent.EventTimestamp => Timestamp;

    /// <summary>A later entry for a team or a player replaces an earlier one.</summary>
    public static ScoreInfoEventData From(SCMatchScoreInfo notice)
    {
        var info = new ScoreInfoEventData
        {
            GoalScore = notice.ShouldSerializescore_goal() ? (int)notice.score_goal : NoGoal, Timestamp = notice.ts, ScoreChangeReason = notice.change_reason,
        };
        foreach (var team in notice.team_score)
            info.TeamScoreMap[(uint)team.team_id] = (uint)team.score;
        foreach (var user in notice.user_score)
            info.UserScoreMap[user.id] = user.score;
        return info;
    }

    public uint GetTeamScore(uint team) => TeamScoreMap.GetValueOrDefault(team);

    public uint GetUserScore(uint uid) => UserScoreMap.GetValueOrDefault(uid);

    /// <summary>The score of the first team that is another one.</summary>
    public uint GetFirstOtherTeamScore(uint team)
    {
        foreach (var (other, score) in TeamScoreMap)
        {
            if (other != team)
                return score;
        }
        return 0;
    }
}

/// <summary>Somebody else holds a zone, or is alone in it and begins to take it; -1 is nobody.</summary>
/// <param name="Zone">Its place in the map's list.</param>
public sealed record ZoneStateEventData(int Zone, int Holder, int Challenger, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The zone that is left and the one it shrinks to.</summary>
public abstract record MagneticFieldShrinkEventDataBase(
    MagneticShrinkType ShrinkType,
    StCellCoord CurrentBottomLeft,
    StCellCoord CurrentTopRight,
    StCellCoord SafeBottomLeft,
    StCellCoord SafeTopRight,
    uint StartTimestamp,
    float Duration) : IKivEventData;

public sealed record RecvMagneticFieldShrinkEventData(
    MagneticShrinkType ShrinkType,
    StCellCoord CurrentBottomLeft,
    StCellCoord CurrentTopRight,
    StCellCoord SafeBottomLeft,
    StCellCoord SafeTopRight,
    uint StartTimestamp,
    float Duration)
    : MagneticFieldShrinkEventDataBase(
        ShrinkType, CurrentBottomLeft, CurrentTopRight, SafeBottomLeft, SafeTopRight, StartTimestamp, Duration);

public sealed record ResetMagneticFieldShrinkEventData(
    MagneticShrinkType ShrinkType,
    StCellCoord CurrentBottomLeft,
    StCellCoord CurrentTopRight,
    StCellCoord SafeBottomLeft,
    StCellCoord SafeTopRight,
    uint StartTimestamp,
    float Duration)
    : MagneticFieldShrinkEventDataBase(
        ShrinkType, CurrentBottomLeft, CurrentTopRight, SafeBottomLeft, SafeTopRight, StartTimestamp, Duration);

public sealed record MagneticFieldShrinkEventData(
    StCellCoord BottomLeft,
    StCellCoord TopRight,
    MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus MagnetFieldShrinkStatus) : IKivEventData
{
    public enum EMagnetFieldShrinkStatus
    {
        kNone = 0,
        kStart = 1,
        kInProgress = 2,
        kEnd = 3,
    }
}

public sealed record MagneticFieldStatusEventData(IReadOnlyList<KeyValuePair<Player, MagneticFieldStatus>> Status)
    : IKivEventData;

public sealed record MagneticFieldHurtOnOffEventData(bool IsActive) : IKivEventData;

public enum ECameraShakeEventType
{
    kTouch = 0,
    kBeTouched = 1,
    kHitByWater = 2,
    kSkillCast = 3,
    kHitBySkill = 4,
}

public sealed record CameraShakeEventData(
    ECameraShakeEventType CameraShakeEventType, int CameraShakeTableDataId, uint EventTimestamp) : ITimeBaseEvent;

public enum ECameraType
{
    kFixed = 0,
    kScroll = 1,
    kEnd = 2,
}

public sealed record ChangeCameraTypeEventData(
    ECameraType CameraType, int PressedSkillId = 0, float ScrollCameraZoomRatio = 1) : IKivEventData
{
    public ChangeCameraTypeEventData(int pressedSkillId, float scrollCameraZoomRatio)
        : this(ECameraType.kScroll, pressedSkillId, scrollCameraZoomRatio)
    {
    }
}

public sealed record ClearAllCameraTypeEventData(
    ClearAllCameraTypeEventData.EClearReason ClearReason = ClearAllCameraTypeEventData.EClearReason.kDefault,
    int PressedSkillId = 0) : IKivEventData
{
    public ClearAllCameraTypeEventData(int pressedSkillId)
        : this(EClearReason.kControllerEnd, pressedSkillId)
    {
    }

    public enum EClearReason
    {
        kDefault = 0,
        kSkillEnd = 1,
        kControllerEnd = 2,
    }
}

/// <summary>A sound at one or several places of the board, or everywhere.</summary>
public sealed record PlayGameSoundEventData(
    string SoundClipName, Vector2? SourcePosition = null, IReadOnlyList<Vector2>? SourcePositions = null)
    : IKivEventData;
