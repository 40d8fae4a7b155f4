/*
 * Plays the arrival of a new character above all other screens. Create loads the hidden scene,
 * SetAcquireCharacter places the two figures, and SetVisible(true) leads to OnEnable, which builds
 * the buttons and texts. From then on the animator's events drive everything through
 * OnAnimationEvent, until End or a skip invokes EndCallback. Hiding the scene destroys figures and
 * controls and drops the callback, so both SetAcquireCharacter and EndCallback are needed again
 * before another showing.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.Figures;

public sealed class ProxyData_AcquiredCharacter : ProxyData
{
    public readonly ButtonField BlockerButton = new();
    public readonly ButtonField SkipButton = new();
    /// <summary>
    /// False until the first click on the blocker.
    /// </summary>
    public readonly BoolField SkipActive = new();
    /// <summary>
    /// Stays false until Reveal has filled in both texts.
    /// </summary>
    public readonly BoolField NameActive = new();
    public readonly StringField Name = new();
    public readonly StringField Description = new();
}

/// <summary>
/// The scene in which a new character arrives. It has a camera of its own and covers everything else. Its animator controls the scene by
/// these events: <c>Acquired:STATE</c>, <c>Dummy:STATE</c>, <c>Sound:NAME</c>, <c>Burst:PARTICLES</c>, <c>Reveal</c> and <c>End</c>.
/// </summary>
[TemplateKind("acquiredcharacter")]
public sealed class AcquiredCharacterDirecting : Component, IAnimationListener, IUpdate
{
    public const string TemplatePath = "Gacha_Test/Ch_Get";

    /// <summary>Higher than the sorting orders of all other screens.</summary>
    private const int FirstOrder = 8_000_000, FigureOrder = FirstOrder + 10, ControlsOrder = FirstOrder + 100;

    /// <summary>
    /// Tints the new character until Reveal clears the tint.
    /// </summary>
    private static readonly Color Shadow = Color.Parse("#2B3F8F");

    /// <summary>
    /// Collected so that OnSkip can stop what is still playing.
    /// </summary>
    private readonly List<AudioPlayInfo> _sounds = [];
    /// <summary>
    /// Null if the template has no parent object for the figure or its mesh can't be created; the
    /// scene then plays without it. The same holds for _dummy.
    /// </summary>
    private JOVMeshCharacter? _acquired;
    private JOVMeshCharacter? _dummy;
    private JOVProxyRoot? _controls;
    /// <summary>
    /// Remembered because Reveal looks up the name and description much later than
    /// SetAcquireCharacter.
    /// </summary>
    private int _characterId;

    [Authored] public SceneObject? AcquiredCharacterParentTrans { get; set; }
    [Authored] public SceneObject? DummyCharacterParentTrans { get; set; }

    /// <summary>The character that comes to fetch the new one.</summary>
    [Authored] public int DummyCharacterId { get; set; } = 1;

    /// <summary>The template of the buttons and texts.</summary>
    [Authored] public string Controls { get; set; } = "";

    /// <summary>Called once when the scene has ended or the user has skipped it. It isn't called if the scene is hidden earlier.</summary>
    public Action? EndCallback { get; set; }

    /// <summary>
    /// Null while the scene is hidden, since the controls exist only between OnEnable and
    /// OnDisable.
    /// </summary>
    private ProxyData_AcquiredCharacter? Model => _controls?.ProxyData as ProxyData_AcquiredCharacter;

    /// <summary>
    /// Creates the scene. It is hidden until <see cref="SetVisible"/> is called. Returns null if the template doesn't exist.
    /// </summary>
    public static AcquiredCharacterDirecting? Create(string path = TemplatePath)
    {
        var show = MeshTemplates.Create<AcquiredCharacterDirecting>(path, null);
        show?.Object.SetLayerBelow(Layers.Ui);
        // Adding keeps the template's own order. A renderer at 3 moves to 8,000,003 and lies
        // behind the figures at 8,000,010, while one at 20 lies in front of them. The controls
        // start at 8,000,100.
        foreach (var renderer in show?.Object.FindAll<Renderer>(includeInactive: true) ?? [])
            renderer.SortOrder += FirstOrder;
        return show;
    }

    public void SetVisible(bool visible) => Object.ActiveSelf = visible;

    public void SetAcquireCharacter(int characterId)
    {
        // Lets the method be called repeatedly without leaving the former figures in the scene.
        RemoveCharacters();
        _characterId = characterId;
        Object.Get<Animator>()?.Set("CharacterId", characterId);
        _acquired = CreateAndAttachCharacterMesh(AcquiredCharacterParentTrans, characterId, facing: 195);
        _dummy = CreateAndAttachCharacterMesh(DummyCharacterParentTrans, DummyCharacterId, facing: 130);
        _acquired?.SetColor(JOVMeshShaderProvider.ShaderProperty.kTintColor, Shadow);
    }

    public void OnAnimationEvent(string name)
    {
        // "Burst:Stars" splits into two parts and plays the particles below the object named
        // Stars. A name with a second colon gives three parts, matches no case and is ignored,
        // like any unknown event.
        switch (name.Split(':'))
        {
            case ["Acquired", var state]:
                _acquired?.PlayAnimation(ParseState(state));
                break;
            case ["Dummy", var state]:
                _dummy?.PlayAnimation(ParseState(state));
                break;
            case ["Sound", var sound]:
                _sounds.Add(SoundClipController.Instance.PlayFXClip(sound));
                break;
            case ["Burst", var group]:
                Object.FindName(group)?.FindAll<ParticleSystem>().ForEach(particles => particles.Play());
                break;
            case ["Reveal"]:
                Reveal();
                break;
            case ["End"]:
                OnEnd();
                break;
        }
    }

    public void OnSkip()
    {
        // A sound may have ended by itself by now, so only valid ones are stopped.
        foreach (var sound in _sounds.Where(sound => sound.IsValid))
            sound.Stop();
        _sounds.Clear();
        OnEnd();
    }

    public void OnEnd()
    {
        // The field is emptied before the call. An End event after a skip then finds nothing to
        // call, and a new callback set during the call isn't erased.
        var callback = EndCallback;
        EndCallback = null;
        callback?.Invoke();
    }

    /// <summary>
    /// Repeated each frame so that the camera's view follows a change of the canvas size.
    /// </summary>
    public void Update() => Object.Get<Camera>()?.Height = Host.Screen.CanvasSize.Y;

    protected override void OnEnable()
    {
        var place = UiRect.Create(Controls, KivUIs.Instance.UICamera.Object.Find<Canvas>()!.Object).Fill().Object;
        // A canvas of its own gives the controls a sorting order above the figures.
        place.Add<Canvas>().SortingOrder = ControlsOrder;
        var top = UiTemplates.Current.Create(Controls, place)!;
        top.Get<UiRect>()!.Fill();
        _controls = top.Get<JOVProxyRoot>()!;
        // Both calls must come before the first use of Model below, which reads the proxy data of
        // these controls.
        _controls.Init();
        _controls.UpdateBindingProxy();
        // The first click only shows the skip button, so that nobody skips a new character by mistake.
        Model!.BlockerButton.Value = () =>
        {
            Model!.SkipActive.Value = true;
            Model!.SkipButton.LeadOn?.Invoke();
        };
        Model.SkipButton.Value = OnSkip;
    }

    protected override void OnDisable()
    {
        RemoveCharacters();
        // The parent is the object with the separate canvas made in OnEnable. Destroying only the
        // controls would leave an empty canvas behind after each showing.
        _controls?.Object.Parent?.Destroy();
        (_controls, EndCallback) = (null, null);
    }

    private void Reveal()
    {
        _acquired?.SetColor(JOVMeshShaderProvider.ShaderProperty.kTintColor, Color.Clear);
        // Turns the second figure by 30 degrees from its starting angle of 130.
        _dummy?.SetCharacterRotation(Facing(160));
        // A character without a table row is still uncovered above, but its name and description
        // stay hidden.
        if (Model == null || CharacterTable.GetTableRow(_characterId) is not { } row)
            return;
        Model.Name.Value = I18N.Get(row.DispName);
        Model.Description.Value = I18N.Get(row.Desc);
        Model.NameActive.Value = true;
    }

    private static JOVMeshCharacter? CreateAndAttachCharacterMesh(SceneObject? parent, int characterId, float facing)
    {
        if (parent == null || JOVMeshCreator.Instance.CreateCharacter(characterId) is not { } mesh)
            return null;
        mesh.SetParent(parent);
        // Create sets the layer before any figure exists, so each figure has to get it here.
        mesh.SetLayerAll(Layers.Ui);
        mesh.SetSortingOrder(FigureOrder);
        mesh.SetShadow(JOVPartedMesh.EShadowType.kUI);
        mesh.SetCharacterRotation(Facing(facing));
        mesh.SetAnimations(EAnimationPreset.kGettingCharacter);
        // The pose until the animator sends the first state for this figure.
        mesh.PlayAnimation(EState.kStand);
        return mesh;
    }

    /// <summary>
    /// Turns around the vertical axis. 180 is a half turn, so 195 goes 15 degrees beyond it.
    /// </summary>
    private static Quaternion Facing(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(degrees));

    private void RemoveCharacters()
    {
        _acquired?.Object.Destroy();
        _dummy?.Object.Destroy();
        // Later animation events then skip the figures instead of reaching destroyed objects.
        _acquired = _dummy = null;
    }
}
