using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>A country that parents can sign up from.</summary>
public struct Country
{
    public int id;
    public string name = "";
    public List<State> states = [];
    public string countryCode = "";
    /// <summary>With the leading "+".</summary>
    public string countryPhonePrefix = "";
    /// <summary>The country's flag.</summary>
    [JsonIgnore] public Picture? icon;

    public Country() { }
}

/// <summary>A region of a country.</summary>
public struct State
{
    public int id;
    public string name = "";

    public State() { }
}

/// <summary>A language of the program's own texts.</summary>
public sealed class LanguageModel
{
    public int id;
    /// <summary>Stored on this device as the chosen language, and sent with every request.</summary>
    public string isoCode = "";
    public string name = "";
    public bool isDefault;
    /// <summary>The culture that provides the names of the months.</summary>
    public string isoCountry = "";
}
