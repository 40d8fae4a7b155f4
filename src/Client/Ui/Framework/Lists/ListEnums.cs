namespace Kiv.Client.Ui;

/// <param name="KeepPosition">Whether the list keeps its scroll position.</param>
public readonly record struct StRefreshConfig(bool KeepPosition);

public readonly record struct StJumpDataConfig(
    bool CenterFocusing, float ScrollOffsetRatio, ETweenType TweenType, float TweenTime, Action? Complete);

public enum EItemGroup
{
    /// <summary>Each line contains one item.</summary>
    kSingle,

    /// <summary>Each line contains as many items as fit side by side.</summary>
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
