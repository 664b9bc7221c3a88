using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Presentation.Extensions;
using Norvel.Presentation.Tweens;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Exercises.Settings;

/// <summary>
/// The panel on which authors lay out a question while they look at it. A template's layout adds the rows that it uses and
/// joins their events. <see cref="settingsData"/> holds the values as they stand, and is what is saved.
/// </summary>
public sealed partial class SelectableTemplatesSettings : TJBehaviour
{
    const int LastItem = 3;

    QuestionModel? question;
    Vector2 initialPosition;
    bool isOpen, hasPosition;

    public SettingsSlider? blockHeightSlider, imageTextSizeSlider, fontSizeSlider, spacingSlider, verticalSlider, imageHeightSlider, paddingSlider,
        verticalPaddingSlider, blockSizeSlider, blockWidthSlider, blockFontSecondSizeSlider, blockImageAPosSlider, blockImageBPosSlider;
    public SettingsToggle? isActiveToggle;
    public Button settingsButton = null!, saveButton = null!;
    public Button? nextItemButton, previousItemButton;
    public Text saveMessage = null!;
    public RectTransform settingIcon = null!;
    public float settingIconRotation = 90, duration = 0.5f;
    public int xMovement = 350;
    public bool hasMultipleItems;
    public SelectableSettingsData settingsData;

    public event Action<float>? OnChangeBlockHeight, OnChangeImageTextFontSize, OnChangeFontSize, OnChangeSpacing, OnChangeVerticalSpacing, OnChangePadding,
        OnChangeImageHeight, OnChangeVerticalPadding, OnChangeBlockSize, OnChangeBlockWidth, OnChangeFontSecondSize, OnChangeImageAPos, OnChangeImageBPos;
    public event Action<bool>? OnChangeIsActive;
    public event Action? OnResetSize;

    IEnumerable<(SettingsSlider? row, float value, Action<float> keep, Action<float>? listeners)> Rows =>
    [
        (blockHeightSlider, settingsData.height, value => settingsData.height = value, OnChangeBlockHeight),
        (imageTextSizeSlider, settingsData.imageTextFontSize, value => settingsData.imageTextFontSize = value, OnChangeImageTextFontSize),
        (fontSizeSlider, settingsData.fontSize, value => settingsData.fontSize = value, OnChangeFontSize),
        (spacingSlider, settingsData.spacing, value => settingsData.spacing = value, OnChangeSpacing),
        (verticalSlider, settingsData.verticalSpacing, value => settingsData.verticalSpacing = value, OnChangeVerticalSpacing),
        (imageHeightSlider, settingsData.imageHeight, value => settingsData.imageHeight = value, OnChangeImageHeight),
        (paddingSlider, settingsData.padding, value => settingsData.padding = value, OnChangePadding),
        (verticalPaddingSlider, settingsData.verticalPadding, value => settingsData.verticalPadding = value, OnChangeVerticalPadding),
        (blockSizeSlider, settingsData.blockSize, value => settingsData.blockSize = value, OnChangeBlockSize),
        (blockWidthSlider, settingsData.width, value => settingsData.width = value, OnChangeBlockWidth),
        (blockFontSecondSizeSlider, settingsData.fontSecondSize, value => settingsData.fontSecondSize = value, OnChangeFontSecondSize),
        (blockImageAPosSlider, settingsData.imageAPos, value => settingsData.imageAPos = value, OnChangeImageAPos),
        (blockImageBPosSlider, settingsData.imageBPos, value => settingsData.imageBPos = value, OnChangeImageBPos),
    ];

