/*
 * Holds what a run yields: its presses, the screens it opened and its faults. A child process
 * hands its Outcome to the parent as JSON, so new members must survive serialization.
 */
using Kiv.Client.Ui;

namespace Kiv.Bench.Monkey;

internal sealed record Outcome(int Presses, UISlotType[] Screens, List<Fault> Faults);

internal enum FaultKind { Error, DeadEnd, WrongBalance, UntoldOutcome }

internal sealed record Fault(FaultKind Kind, int Seed, int Press, string Message, string[] LastPresses)
{
    public override string ToString() => $"{Kind} at press {Press} of KIV_SEED={Seed}: {Message}\n  After:\n    {string.Join("\n    ", LastPresses)}\n";
}

/// <summary>A fault that the program doesn't log by itself.</summary>
internal sealed class FaultException(FaultKind kind, string message) : Exception(message)
{
    public FaultKind Kind => kind;
}
