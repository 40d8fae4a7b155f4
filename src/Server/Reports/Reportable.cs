namespace Kiv.Server;

/// <summary>A post or picture that players can hide by reporting it. It stays hidden until the operator has looked at it.</summary>
public abstract class Reportable
{
    public HashSet<string> Reporters { get; set; } = [];

    /// <summary>The operator has approved it, so reports can't hide it any more.</summary>
    public bool IsCleared { get; set; }

    public bool IsHidden => !IsCleared && Complaints.Hide(Reporters);
}
