namespace Kiv.Server;

/// <summary>What players hide by reporting it, until the operator has looked at it.</summary>
public abstract class Reportable
{
    public HashSet<string> Reporters { get; set; } = [];

    /// <summary>The operator found nothing wrong with it, so no report hides it again.</summary>
    public bool IsCleared { get; set; }

    public bool IsHidden => !IsCleared && Complaints.Hide(Reporters);
}
