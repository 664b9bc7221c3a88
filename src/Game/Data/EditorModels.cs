namespace Norvel.Data;

/// <summary>The records of the authoring tool.</summary>
public sealed class EditorModels : ModelHolder
{
    public LevelModel? selectedLevel;
    public SubjectModel? selectedSubject;
    public ChapterTypeModel? selectedChapterType;
    public ChapterModel? selectedChapter;
    public List<SituationModel>? situationModels;
    public List<CategoryModel>? categoryModels;
    public List<TemplateCounter> templateCounter = [];
    /// <summary>The pet that authors see when they try out exercises.</summary>
    public TumboModel? tumbo;
    public readonly EditorPrefKeys editorPrefKeys = new();
    public UserModel? editorUserModel;
    /// <summary>True once the list of levels was loaded since the program was started. The list may be empty.</summary>
    public bool hasLevels;
    /// <summary>The ids of the levels whose subjects are loaded.</summary>
    public List<int> generatedLevel = [];
    public List<LabelModel>? labels;
    /// <summary>The message that the author gets once the chapter is open.</summary>
    public string news = "";
    /// <summary>The id of the question to open with the chapter; 0 for the first one.</summary>
    public int lastQuestion;
    /// <summary>The texts that could not be saved and were last copied to the clipboard.</summary>
    public string copied = "";
    /// <summary>
    /// The forms that were sent for records that weren't completely saved when the author left the chapter.
    /// Any of them may have reached the back-end, or may still do so. The key is the path of the record's request.
    /// </summary>
    public readonly Dictionary<string, List<Form>> lateChanges = [];
    public RemoteConfigModel? remoteConfig;

    /// <summary>Removes the signed-in user and everything that was opened. Levels and pictures stay.</summary>
    public void ClearData()
    {
        levels.ForEach(level => level.Clear());
        editorUserModel = null;
        selectedChapter = null;
        selectedLevel = null;
        selectedSubject = null;
        selectedChapterType = null;
        generatedLevel.Clear();
        situationModels = null;
        categoryModels = null;
        tumbo = null;
        labels = null;
        lateChanges.Clear();
    }
}

/// <summary>The keys of the authoring tool's settings on this device.</summary>
public sealed class EditorPrefKeys
{
    public string accessToken = "", audioSettingsKey = "", tumboKey = "", selectedChapterKey = "";

    public EditorPrefKeys() => SetBaseKeys();

    public void SetBaseKeys()
    {
        accessToken = "Bearer";
        audioSettingsKey = "AudioSettings";
        tumboKey = "tumbo";
        selectedChapterKey = "SelectedChapter";
    }

    public void ClearKeys() => accessToken = audioSettingsKey = tumboKey = selectedChapterKey = "";
}
