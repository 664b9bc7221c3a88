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
/// The panel on which authors lay out a question while they look at it. A template builds the rows that it uses and listens to
/// their events; it keeps the values in <see cref="settingsData"/>, which is what is saved.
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

    IEnumerable<(SettingsSlider? row, Action<float>? listeners, float value)> Rows =>
    [
        (blockHeightSlider, OnChangeBlockHeight, settingsData.height),
        (imageTextSizeSlider, OnChangeImageTextFontSize, settingsData.imageTextFontSize),
        (fontSizeSlider, OnChangeFontSize, settingsData.fontSize),
        (spacingSlider, OnChangeSpacing, settingsData.spacing),
        (verticalSlider, OnChangeVerticalSpacing, settingsData.verticalSpacing),
        (imageHeightSlider, OnChangeImageHeight, settingsData.imageHeight),
        (paddingSlider, OnChangePadding, settingsData.padding),
        (verticalPaddingSlider, OnChangeVerticalPadding, settingsData.verticalPadding),
        (blockSizeSlider, OnChangeBlockSize, settingsData.blockSize),
        (blockWidthSlider, OnChangeBlockWidth, settingsData.width),
        (blockFontSecondSizeSlider, OnChangeFontSecondSize, settingsData.fontSecondSize),
        (blockImageAPosSlider, OnChangeImageAPos, settingsData.imageAPos),
        (blockImageBPosSlider, OnChangeImageBPos, settingsData.imageBPos),
    ];

    /// <summary>Shows the record. Whoever listens to the events has joined before.</summary>
    public void Initialise(QuestionModel inQuestion, SelectableSettingsData inSettings)
    {
        question = inQuestion;
        settingsData = inSettings;
        foreach (var (row, listeners, _) in Rows) row?.ExternalInitialize(listeners);
        blockSizeSlider?.ExternalBtnInitialize(() => OnResetSize?.Invoke());
        isActiveToggle?.ExternalInitialize(OnChangeIsActive);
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
        // The values as they are now: a listener may write back what its slider cut off.
        foreach (var (row, _, value) in Rows.ToArray()) row?.SetValue(value);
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
