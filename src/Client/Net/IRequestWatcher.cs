namespace Kiv.Client.Net;

/// <summary>Observes each request, from the player's click to the reply.</summary>
public interface IRequestWatcher
{
    /// <summary>Called when the player sends the request. Called again for a purchase, when its price has been confirmed.</summary>
    void OnAsked(object request);

    /// <summary>Called before any listener receives a message from the server.</summary>
    void OnArriving();

    /// <summary>Called after the models have been updated and the caller has received the reply.</summary>
    void OnAnswered(object request, object reply);
}
