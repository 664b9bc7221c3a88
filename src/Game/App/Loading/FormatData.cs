namespace Norvel.App.Loading;

/// <summary>A reply in the envelope of the newer requests.</summary>
public sealed class NewFormatData<T> where T : new()
{
    public string message = "";
    public T data = new();
}

/// <summary>A reply as the older requests give it.</summary>
public sealed class OldFormatData
{
    public int id;
    public string name = "";
    public bool isActive;
}
