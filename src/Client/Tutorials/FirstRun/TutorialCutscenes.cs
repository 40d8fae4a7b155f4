using System.Collections;
using Kiv.Client.Figures;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;

namespace Kiv.Client.Tutorials;

/// <summary>The victory scene after the first match. It exists a few frames longer than the script and is followed by the title.</summary>
public sealed class Tutorial_Cutscene_01 : Component
{
    private const float ClipSeconds = 3.5f;

    public JOVObjectAnchor CH = null!;

    public bool IsClipEnd { get; private set; }

    protected override void OnStart() => StartRoutine(Play());

    // The interface may be closed during the scene if the session ends.
    protected override void OnDisable() => Object.Destroy();

    private IEnumerator Play()
    {
        var hero = JOVMeshCreator.Instance.CreateCharacter((int)ECharacterIds.kPemmo)!;
        CH.OnSetMesh(hero);
        hero.PlayAnimation(JOVMeshCharacter.EState.kTutorialEnding);
        yield return Wait.Seconds(ClipSeconds);
        IsClipEnd = true;
        yield return Wait.Frames(10);
        GuideSlot.Add<Tutorial_Cutscene_02>("FirstRun/title");
        GuideSlot.Remove(this);
    }
}

/// <summary>The title that covers the change to the next stage and then fades.</summary>
public sealed class Tutorial_Cutscene_02 : Component
{
    private const float Seconds = 5;

    protected override void OnStart() => StartRoutine(Play());

    protected override void OnDisable() => Object.Destroy();

    private IEnumerator Play()
    {
        yield return Wait.Seconds(Seconds);
        GuideSlot.Remove(this);
    }
}

/// <summary>Covers the controls below the title while the player sees it. Escape ends the title.</summary>
public sealed class TitleCover : FocusScope
{
    public override bool TryClose()
    {
        GuideSlot.Remove(Object.FindAbove<Tutorial_Cutscene_02>()!);
        return true;
    }
}
