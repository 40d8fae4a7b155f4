using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Tables.Menus;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.Plaza;

/// <summary>One visitor of the plaza. The position changes to the target at once, and the visible character then walks there.</summary>
public sealed class PlazaPlayer : IDisposable
{
    public const float MOVE_SPEED = 3;
    private const float Size = 1.2f, NameBelow = 0.7f, EmotionSeconds = 5;

    private readonly PlazaMap _map;
    private readonly SceneObject _body;
    private readonly JOVMeshCharacter? _mesh;
    private Stack<Vector2> _path = [];
    private IDisposable? _speech, _name;

    public PlazaPlayer(PlazaMap map, PbPlazaUser profile, SceneObject body)
    {
        _map = map;
        Profile = profile;
        _body = body;
        _mesh = PlayerFigure.Create(profile.char_id, profile.parts);
        body.Transform.Position = PlazaView.ToWorld(Position = VisualGlobalPosition = new(profile.pos_x, profile.pos_y));
        if (_mesh == null)
            return;
        _mesh.SetParent(body);
        _mesh.SetLayerAll(Layers.Default);
        _mesh.SetLocalScale(new Vector3(Size));
        _mesh.SetAnimations(EAnimationPreset.kIngame, EAnimationPreset.kEmotion, EAnimationPreset.kResult);
        _mesh.SetTeamColor((profile.char_color != 0 ? TeamColorHelper.GetTeamColorIndex(profile.char_color)
            : TeamColorHelper.GetDefaultColorIndex(profile.char_id)).Owner);
        _mesh.SetCharacterRotation(JOVPartedMesh.DEFAULT_CHARACTER_ROT);
        _mesh.SetPlazaShadow();
        _mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        _mesh.SetDefaultAnimation(EState.kStand);
        Animate(EState.kStand);
    }

    public PbPlazaUser Profile { get; }
    public Vector2 Position { get; private set; }
    public Vector2 VisualGlobalPosition { get; private set; }
    public bool VisualMoving { get; private set; }

    /// <summary>
    /// The direction in which the user steers. The avatar looks there even if something blocks it. It is zero while the avatar walks to a
    /// point.
    /// </summary>
    public Vector2 InputMoveVector { get; set; }

    private Vector2 Feet => PlazaView.ToWorld(VisualGlobalPosition).ToVector2();

    /// <summary>True if the visible character has reached its position.</summary>
    public bool HasArrived => !VisualMoving && _path.Count == 0;

    public void TriggerMoveTo(Vector2 position) => (Position, _path) = (position, PlazaPath.FindPath(_map, VisualGlobalPosition, position));

    public void Animate(EState state) => _mesh?.PlayAnimation(state);

    /// <summary>Shows the visitor's name below their feet.</summary>
    public void ShowName(GameSpeechBubbleController signs) =>
        _name = signs.ShowTracingText(() => Feet - new Vector2(0, NameBelow), Profile.nickname);

    /// <summary>Shows a line for as long as the others need to read it, or until the visitor's next one.</summary>
    public void OnChat(GameSpeechBubbleController bubbles, string message)
    {
        _speech?.Dispose();
        _speech = bubbles.ShowTracingText(AboveHead, message, Math.Max(EmotionSeconds, TutorialVoice.SecondsToRead(message)));
    }

    public void OnEmotion(GameSpeechBubbleController bubbles, int emojiId)
    {
        _speech?.Dispose();
        _speech = bubbles.ShowTracingEmotion(AboveHead, Profile.char_id, emojiId, EmotionSeconds);
    }

    public void Update(float delta)
    {
        if (VisualMoving != _path.Count > 0)
            Animate((VisualMoving = !VisualMoving) ? EState.kWalk : EState.kStand);
        for (var left = MOVE_SPEED * delta; left > 0 && _path.TryPeek(out var goal);)
        {
            var way = goal - VisualGlobalPosition;
            if ((InputMoveVector != Vector2.Zero ? InputMoveVector : way) is var heading && heading != Vector2.Zero)
                _mesh?.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(VectorUtil.AngleFromUp(heading))));
            VisualGlobalPosition = way.Length() > left ? VisualGlobalPosition + Vector2.Normalize(way) * left : _path.Pop();
            left -= way.Length();
        }
        _body.Transform.Position = PlazaView.ToWorld(VisualGlobalPosition);
    }

    public void Dispose()
    {
        _speech?.Dispose();
        _name?.Dispose();
        _body.Destroy();
    }

    private Vector2 AboveHead() => Feet + new Vector2(0, Size);
}
