using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>Its <c>ContentsItemId</c> is the id of the emoji.</summary>
public sealed class IngameEmoticonListScrollItemData : JOVScrollItemData
{
    public Action? OnClick { get; init; }
    /// <summary>In place of <see cref="OnClick"/> while it is locked or has run out.</summary>
    public Action? OnClickExpired { get; init; }
    public Sprite? EmojiSprite { get; init; }
    /// <summary>A timestamp in seconds.</summary>
    public long? ExpireTime { get; init; }
    public bool IsLocked { get; init; }
    /// <summary>In a match there is no tooltip and no time.</summary>
    public bool IsIngame { get; init; }
    public bool CanUseAfterExpired { get; init; }
    /// <summary>The one that a key would send.</summary>
    public bool IsMarked { get; set; }
}

/// <summary>An emoticon to send; its template is <c>UI/GamePlay/Rows/emoticon</c>.</summary>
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
                // The label has room for one short unit. The tooltip has the rest.
                ? DateTimeUtility.TimeSpanToSimpleString(TimeSpan.FromMinutes(Math.Max(1, left.TotalMinutes)))
                : I18N.Get("SHOP:WORD_SHELF_LIFE_EXPIRED");
    }
}
