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
    /// <summary>The pet for trying out exercises.</summary>
    public TumboModel? tumbo;
    public readonly EditorPrefKeys editorPrefKeys = new();
    public UserModel? editorUserModel;
    /// <summary>The list of levels has arrived in this run of the program; it may be empty.</summary>
    public bool hasLevels;
    /// <summary>Levels whose subjects were loaded.</summary>
    public List<int> generatedLevel = [];
    public List<LabelModel>? labels;
    /// <summary>What the author should hear once the chapter is open.</summary>
    public string news = "";
    /// <summary>The question to open then; 0 for the first one.</summary>
    public int lastQuestion;
    /// <summary>What was left out and put on the clipboard last.</summary>
    public string copied = "";
    /// <summary>By its address, what was sent of a record when its author left the chapter: it may arrive later.</summary>
    public readonly Dictionary<string, List<Form>> lateChanges = [];
    public RemoteConfigModel? remoteConfig;

    /// <summary>Forgets the member of staff and all that was opened; levels and pictures stay.</summary>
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

/// <summary>Where the authoring tool keeps its settings on the device.</summary>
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
