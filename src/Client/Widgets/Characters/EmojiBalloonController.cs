/*
 * Connects a view model's events to balloons that play a frame-by-frame emoji with optional words
 * and sound. UpdateBindingProxy puts handlers into the two named event fields, and invoking such a
 * field leads to Show or ShowAutoEmoji. Both look up a table row and a balloon, hand them to Pop,
 * and start the sound through Play. Update then picks the current picture from the clock until the
 * balloon's animator stops, which deactivates the whole object.
 */
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Tables.Chat;

namespace Kiv.Client.Widgets;

/// <summary>
/// Shows an animated emoji in a balloon, and hides it when the balloon's animation has ended. It assigns its methods to event fields of the
/// view model, and screens invoke those fields. Its template is <c>UI/Widgets/Slot/emoji</c>.
/// </summary>
[TemplateKind("emojiballoon")]
public sealed class EmojiBalloonController : Component, IJOVControl, IUpdate
{
    private Balloon? _shown;
    private Emoji? _emoji;
    private AudioPlayInfo? _sound;
    private Sprite?[] _frames = [];
    /// <summary>
    /// Clock time of the last Pop. Update derives the frame from it, so each Pop restarts the
    /// pictures at the first one.
    /// </summary>
    private double _startTime;

    [Authored("emoticon")]
    public string EventNameShowEmoticon = "";

    [Authored("auto")]
    public string EventNameShowAutoEmoji = "";

    /// <summary>Whether there are separate balloons for the left and the right side.</summary>
    [Authored("sides")]
    public bool HasDirection = true;

    public enum BalloonDirection { kFromLeft, kFromRight, kNoDirection }

    public static IReadOnlyList<ChatBubbleEmojisTable.ChatBubbleEmojisData> EmojiList => ChatBubbleEmojisTable.Get()?.Rows ?? [];

    public static IReadOnlyList<AutoEmojiTable.AutoEmojiData> AutoEmojiList => AutoEmojiTable.Get()?.Rows ?? [];

    public void Init() => Object.ActiveSelf = false;

    /// <summary>
    /// Returns false while no parent supplies a view model, and then no handler is assigned.
    /// </summary>
    public bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model)
            return false;
        // The casts unbox, so the invoker must pass exactly a BalloonDirection, two ints and a
        // bool, in this order.
        Serve(EventNameShowEmoticon, (direction, character, emoji, sound) => Show((BalloonDirection)direction!, (int)character!, (int)emoji!, (bool)sound!));
        Serve(EventNameShowAutoEmoji, (direction, _, item, sound) => ShowAutoEmoji((BalloonDirection)direction!, (int)item!, (bool)sound!));
        return true;

        // A name that doesn't lead to an event field is skipped silently.
        void Serve(string name, Func<object?, object?, object?, object?, object?> show) => (model.GetFieldInst(name) as ProxyData.EventField)?.Value = show;
    }

    /// <summary>If the emotion has no words, only its sound is played.</summary>
    public AudioPlayInfo Show(BalloonDirection direction, int characterId, int emojiId, bool withSound)
    {
        var row = EmojiList.FirstOrDefault(row => row.CharacterID == characterId && row.EmojiID == emojiId);
        if (row == null || FindBalloon(direction) is not { } balloon)
            return AudioPlayInfo.Empty;
        if (row.BubbleTextKey.Length > 0)
            Pop(balloon, Emoji.Of(row), I18N.Get(row.BubbleTextKey));
        return Play(row.SoundClip, withSound);
    }

    public AudioPlayInfo ShowAutoEmoji(BalloonDirection direction, int itemID, bool withSound)
    {
        if (AutoEmojiTable.GetTableRow(itemID) is not { } row || FindBalloon(direction) is not { } balloon)
            return AudioPlayInfo.Empty;
        Pop(balloon, Emoji.Of(row), "");
        return Play(row.SoundClip, withSound);
    }

    public void Hide()
    {
        _sound?.Stop();
        Object.ActiveSelf = false;
    }

    public void Update()
    {
        // With an interval of 0.1 and 4 frames, 0.95 seconds give step 9, and 9 % 4 shows index 1.
        // The two checks before it prevent a division by zero and an empty modulo.
        if (_shown == null || _shown.Animator.State.Speed == 0)
            Object.ActiveSelf = false;
        else if (_frames.Length > 0 && _emoji is { FrameInterval: > 0 })
            _shown.Picture.Sprite = _frames[(int)((Host.Clock.Time - _startTime) / _emoji.FrameInterval) % _frames.Length];
    }

    private AudioPlayInfo Play(string clip, bool withSound) => _sound = withSound ? SoundClipController.Instance.PlayFXClip(clip) : AudioPlayInfo.Empty;

    private void Pop(Balloon balloon, Emoji emoji, string words)
    {
        // Emoji is a record, so this compares folder, interval and count. Repeating the same emoji
        // reuses the loaded frames although Of creates a new object each time.
        if (emoji != _emoji)
            (_emoji, _frames) = (emoji, emoji.LoadFrames());
        (_shown, _startTime) = (balloon, Host.Clock.Time);
        // Leaves only the chosen side visible. This comes before the label lookup below, which
        // doesn't ask for inactive objects.
        foreach (var node in Object.Children)
            node.ActiveSelf = node == balloon.Root;
        Object.ActiveSelf = true;
        SortingOrders.BringToFront(Object);
        balloon.Animator.SendTriggerCondition("popBalloon");
        balloon.Picture.Sprite = _frames.FirstOrDefault();
        balloon.Root.Find<Label>()?.Text = words;
    }

    private Balloon? FindBalloon(BalloonDirection direction)
    {
        // With HasDirection set, every value except kFromLeft gives the right balloon, including
        // kNoDirection.
        var name = !HasDirection ? "balloon_without_direction" : direction == BalloonDirection.kFromLeft ? "balloon_from_left" : "balloon_from_right";
        // The index 1 requires at least two images under the balloon, or this throws.
        return Object.FindName(name, includeInactive: true) is { } root
            ? new Balloon(root, root.Find<JOVAnimatorControl>(includeInactive: true)!, root.FindAll<Image>(includeInactive: true)[1]) : null;
    }

    /// <param name="Picture">The image of the emoji, which is the second one in the object. The first image is the balloon.</param>
    private sealed record Balloon(SceneObject Root, JOVAnimatorControl Animator, Image Picture);
}
