using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Tables.Chat;

namespace Kiv.Client.Match;

/// <summary>An animated emoji in a balloon beside a player's head. The player has chosen it, or an item shows it automatically.</summary>
public sealed class EmojiBalloon(MatchView view)
{
    private const float Seconds = 3;
    private const float PopSeconds = 0.2f;
    private const float PictureSize = 0.86f;

    /// <summary>The middle of the balloon, relative to the tip of its tail.</summary>
    private static readonly Vector2 Middle = new(0.42f, 0.62f);

    private readonly Sprite? _balloon = MatchArt.Load("Ingame/mark/balloon");
    private Sprite[] _frames = [];
    private float _interval;
    private float _age = Seconds;

    public bool IsShown => _age < Seconds && _frames.Length > 0;

    /// <param name="at">The position from which the sound of the emoji comes.</param>
    public void Show(SendInGameEmojiEventData emoji, Vector2 at)
    {
        if (emoji.EmojiID < 1 && AutoEmojiTable.GetTableRow(emoji.ItemID) is { } auto)
            Show(auto.EmojiPath, auto.FrameCount, auto.FrameInterval, emoji.WithSound ? auto.SoundClip : "", at);
        else if (ChatBubbleEmojisTable.Get()?.Rows.FirstOrDefault(row => row.CharacterID == emoji.CharacterID && row.EmojiID == emoji.EmojiID) is { } row)
            // An emoji without words has no balloon, only its sound.
            Show($"Ingame/Emoji/images/{row.RootPath}/{row.EmojiPath}", row.BubbleTextKey.Length > 0 ? row.FrameCount : 0, row.FrameInterval,
                emoji.WithSound ? row.SoundClip : "", at);
    }

    public void Update(float delta) => _age += delta;

    public void Draw(in Painter painter, Vector2 tip, float alpha)
    {
        if (!IsShown)
            return;
        // In the upper rows of the screen the balloon is drawn lower, so that the clock and the scores don't cover it.
        tip.Y = MathF.Min(tip.Y, view.Camera.FreeTopAt(tip.X + Middle.X) - (_balloon?.Bounds.Top ?? 0));
        // At the right edge it is drawn further to the left, so that the frame doesn't cut it off.
        if (view.Camera.Window.Right is var right && tip.X < right)
            tip.X = MathF.Min(tip.X, right - (_balloon?.Bounds.Right ?? 0));
        var size = JOVEasing.BackOut(MathF.Min(PopSeconds, MathF.Min(_age, Seconds - _age)), 0, 1, PopSeconds);
        var frame = _frames[(int)(_age / _interval) % _frames.Length];
        var scale = size * PictureSize / MathF.Max(frame.Size.X, frame.Size.Y);
        // The balloon is behind all names and scores, so that it never hides them.
        painter.Put(_balloon, tip, Depth.Signs, order: -4, scale: size, alpha: alpha);
        painter.Put(frame, tip + Middle * size - frame.Bounds.Center * scale, Depth.Signs, order: -3, scale: scale, alpha: alpha);
    }

    private void Show(string folder, int count, float interval, string sound, Vector2 at)
    {
        _frames = [.. Enumerable.Range(1, count).Select(number => MatchArt.Load($"{folder}/{number}")).OfType<Sprite>()];
        (_interval, _age) = (MathF.Max(0.01f, interval), 0);
        view.PlaySound(sound, at);
    }
}
