using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>The data of one emoticon in the list. <c>ContentsItemId</c> is the emoji's id.</summary>
public sealed class IngameEmoticonListScrollItemData : JOVScrollItemData
{
    public Action? OnClick { get; init; }
    /// <summary>Runs in place of <see cref="OnClick"/> if the emoticon is locked or has expired.</summary>
    public Action? OnClickExpired { get; init; }
    public Sprite? EmojiSprite { get; init; }
    /// <summary>When the emoticon expires, as a timestamp in seconds.</summary>
    public long? ExpireTime { get; init; }
    public bool IsLocked { get; init; }
    /// <summary>During a match, the tooltip and the remaining time are hidden.</summary>
    public bool IsIngame { get; init; }
    public bool CanUseAfterExpired { get; init; }
    /// <summary>True for the emoticon that the send key would send.</summary>
    public bool IsMarked { get; set; }
}

/// <summary>One emoticon in the list. Its template is <c>UI/GamePlay/Rows/emoticon</c>.</summary>
public sealed class IngameEmoticonListScrollItem : JOVScrollItem<IngameEmoticonListScrollItemData>, IUpdate
{
    private TimeSpan? _left;
    private bool _isLocked;
    private double _nextRefresh = double.PositiveInfinity;

    public JOVButtonEx Button = null!;
    public JOVImage EmojiImage = null!;
    public SceneObject LockObject = null!, MarkObject = null!, TimeLimitObject = null!;
    public JOVText TimeLimitLabel = null!;

    [Authored]
    public Color Dimcolor = Color.White;

    public override void Init()
    {
        Button.Clicked += () => (_isLocked ? Data.OnClickExpired : Data.OnClick).SafeInvoke();
        Button.OnPointerHoldHandler = () =>
        {
            if (!Data.IsIngame && (!_isLocked || _left > TimeSpan.Zero))
                SharedTooltip.OpenEmoticonTooltip(Data.ContentsItemId, _left);
        };
        Button.OnPointerReleaseHandler = () =>
        {
            if (!Data.IsIngame)
                SharedTooltip.CloseTooltip();
        };
    }

    public void Update()
    {
        if (Host.Clock.UnscaledTime >= _nextRefresh)
            Show(Data);
    }

    protected override void Show(IngameEmoticonListScrollItemData data)
    {
        _left = data.ExpireTime is { } end ? TimeSpan.FromSeconds(end - ServerTime.UtcNow.ToTimestamp()) : null;
        _nextRefresh = _left > TimeSpan.Zero ? Host.Clock.UnscaledTime + 1 : double.PositiveInfinity;
        _isLocked = _left <= TimeSpan.Zero ? !data.CanUseAfterExpired : data.IsLocked;
        EmojiImage.Sprite = data.EmojiSprite;
        EmojiImage.Color = _isLocked ? Dimcolor : Color.White;
        LockObject.ActiveSelf = _isLocked;
        MarkObject.ActiveSelf = data.IsMarked;
        TimeLimitObject.ActiveSelf = !data.IsIngame && !_isLocked && _left != null;
        if (_left is { } left)
            TimeLimitLabel.Text = left > TimeSpan.Zero
                // The label only has room for the largest unit of time. The tooltip shows the full time.
                ? DateTimeUtility.TimeSpanToSimpleString(TimeSpan.FromMinutes(Math.Max(1, left.TotalMinutes)))
                : I18N.Get("SHOP:WORD_SHELF_LIFE_EXPIRED");
    }
}
