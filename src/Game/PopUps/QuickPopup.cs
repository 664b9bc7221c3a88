using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A message with one button.</summary>
public sealed partial class QuickPopup : CardPopup
{
    const float HeadRoom = 76;

    string ownLabel = "";
    TumboFigure? tumbo;
    Action? action;
    Control? before;

    public Button btn = null!;
    public MultiStyleText confirmationText = null!;
    public MultiStyleText ConfirmationText => confirmationText;

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        btn.IsWayOut = btn.TakesEnter = true;
        btn.OnClick += () =>
        {
            var done = action;
            action = null;
            Close(() =>
            {
                // A label that somebody gave was for this once.
                confirmationText.Renderer.Value = ownLabel;
                done?.Invoke();
                before.TakeKeyboardBack();
            });
        };
    }

    string OwnLabel()
    {
        if (!style.IsForStaff) return UiTexts.Get("ButtonOk");
        return UiTexts.InAllLanguages("ButtonOk").LabelFor(titleValue.Layout.RightToLeft ? ContentLanguage.Arabic : ContentLanguage.English);
    }

    /// <summary>Tumbo brings the message, where it wants him.</summary>
    public void Prepare(Action<TumboFigure>? inFigure)
    {
        tumbo?.Object.Active = inFigure != null;
        headRoom = inFigure == null ? 0 : HeadRoom;
        if (inFigure == null) return;
        tumbo ??= PopupLayout.Tumbo(this.Inside());
        tumbo.LookLikePet();
        inFigure(tumbo);
    }

    /// <param name="callback">Runs after the button was pressed and the pop-up has gone.</param>
    public void Open(string inText, PopUpIconType inIcon, Action? callback)
    {
        Say(inText, inIcon);
        if (confirmationText.Renderer.Value == ownLabel) confirmationText.Renderer.Value = ownLabel = OwnLabel();
        action = callback;
        Open();
        Arrange(btn);
        // Staff go on typing where they were.
        before = style.IsForStaff ? Host.Input.Focused as InputField : null;
        btn.Focus();
    }
}
