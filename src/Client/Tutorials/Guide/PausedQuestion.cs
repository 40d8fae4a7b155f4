using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Asks the player a question during a lesson. The clock is paused until the player answers, and the keys operate the message box.
/// </summary>
internal static class PausedQuestion
{
    /// <summary>Shows the question. Disposing the returned object closes it.</summary>
    public static IDisposable Ask(string title, string message, Action onOk, string? note = null)
    {
        var (events, pause) = (EventSystem.Current!, Host.Current.Clock.Pause());
        var usedKeys = events.UsesKeys;
        events.UsesKeys = true;
        events.FocusDefault();
        var resume = Disposable.Create(() =>
        {
            pause.Dispose();
            events.UsesKeys = usedKeys;
        });
        var box = SharedOkCancelMessagebox.Instance.Add(title, message, Confirm, resume.Dispose, new()
        {
            ActiveAdditionalMessage = note != null, AdditionalMessage = note ?? "",
        });
        return Disposable.Create(() =>
        {
            pause.Dispose();
            SharedOkCancelMessagebox.Instance.CloseTask(box);
        });

        void Confirm()
        {
            resume.Dispose();
            onOk();
        }
    }
}
