namespace Kiv.Client.Net;

/// <summary>Observes each request, from the player's click to the reply.</summary>
public interface IRequestWatcher
{
    void OnAsked(object request);

    /// <summary>Called before any listener receives a message from the server.</summary>
    void OnArriving();

    /// <summary>Called after the models have been updated and the caller has received the reply.</summary>
    void OnAnswered(object request, object reply);
}
