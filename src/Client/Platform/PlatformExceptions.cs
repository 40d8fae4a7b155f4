namespace Kiv.Client.Platform;

/// <summary>A server didn't become available in time.</summary>
public sealed class ConnectionFailureException(string target) : Exception($"Target: {target}");

/// <summary>The session closed under a request that waited for its reply.</summary>
public sealed class SessionClosedException : Exception;

public sealed class HostListException(string message) : Exception(message);
