using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>
/// A message box with a stack of messages. It shows the newest one. When that one closes, the message below it appears again.
/// </summary>
public abstract class StackedMessageBox<TSelf, TModel> : Singleton<TSelf>, ISharedMessageBox where TSelf : class, new() where TModel : ProxyData
{
    private readonly List<Task> _tasks = [];
    private readonly UISlotType _slot;
    private View? _view;
    private uint _issuedTaskID;

    protected StackedMessageBox(UISlotType slot)
    {
        _slot = slot;
        SharedMessageBox.Register(this);
    }

    public bool IsShowing => _tasks.Count > 0;

    /// <summary>Removes a message, whether it is visible or waiting, without running its actions.</summary>
    public void CloseTask(long taskID)
    {
        var index = _tasks.FindIndex(task => task.ID == taskID);
        if (index < 0)
            return;
        _tasks.RemoveAt(index);
        if (index < _tasks.Count)
            return;
        _view?.Hide();
        if (IsShowing)
            ShowTopTask();
    }

    public void CloseTopTask()
    {
        if (IsShowing)
            CloseTask(_tasks[^1].ID);
    }

    public void Flush()
    {
        _view?.Hide();
        _tasks.Clear();
    }

    public void Terminate()
    {
        Flush();
        _view = null;
    }

    protected uint IssueID() => ++_issuedTaskID;

    protected void Push(Task task)
    {
        _tasks.Add(task);
        SharedMessageBox.OnMessage();
        ShowTopTask();
    }

    /// <summary>
    /// Adds a message with a single button. The button's action runs while the message is still visible, and can add another message.
    /// </summary>
    protected void PushNotice(Action<TModel, Action> fill, Action? onOk)
    {
        var id = IssueID();
        Push(new Task(id, model => fill(model, Confirm), Confirm));

        void Confirm()
        {
            onOk.SafeInvoke();
            CloseTask(id);
        }
    }

    private void ShowTopTask()
    {
        _view ??= new View(_slot, _tasks);
        if (!_view.ProxyRef.IsAlive())
            _view.Load();
        if (_view.ProxyRef is TModel model)
        {
            EventSystem.Current?.ForgetFocusIn(model.Object);
            _tasks[^1].Fill(model);
        }
        _view.Show();
    }

    /// <param name="OnBack">The action of the back key, or null if the key does nothing.</param>
    protected sealed record Task(uint ID, Action<TModel> Fill, Action? OnBack);

    private sealed class View(UISlotType slot, List<Task> tasks) : PopupImpl<AllowBackBtn>(slot)
    {
        public override bool OutlivesStage => true;

        public override bool CanClosePopup() => tasks is [.., { OnBack: not null }];

        public override bool ClosePopup()
        {
            if (tasks is not [.., { OnBack: { } back }])
                return false;
            back();
            return true;
        }
    }
}
