/*
 * Holds a subject and its groups of chapters as plain data, which callers fill in and change
 * directly. A subject can start empty, from an id through the row cache, or from a level, position
 * and title. Both types turn themselves into JSON or into a form with a chosen part of their
 * values.
 */
using Norvel.Data.Cache;

namespace Norvel.Data;

/// <summary>A subject of a level, with the pupil's results.</summary>
public sealed class SubjectModel : AppModel
{
    public int id;
    public int levelId;
    public int index;
    public string title = "";
    public int iconId;
    public bool isComingSoon;
    public IconModel? icon;
    public List<string> atlasNames = [];
    public int language;
    public string description = "";
    public int totalStars;
    public int collectedStars;
    public float progress;
    /// <summary>The reward for finished exercises, as <see cref="RewardTypes"/>; 0 stands for cakes.</summary>
    public int rewardType;
    public bool isLanguage;
    public bool isSpecial;
    /// <summary>True when the chapters, or their pictures, are in memory.</summary>
    public bool isLoaded, isAtlasesLoaded;

    List<ChapterModel> chapters = [];
    List<ChapterTypeModel> chapterTypes = [];

    public SubjectModel() { }
    public SubjectModel(int inSubjectId)
    {
        id = inSubjectId;
        // The id must be set first: it is the only value by which the cache can tell which subject
        // is meant.
        RowCaches.SubjectModelCache.LoadFromCache(this);
    }

    /// <summary>
    /// Leaves id at 0 and doesn't ask the cache; iconId becomes -1 instead of the usual 0.
    /// </summary>
    public SubjectModel(int inLevelId, int inIndex, string inTitle)
    {
        title = inTitle;
        levelId = inLevelId;
        index = inIndex;
        iconId = -1;
    }

    /// <summary>
    /// The cast checks nothing, so a number without a named language passes through unchanged.
    /// </summary>
    public ContentLanguage Language { get => (ContentLanguage)language; set => language = (int)value; }
    /// <summary>
    /// Hands out the list itself, so adding to it changes this subject. Setting it leaves isLoaded
    /// as it was.
    /// </summary>
    public List<ChapterModel> Chapters { get => chapters; set => chapters = value; }
    public List<ChapterTypeModel> ChapterTypes { get => chapterTypes; set => chapterTypes = value; }

    public override string ToJson() => Json.WriteIndented(this);
    /// <summary>
    /// Language, description, reward, stars and progress aren't in the form, so changing them
    /// doesn't alter it.
    /// </summary>
    public override Form ToForm() => new()
    {
        { "id", id }, { "levelId", levelId }, { "title", title }, { "iconId", iconId }, { "index", index },
    };
    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.Subject(includeBase);
}

/// <summary>A group of chapters within a subject.</summary>
public sealed class ChapterTypeModel : AppModel
{
    public int id;
    public string name = "";
    public int index;
    public bool isSelected;
    public List<ChapterModel> chapters = [];

    public override string ToJson() => Json.WriteIndented(this);
    /// <summary>
    /// Includes the selection but not the chapters.
    /// </summary>
    public override Form ToForm() => new() { { "id", id }, { "index", index }, { "name", name }, { "isSelected", isSelected } };
    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.ChapterType(includeBase);
}
