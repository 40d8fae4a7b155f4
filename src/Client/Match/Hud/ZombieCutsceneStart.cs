using System.Collections;
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>The opening scene of a game of tag. It shows the first hunter until the match begins.</summary>
[TemplateKind("cutscene")]
public sealed class ZombieCutsceneStart : Component, IDisposable
{
    public const string TEMPLATE_PATH = "Ingame/Zombie_Cutscene_Start";

    private const int Catcher = 1002;

    /// <summary>The seconds before each bite.</summary>
    private static readonly float[] Bites = [0, 1, 0.2f, 0.1f, 0.2f, 0.7f, 0.2f];

    [Authored] public SceneObject? ChracterAnchor;
    [Authored("delay")] public float ZombieSpawnDelay = 0.5f;
    [Authored("enddelay")] public float EndAnimationDestroyDelay = 0.5f;

    public bool IsCounting { get; private set; }

    /// <summary>Counts "3, 2, 1" during the last three seconds before the match.</summary>
    public void StartCountdown()
    {
        IsCounting = true;
        StartRoutine(Count());
    }

    /// <summary>Ends the scene when the match begins. Without an animator, the scene stays until it is disposed.</summary>
    public void End()
    {
        if (Object.Get<Animator>() is not { } animator)
            return;
        animator.Play("end");
        StartRoutine(Leave());
    }

    public void Dispose()
    {
        if (this.IsAlive())
            Object.Destroy();
    }

    protected override void OnEnable() => StartRoutine(Rise());

    private IEnumerator Rise()
    {
        if (ChracterAnchor == null || JOVMeshCreator.Instance.CreateCharacter(Catcher) is not { } character)
            yield break;
        character.SetParent(ChracterAnchor);
        character.Transform.Position = Vector3.Zero;
        character.SetActive(false);
        yield return null;
        // If the scene is part of the interface, the character is drawn on the interface's layer.
        if (Object.FindAbove<JOVObjectAnchor>() is { } anchor)
        {
            character.SetLayerAll(Layers.Ui);
            character.SetSortingOrder(anchor.SortingOrder);
        }
        yield return Wait.Seconds(ZombieSpawnDelay);
        character.SetActive(true);
        character.PlayAnimation(JOVMeshCharacter.EState.kSpawn);
        // The bites wait during a pause, and end when the player leaves.
        foreach (var wait in Bites)
        {
            yield return Wait.Seconds(wait);
            SoundClipController.Instance.PlayFXClip("zombie_bite");
        }
    }

    private IEnumerator Count()
    {
        Object.Get<Animator>()?.Play("countdown");
        foreach (var clip in (string[])["count_3", "count_2", "count_1"])
        {
            SoundClipController.Instance.PlayFXClip(clip);
            yield return Wait.Seconds(1);
        }
    }

    private IEnumerator Leave()
    {
        yield return Wait.Seconds(EndAnimationDestroyDelay);
        Object.Destroy();
    }
}
