namespace Kiv.Client.Platform;

/// <summary>Thrown when a server isn't available in time.</summary>
public sealed class ConnectionFailureException(string target) : Exception($"Target: {target}");

/// <summary>Thrown when the session ends while a request waits for its reply.</summary>
public sealed class SessionClosedException : Exception;

public sealed class HostListException(string message) : Exception(message);
