namespace Norvel.Server;

/// <summary>The envelope of the newer endpoints. Responses of the older ones are stored as text in <see cref="dataString"/>.</summary>
public sealed class GenericResponseFormat<T>
{
    public bool isV3;
    public int status;
    public string? message;
    public T? data;
    public string? dataString;

    /// <summary>The record, read from the envelope or from the older form of response; null when the response contains none.</summary>
    /// <exception cref="System.Text.Json.JsonException">The response contains no record of this type.</exception>
    public T? Record => data is null && !string.IsNullOrEmpty(dataString) ? Data.Json.Read<T>(dataString) : data;
}