    /// <summary>Shows the record. Whoever listens to the events has joined before.</summary>
    public void Initialise(QuestionModel inQuestion, SelectableSettingsData inSettings)
    {
        question = inQuestion;
        settingsData = inSettings;
        foreach (var (row, _, keep, listeners) in Rows) row?.ExternalInitialize(keep + listeners);
        blockSizeSlider?.ExternalBtnInitialize(() => OnResetSize?.Invoke());
        isActiveToggle?.ExternalInitialize((value => settingsData.isActive = value) + OnChangeIsActive);
        Bind(settingsButton, DisplaySettings);
        Bind(saveButton, SaveChanges);
        if (hasMultipleItems)
        {
            Bind(nextItemButton, NextItem);
            Bind(previousItemButton, PreviousItem);
        }
        SetSliders();
        initialPosition = Rect.AnchoredPosition;
        hasPosition = true;
        settingsData.itemIndex = 0;
    }

    static void Bind(Button? inButton, Action inAction)
    {
        inButton?.ClearClicks();
        if (inButton != null) inButton.OnClick += inAction;
    }

    /// <summary>Listeners hear of every changed value and apply it.</summary>
    public void SetSliders()
    {
        foreach (var (row, value, _, _) in Rows) row?.SetValue(value);
        isActiveToggle?.SetValue(settingsData.isActive);
    }

    public void DisplaySettings()
    {
        if (isOpen) Close();
        else Open();
    }

    public void Open() => Slide(true);
    public void Close() => Slide(false);

    void Slide(bool inOpen)
    {
        settingsButton.Interactable = false;
        body.Object.Active = true;
        settingIcon.TweenRotation(settingIcon.WorldAngles + new Vector3(0, 0, inOpen ? settingIconRotation : -settingIconRotation), duration).Play();
        Rect.TweenAnchorPosition(new Vector2(Rect.AnchoredPosition.X + (inOpen ? xMovement : -xMovement), 0), duration).SetEase(EaseType.BackEaseInOut).OnComplete(() =>
        {
            isOpen = body.Object.Active = inOpen;
            settingsButton.Interactable = true;
        }).Play();
    }

    public void NextItem() => MoveItem("next", 1);
    public void PreviousItem() => MoveItem("previous", -1);

    void MoveItem(string inName, int inStep)
    {
        Host.Log.Info($"<<< called {inName} Item");
        settingsData.itemIndex = Math.Clamp(settingsData.itemIndex + inStep, 0, LastItem);
    }

    public void SaveChanges()
    {
        saveButton.Rect.PlayScaleAnimation();
        AssignData(null);
    }

    /// <summary>Stores the record with the question.</summary>
    public void AssignData(Action? callBack)
    {
        if (question is not { } saved) return;
        saved.additionalData = Json.Write(settingsData);
        var request = DataBaseManager.CreatePutRequest(ApiList.UpdateQuestion(saved.id));
        request.form = saved.ToForm();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, reply =>
        {
            // Only what this panel saves: the rest of the reply is the stored form of the question, not the one that is played.
            if (Json.Read<QuestionModel>(reply) is var stored && stored.id == saved.id) saved.additionalData = stored.additionalData;
            Report("SettingsSaved", Look.LeafLip);
            callBack?.Invoke();
        }, error =>
        {
            Host.Log.Error("error while updating question : " + error);
            Report("SettingsNotSaved", Look.CoralLip);
        });
    }

    void Report(string inTextId, SkiaSharp.SKColor inColor)
    {
        saveMessage.Value = UiTexts.Get(inTextId);
        saveMessage.Color = inColor;
        saveMessage.Object.Active = true;
        CancelCall(nameof(SetTextInactive));
        CallLater(nameof(SetTextInactive), SetTextInactive, 0.8f);
    }

    public void SetTextInactive() => saveMessage.Object.Active = false;

    /// <summary>Closed, where it was at first, and nothing is saved any more.</summary>
    public void ResetPosition()
    {
        if (!hasPosition) return;
        TJSystem.KillTree(Object);
        Rect.AnchoredPosition = initialPosition;
        isOpen = body.Object.Active = false;
        settingsButton.Interactable = true;
        saveButton.ClearClicks();
    }

    public override void ReleaseReferences() => question = null;
}
