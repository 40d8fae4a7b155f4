namespace Kiv.Client.Net;

/// <summary>Follows each request from the player's press to the answer.</summary>
public interface IRequestWatcher
{
    void OnAsked(object request);

    /// <summary>Before anybody has heard of a message from the server.</summary>
    void OnArriving();

    /// <summary>After the models and the caller have got the reply.</summary>
    void OnAnswered(object request, object reply);
}
