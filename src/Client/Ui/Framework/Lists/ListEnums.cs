namespace Kiv.Client.Ui;

/// <param name="KeepPosition">Puts the scroll position back where it was.</param>
public readonly record struct StRefreshConfig(bool KeepPosition);

public readonly record struct StJumpDataConfig(
    bool CenterFocusing, float ScrollOffsetRatio, ETweenType TweenType, float TweenTime, Action? Complete);

public enum EItemGroup
{
    /// <summary>One item for each step along the list.</summary>
    kSingle,

    /// <summary>As many items side by side as fit.</summary>
    kMulti,
}

public enum EScrollDirection
{
    kVertical,
    kHorizontal,
}

public enum EScrollbarVisibility
{
    kOnlyIfNeeded,
    kAlways,
    kNever,
}
