namespace Kiv.Server;

/// <summary>A client wants to upload files. The feature that handles this type reserves space for them.</summary>
public sealed record UploadAsked(FileUploadType Type, List<string> FileIds)
{
    [Handler]
    private static SCFileUploadUrl Offer(Call call, CSFileUploadUrl request)
    {
        var (asked, reply) = (new UploadAsked(request.file_upload_type, []), new SCFileUploadUrl());
        call.Raise(asked);
        Refusal.If(asked.FileIds.Count == 0, EC_WRONG_ARGUMENT);
        reply.upload_url.AddRange(asked.FileIds.Select(id => FileStore.UrlOf(call, id)));
        return reply;
    }
}

/// <summary>A client has uploaded its files. The feature that handles this type keeps them, and sets the reply here.</summary>
public sealed record UploadCompleted(CSFileUploadComplete Request)
{
    public SCFileUploadComplete? Reply { get; set; }

    [Handler]
    private static SCFileUploadComplete Keep(Call call, CSFileUploadComplete request)
    {
        var completed = new UploadCompleted(request);
        call.Raise(completed);
        var reply = completed.Reply ?? throw new Refusal(EC_WRONG_ARGUMENT);
        reply.file_upload_type = request.file_upload_type;
        return reply;
    }
}
