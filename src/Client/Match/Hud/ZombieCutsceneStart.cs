using System.Collections;
using System.Numerics;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>Sticky tag opens with the first catcher, who rises and snaps about until the match begins.</summary>
[TemplateKind("cutscene")]
public sealed class ZombieCutsceneStart : Component, IDisposable
{
    public const string TEMPLATE_PATH = "Ingame/Zombie_Cutscene_Start";

    private const int Catcher = 1002;

    private static readonly float[] Bites = [0, 1, 1.2f, 1.3f, 1.5f, 2.2f, 2.4f];

    [Authored] public SceneObject? ChracterAnchor;
    [Authored("delay")] public float ZombieSpawnDelay = 0.5f;
    [Authored("enddelay")] public float EndAnimationDestroyDelay = 0.5f;

    public bool IsCounting { get; private set; }

    /// <summary>"3, 2, 1" in the last three seconds.</summary>
    public void StartCountdown()
    {
        IsCounting = true;
        StartRoutine(Count());
    }

    /// <summary>Removes the cutscene when the match begins.</summary>
    public void End()
    {
        Object.Get<Animator>()?.Play("end");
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
        if (JOVMeshCreator.Instance.CreateCharacter(Catcher) is not { } character)
            yield break;
        character.SetParent(ChracterAnchor ?? Object);
        character.Transform.Position = Vector3.Zero;
        character.SetActive(false);
        yield return null;
        // Within the interface it is drawn as a part of it.
        if (Object.FindAbove<JOVObjectAnchor>() is { } anchor)
        {
            character.SetLayerAll(Layers.Ui);
            character.SetSortingOrder(anchor.SortingOrder);
        }
        yield return Wait.Seconds(ZombieSpawnDelay);
        character.SetActive(true);
        character.PlayAnimation(JOVMeshCharacter.EState.kSpawn);
        foreach (var delay in Bites)
            SoundClipController.Instance.PlayFXClip("zombie_bite", delay);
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
