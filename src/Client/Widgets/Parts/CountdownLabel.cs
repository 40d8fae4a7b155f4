using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>
/// Counts down the time in the text of its element, by the server's clock. Templates write <c>+timeleft</c>, and <c>key=</c> for a text
/// around the time.
/// </summary>
[TemplateKind("timeleft")]
public sealed class CountdownLabel : Component, IUpdate
{
    private DateTime? _end;
    private Action? _onEnd;
    private long _shownSeconds;

    /// <summary>The key of a text that contains a place for the time.</summary>
    [Authored]
    public string Key = "";

    /// <param name="onEnd">Runs once after the end, as soon as the label is visible.</param>
    public void Until(DateTime utcEnd, Action? onEnd = null)
    {
        (_end, _onEnd, _shownSeconds) = (utcEnd, onEnd, -1);
        ShowLeft(utcEnd);
    }

    public void Update()
    {
        if (_end is not { } end || ShowLeft(end) > 0)
            return;
        _end = null;
        _onEnd?.Invoke();
    }

    private long ShowLeft(DateTime end)
    {
        var seconds = (long)Math.Max(0, Math.Ceiling((end - ServerTime.UtcNow).TotalSeconds));
        if (seconds == _shownSeconds)
            return seconds;
        var time = TimeSpan.FromSeconds(seconds);
        var left = time.TotalHours < 1 ? $"{time.Minutes}:{time.Seconds:00}" : DateTimeUtility.LeftTimeToString(time);
        Object.Get<Label>()!.Text = Key.Length > 0 ? I18N.Format(Key, left) : left;
        return _shownSeconds = seconds;
    }
}
