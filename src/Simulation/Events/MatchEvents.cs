namespace Kiv.Simulation.Events;

public enum EFeverModeReason
{
    kNone = 0,
    kTime = 1,
    kPlayerKills = 2,
}

public sealed record FeverModeOnEventData(EFeverModeReason FeverModeReason) : IKivEventData;

public sealed record HonerAchieveEventData(int HonorID, uint PlayerID, uint EventTimestamp) : IKivEventData;

/// <summary>The scores of a match. Before anybody has scored, the two maps are empty.</summary>
public sealed class ScoreInfoEventData : ITimeBaseEvent
{
    public const int NoGoal = -1;

    /// <summary>The score that ends the match; negative if no score does.</summary>
    public int GoalScore { get; init; } = NoGoal;

    /// <summary>The score of each team, in the order in which the teams were added.</summary>
    public OrderedDictionary<uint, uint> TeamScoreMap { get; init; } = [];

    /// <summary>The score of each player, by UID.</summary>
    public OrderedDictionary<uint, uint> UserScoreMap { get; init; } = [];

    public uint Timestamp { get; init; }

    public ScoreChangeReason ScoreChangeReason { get; init; }

    uint ITimeBaseEvent.EventTimestamp => Timestamp;

    /// <summary>If the notice lists a team or a player twice, the later entry counts.</summary>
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

    /// <summary>Returns the score of the first team in the list that isn't this one.</summary>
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

/// <summary>Another team holds a zone, or is alone in it and begins to take it. The team -1 means nobody.</summary>
/// <param name="Zone">The index of the zone in the map's list.</param>
public sealed record ZoneStateEventData(int Zone, int Holder, int Challenger, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The closing field shrinks: the area that is free now, and the one that will stay free.</summary>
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

/// <summary>Plays a sound at one or several places of the board, or everywhere.</summary>
/// <param name="Cause">What can end the sound early, with <see cref="StopGameSoundEventData"/>; null for most sounds.</param>
public sealed record PlayGameSoundEventData(
    string SoundClipName, Vector2? SourcePosition = null, IReadOnlyList<Vector2>? SourcePositions = null, object? Cause = null)
    : IKivEventData;

public sealed record StopGameSoundEventData(object Cause) : IKivEventData;
