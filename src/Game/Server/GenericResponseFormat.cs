namespace Norvel.Server;

/// <summary>The envelope of the newer endpoints. Replies of the older ones travel in <see cref="dataString"/>.</summary>
public sealed class GenericResponseFormat<T>
{
    public bool isV3;
    public int status;
    public string? message;
    public T? data;
    public string? dataString;

    /// <summary>The record, whichever way the reply brought it; nothing when it brought none.</summary>
    /// <exception cref="System.Text.Json.JsonException">The reply is no such record.</exception>
    public T? Record => data is null && !string.IsNullOrEmpty(dataString) ? Data.Json.Read<T>(dataString) : data;
}
