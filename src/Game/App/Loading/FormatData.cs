namespace Norvel.App.Loading;

/// <summary>A reply of the newer endpoints, in its envelope.</summary>
public sealed class NewFormatData<T> where T : new()
{
    public string message = "";
    public T data = new();
}

/// <summary>A reply of the older endpoints.</summary>
public sealed class OldFormatData
{
    public int id;
    public string name = "";
    public bool isActive;
}
