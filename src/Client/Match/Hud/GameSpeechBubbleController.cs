using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>Shows speech bubbles over places on the board. Bubbles that have disappeared are reused.</summary>
public sealed class GameSpeechBubbleController : IDisposable
{
    private readonly Camera _camera;
    private readonly string _template;
    private readonly SceneObject _canvas;
    private readonly Stack<GameSpeechBubble> _free = new();

    public GameSpeechBubbleController(Camera camera, string template = "UI/Ingame/speech", UISlotType slot = UISlotType.kIngame_SpeechBubble,
        string name = "SpeechCanvas")
    {
        (_camera, _template) = (camera, template);
        _canvas = new SceneObject(name);
        KivUIs.Instance.AttachObjectToSlot(slot, _canvas);
        // Puts the speech bubbles below the buttons of a screen that uses the same slot.
        _canvas.SetSiblingIndex(0);
    }

    /// <summary>Shows a text at a fixed position until the returned object is disposed.</summary>
    public IDisposable ShowText(Vector2 position, string message) => ShowTracingText(() => position, message);

    /// <summary>Shows a text at a position that may move, until the returned object is disposed or the time is over.</summary>
    public IDisposable ShowTracingText(Func<Vector2> position, string message, float seconds = float.PositiveInfinity) =>
        TakeBubble().Show(_camera, position, message, seconds, _free.Push);

    /// <summary>Shows an animated emoji instead of a text, if the template has a balloon for it.</summary>
    public IDisposable ShowTracingEmotion(Func<Vector2> position, int characterId, int emojiId, float seconds)
    {
        var bubble = TakeBubble();
        var saying = bubble.Show(_camera, position, "", seconds, _free.Push);
        bubble.Balloon?.Show(EmojiBalloonController.BalloonDirection.kNoDirection, characterId, emojiId, withSound: false);
        return saying;
    }

    public void Dispose() => _canvas.Destroy();

    private GameSpeechBubble TakeBubble() => _free.Count > 0 ? _free.Pop() : UiTemplates.Current.Create(_template, _canvas)!.Get<GameSpeechBubble>()!;
}

public sealed class GameSpeechBubble : Component, ILateUpdate
{
    public JOVEmojiText SpeechText = null!;

    private Saying? _saying;

    internal EmojiBalloonController? Balloon => Object.Find<EmojiBalloonController>(includeInactive: true);

    internal IDisposable Show(Camera camera, Func<Vector2> position, string message, float seconds, Action<GameSpeechBubble> free)
    {
        _saying = new Saying(this, camera, position, free) { Left = seconds };
        (SpeechText.Text, SpeechText.Object.Parent!.ActiveSelf) = (message, message != "");
        Balloon?.Object.ActiveSelf = false;
        Object.ActiveSelf = true;
        Place(_saying);
        return _saying;
    }

    public void LateUpdate()
    {
        if (_saying is not { } saying)
            return;
        saying.Left -= Host.Clock.Delta;
        if (saying.Left <= 0)
            saying.Dispose();
        else
            Place(saying);
    }

    private void Place(Saying saying)
    {
        var place = saying.Camera.ToView(saying.Position());
        var rect = Object.Get<UiRect>()!;
        (rect.AnchorMin, rect.AnchorMax) = (place, place);
    }

    /// <summary>One text in a speech bubble. Disposing it twice is safe, even if the speech bubble already shows another text.</summary>
    private sealed class Saying(GameSpeechBubble bubble, Camera camera, Func<Vector2> position, Action<GameSpeechBubble> free) : IDisposable
    {
        public Camera Camera => camera;
        public Func<Vector2> Position => position;
        public float Left { get; set; }

        public void Dispose()
        {
            if (bubble._saying != this || !bubble.IsAlive())
                return;
            bubble._saying = null;
            bubble.Object.ActiveSelf = false;
            free(bubble);
        }
    }
}
