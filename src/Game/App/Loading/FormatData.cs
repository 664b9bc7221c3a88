namespace Norvel.App.Loading;

/// <summary>An example of a response from the newer endpoints. Real ones are read as <see cref="Server.GenericResponseFormat{T}"/>.</summary>
public sealed class NewFormatData<T> where T : new()
{
    public string message = "";
    public T data = new();
}

/// <summary>An example of a response from the older endpoints: the record alone.</summary>
public sealed class OldFormatData
{
    public int id;
    public string name = "";
    public bool isActive;
}
