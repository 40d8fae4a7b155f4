using System.Reflection;
using Kiv.Tables.Menus;

namespace Kiv.Client.Tutorials;

/// <summary>Declares a <see cref="TutorialScript"/> as a step of a tutorial. A script can belong to several tutorials.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = false)]
public class TutorialOrderAttribute(ETutorialType container, uint orderInFlow, StageEnum runsIn) : Attribute
{
    public ETutorialType ContainerTutorial => container;
    public uint OrderInTutorial => orderInFlow;
    public StageEnum ContainerStage => runsIn;
}

public sealed class TutorialStep(Type scriptType, StageEnum container)
{
    public enum Status { kNotStartedYet, kInProgress, kEnded }

    public Type ScriptType => scriptType;
    public StageEnum Container => container;
    public Status CurrentStatus { get; set; }
}

/// <summary>What happens after a step: either a move to another stage, or another script in the same stage.</summary>
public sealed record AfterTutorialCommand(StageEnum? TargetStage = null, TutorialScript? AnotherTutorial = null);

/// <summary>The steps of one tutorial. Each object can be played only once.</summary>
public sealed class Tutorial(ETutorialType type, IReadOnlyList<TutorialStep> steps)
{
    private static readonly ILookup<ETutorialType, (Type Script, TutorialOrderAttribute Order)> Declarations = (
        from script in ReflectionHelper.GetSubclassTypeList<TutorialScript>()
        from order in script.GetCustomAttributes<TutorialOrderAttribute>()
        orderby order.OrderInTutorial
        select (script, order)).ToLookup(static step => step.order.ContainerTutorial);

    private int _current;

    /// <summary>All tutorials that have a script.</summary>
    public static IEnumerable<ETutorialType> All => Declarations.Select(static steps => steps.Key).Order();

    public ETutorialType TutorialType => type;
    public IReadOnlyList<TutorialStep> Steps => steps;
    public TutorialStep CurrentStep => steps[_current];

    /// <summary>Moves on to the next step. Returns false if the current step is the last one.</summary>
    public bool GotoNextStep() => _current + 1 < steps.Count && ++_current > 0;

    public static class Factory
    {
        /// <summary>
        /// Returns null if the tutorial has no scripts. It also returns null if the table has no row for it, unless isForce is true.
        /// </summary>
        public static Tutorial? Create(ETutorialType type, bool isForce = false)
        {
            if (!Declarations.Contains(type) || !isForce && TutorialTable.GetTableRow((int)type) == null)
                return null;
            List<TutorialStep> steps = [.. Declarations[type].Select(static step => new TutorialStep(step.Script, step.Order.ContainerStage))];
            if (Declarations[type].First().Order is TrainingAttribute)
                steps.Insert(0, new TutorialStep(typeof(TutoScript_Training_Entry), StageEnum.kLobby));
            return new Tutorial(type, steps);
        }
    }
}
