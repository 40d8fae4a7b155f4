using System.Collections;
using Kiv.Client.Match;
using Kiv.Tables.Characters;

namespace Kiv.Client.Tutorials;

/// <summary>The hero's triumph after the first match. It outlives the script by some frames, and hands over to the title card.</summary>
public sealed class Tutorial_Cutscene_01 : Component
{
    private const float ClipSeconds = 3.5f;

    public JOVObjectAnchor CH = null!;

    public bool IsClipEnd { get; private set; }

    protected override void OnStart() => StartRoutine(Play());

    // The interface can be shut down while the cutscene runs, when the session ends.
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

/// <summary>Covers the move to the next stage, and fades.</summary>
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
