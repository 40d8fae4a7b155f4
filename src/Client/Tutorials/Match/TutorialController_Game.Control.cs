using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;

namespace Kiv.Client.Tutorials;

public enum EGameRuleType { kNone, kBubbleBurst, kWarningOnBurst, kBubbleTimeFx }

// Controls the user's buttons, the rules of the match and the movements of all players. Each returned object only restores what its own
// call has changed.
public sealed partial class TutorialController_Game
{
    private readonly HashSet<GamepadComponentType> _lockedParts = [];
    private readonly Dictionary<Player, object> _walks = [];

    public static IReadOnlyList<GamepadComponentType> AllParts { get; } = [kJoyStick, kLaunchBubble, kSuperSkill, kSkill1, kSkill2];

    public bool IsLocked(GamepadComponentType part) => _lockedParts.Contains(part);

    /// <summary>Locks a button on all devices. The script can still move the player and use the player's skills.</summary>
    public IDisposable LockGamepadComponent(GamepadComponentType part, bool isForce = false)
    {
        if (!_lockedParts.Add(part) && !isForce)
            return Disposable.Empty;
        PadView.LockGamepadComponent(part);
        if (part == kJoyStick)
            PadView.TargetPlayer?.StopMoving();
        return Undo(() => UnlockGamepadComponent(part));
    }

    public IDisposable UnlockGamepadComponent(GamepadComponentType part)
    {
        if (!_lockedParts.Remove(part))
            return Disposable.Empty;
        PadView.UnlockGamepadComponent(part);
        return Undo(() => LockGamepadComponent(part));
    }

    public IDisposable HideGamepadComponent(GamepadComponentType part)
    {
        PadView.HideGamepadComponent(part);
        return Undo(() => PadView.ShowGamepadComponent(part));
    }

    /// <summary>Allows only this cell as the target of the super skill.</summary>
    public IDisposable ForceSuperskillTarget(StCellCoord cell)
    {
        PadView.SetSuperskillTargetForcibly(cell);
        return Undo(() => PadView.UnSetForcedSuperskillTarget());
    }

    /// <summary>Shows buttons as forbidden without locking them. Both basic skills always change together.</summary>
    public void SetProhibitionMark(GamepadComponentType part, bool prohibit)
    {
        foreach (var marked in part is kSkill1 or kSkill2 ? [kSkill1, kSkill2] : new[] { part })
            PadView.SetProhibitionMark(marked, prohibit);
    }

    /// <summary>Locks all buttons at once. Buttons that were locked one by one stay locked afterwards.</summary>
    public IDisposable LockControlView()
    {
        if (PadView.Locked)
            return Disposable.Empty;
        PadView.Lock();
        return Undo(() => PadView.Unlock());
    }

    /// <summary>
    /// Switches a rule off until the returned object is disposed. At first, bubbles burst, and the remaining time of bubbles and trapped
    /// players is visible, but there are no early warnings.
    /// </summary>
    public IDisposable LockGameRule(EGameRuleType rule)
    {
        SetGameRule(rule, false);
        return Undo(() => UnlockGameRule(rule));
    }

    public void UnlockGameRule(EGameRuleType rule) => SetGameRule(rule, true);

    /// <summary>
    /// Walks a player straight to the middle of a cell, without avoiding obstacles. The walk ends early if the player is popped or starts
    /// another walk. It also ends when the player is trapped, unless the last parameter is false.
    /// </summary>
    public IEnumerator Move(Player player, StCellCoord cell, EDirectionType facing = EDirectionType.kNone, bool cancelInBubbleState = true)
    {
        var hasArrived = false;
        yield return Drive(player, cancelInBubbleState, () => hasArrived = MoveAgent.Steer(player, cell.Center, Host.Clock.Delta));
        if (!hasArrived)
            yield break;
        player.Position = cell.Center;
        Turn(player, facing);
        yield return null;
    }

    /// <summary>Works like <see cref="Move"/>, but avoids obstacles.</summary>
    public IEnumerator Travel(Player player, StCellCoord cell)
    {
        var agent = new MoveAgent(player, cell);
        yield return Drive(player, cancelInBubbleState: true, () => agent.Update(Host.Clock.Delta));
        yield return null;
    }

    public void StopNpcMoving(Player player)
    {
        _walks.Remove(player);
        player.StopMoving();
    }

    /// <summary>Returns an object that restores something when it is disposed. It does nothing if the match has already ended.</summary>
    private IDisposable Undo(Action undo) => Disposable.Create(() =>
    {
        if (_presentation != null)
            undo();
    });

    private IEnumerator Drive(Player player, bool cancelInBubbleState, Func<bool> step)
    {
        var walk = _walks[player] = new object();
        using var stop = Undo(() =>
        {
            if (IsMine())
                StopNpcMoving(player);
        });
        while (IsMine() && player.State is not Player.PlayerDeadState && !(cancelInBubbleState && player.IsInBalloonState) && !step())
            yield return null;

        bool IsMine() => _walks.GetValueOrDefault(player) == walk;
    }

    private void SetGameRule(EGameRuleType rule, bool isOn)
    {
        if (rule == EGameRuleType.kBubbleBurst)
            GameLogic.IsBubbleBurstEnabled = isOn;
        else if (rule == EGameRuleType.kWarningOnBurst)
            GameLogic.IsBurstWarningEnabled = isOn;
        else if (rule == EGameRuleType.kBubbleTimeFx)
        {
            SpriteView.Bubbles.ShowsFuses = isOn;
            SpriteView.Players.All.ForEach(player => player.EnableTimeFxForInBubble = isOn);
        }
    }
}
