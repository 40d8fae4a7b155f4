/*
 * Builds the interface parts that the table lists for the current mode and drives them as one. The
 * constructor sends each row id through Create, which picks a class with Make and initializes it;
 * parts that come out null are left out. Afterwards the owner switches them with IsActivated,
 * calls Update with the time passed, and ends them with Dispose. The list keeps the table's order,
 * which is also the order of updating and disposing.
 */
using Kiv.Common;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;

namespace Kiv.Client.Hud;

/// <summary>All parts of the interface that a mode has.</summary>
public sealed class MatchHud : IDisposable
{
    private readonly List<GameUISystem> _systems = [];

    public MatchHud(HudToken token)
    {
        // A mode without a row gives a HUD without parts, not an error.
        foreach (var id in GameModesTable.GetTableRow((int)token.Core.CurrentGameMode)?.GamePlayUIs ?? [])
            if (Create(id, token) is { } system)
                _systems.Add(system);
    }

    public IReadOnlyList<GameUISystem> Systems => _systems;

    public bool IsActivated
    {
        // Gives back what was last set here, false at first; it doesn't ask the parts.
        get;
        set
        {
            field = value;
            foreach (var system in _systems)
                system.IsActivated = value;
        }
    }

    /// <summary>The part that a row of the table describes. Null for rows that name none, and when it can't be made.</summary>
    public static GameUISystem? Create(int rowId, HudToken token)
    {
        // Types that Make doesn't know end here too, such as kCloverResult, whose row MatchEnding
        // reads for its time.
        if (GamePlayUITable.GetTableRow(rowId) is not { } row || Make((EGameUISystemType)row.UIType) is not { } system)
            return null;
        try
        {
            system.Initialize(token, row);
            return system;
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            // Initialize may have stopped halfway, so a part's Dispose has to cope with fields
            // that were never set.
            system.Dispose();
            return null;
        }
    }

    /// <summary>A part that fails leaves the others running.</summary>
    public void Update(float delta)
    {
        // A part that threw stays in the list and is tried again next time. No part may dispose
        // this HUD from its Update: clearing the list would break the loop.
        foreach (var system in _systems)
        {
            try
            {
                system.Update(delta);
            }
            catch (Exception error)
            {
                Debug.LogException(error);
            }
        }
    }

    public void Dispose()
    {
        foreach (var system in _systems)
            system.Dispose();
        _systems.Clear();
    }

    private static GameUISystem? Make(EGameUISystemType type) => type switch
    {
        EGameUISystemType.kTimer => new TimerUISystem(),
        EGameUISystemType.kRevivalScoreboard => new ScoreBoardUISystem(dropsFly: true),
        EGameUISystemType.kDeathmatchScoreboard or EGameUISystemType.kManduScoreboard => new ScoreBoardUISystem(dropsFly: false),
        EGameUISystemType.kRevivalWaitingUsers => new RevivalWaitingUsersUISystem(),
        EGameUISystemType.kKillLog => new KillLogUISystem(),
        EGameUISystemType.kMyRankPanel => new MyRankPanelUISystem(),
        EGameUISystemType.kMyScorePanel => new MyScorePanelUISystem(),
        EGameUISystemType.kAliveUserCount => new AliveUserCountUISystem(),
        EGameUISystemType.kFeverMode => new FeverModeUISystem(),
        EGameUISystemType.kCalledGame => new CalledGameUISystem(),
        _ => null,
    };
}

/// <summary>The numbers by which tables name the parts.</summary>
public enum EGameUISystemType
{
    /// <summary>
    /// Rows store these numbers as UIType, so existing ones must keep their value; a new part needs
    /// a number here and a case in Make.
    /// </summary>
    kInvalid = 0,
    kCalledGame = 1,
    kFeverMode = 2,
    kRevivalWaitingUsers = 8,
    kMyRankPanel = 9,
    kTimer = 11,
    kKillLog = 14,
    kAliveUserCount = 19,
    kDeathmatchScoreboard = 21,
    kRevivalScoreboard = 22,
    kManduScoreboard = 23,
    kMyScorePanel = 31,
    kCloverResult = 33,
}
