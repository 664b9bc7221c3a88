namespace Norvel.Server;

/// <summary>The envelope of the newer endpoints. Replies of the older ones travel in <see cref="dataString"/>.</summary>
public sealed class GenericResponseFormat<T>
{
    public bool isV3;
    public int status;
    public string? message;
    public T? data;
    public string? dataString;
}
