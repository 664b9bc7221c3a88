using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>The record of one voice clip. The sound itself is loaded separately.</summary>
public sealed class AudioModel : AppModel, IRecyclableItemExtraData
{
    public int id;
    /// <summary>The spoken words.</summary>
    public string text = "";
    public int index;
    public string name = "";
    public string reference = "";
    public AudioCategoryModel? category;
    /// <summary>Set by the <see cref="AudioModelHolder"/> that contains this record, once the sound is loaded.</summary>
    [JsonIgnore] public SoundClip? audioClip;

    public AudioModel() { }
    public AudioModel(int inId) => id = inId;

    public AudioModel(int inIndex, string inName, string inReference, AudioCategoryModel? inCategory)
    {
        index = inIndex;
        name = inName;
        reference = inReference;
        category = inCategory;
    }

    public bool IsSelected { get; set; }
    public bool IsDisabled { get; set; }

    public void Reset() => audioClip = null;

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new() { { "id", id }, { "name", name }, { "reference", reference }, { "text", text } };
    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.GetAllVocals(includeBase);
}

public sealed class AudioCategoryModel
{
    public int id;
    public string name = "";
}

/// <summary>Voice clips as the server lists them: the references to load, and a record with the spoken words of each clip.</summary>
public struct AudioData
{
    public List<string> references = [];
    public List<AudioModel> vocals = [];

    public AudioData() { }
}
