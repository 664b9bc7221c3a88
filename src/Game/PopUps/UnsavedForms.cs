using Norvel.App;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A panel whose input is lost when it closes, unless the input was saved.</summary>
public interface IForm
{
    bool IsOpen { get; }
    /// <summary>True when the panel contains input that isn't stored.</summary>
    bool IsUnsaved { get; }
    /// <summary>The question that the user has to answer before the input is lost.</summary>
    PopupParameters Question => Usual;
    static PopupParameters Usual => new() { message = UiTexts.Get("LeaveUnsaved"), YesText = UiTexts.Get("LeaveAppYes"), NoText = UiTexts.Get("LeaveAppNo") };
}

/// <summary>
/// Asks users before they lose unsaved input, such as a typed text or the answers in a chapter. That happens when they leave the panel
/// or close the window.
/// </summary>
public sealed class UnsavedForms : AppSystem, IOpenForms
{
    public override void Initialize()
    {
        base.Initialize();
        Host.MayClose = MayClose;
    }

    static IForm? Unsaved => Application.Panels.OfType<IForm>().FirstOrDefault(LosesWords);
    static bool LosesWords(IForm inForm) => inForm is { IsOpen: true, IsUnsaved: true };

    /// <summary>
    /// Returns whether the window may close. If input is unsaved or the settings can't be written, as on a full disk, the user is asked first.
    /// Closing the window again while the question is open means "yes".
    /// </summary>
    bool MayClose()
    {
        var form = Unsaved;
        if (form == null && Host.Settings.Flush() || GetPanel<PlayerPopUpsView>()?.IsAsking(form as Component) == true) return true;
        Ask(form, Host.Close);
        return false;
    }

    /// <param name="inLeave">Called at once if nothing is unsaved, or else when the user agrees to lose it.</param>
    /// <param name="inForm">The panel that the user leaves; null if it is the whole screen.</param>
    public static void Leave(Action inLeave, IForm? inForm = null)
    {
        if ((inForm ?? Unsaved) is { IsUnsaved: true } form) Ask(form, inLeave);
        else inLeave();
    }

    void IOpenForms.Leave(Action inLeave) => Leave(inLeave);

    /// <summary>
    /// Adds to a message that some input isn't saved. This replaces a second question when the user sees the message anyway before leaving.
    /// </summary>
    public static string Warn(string inMessage) => Unsaved == null ? inMessage : inMessage + "\n" + UiTexts.Get("LeaveUnsavedToo");

    static void Ask(IForm? inForm, Action inLeave) => Need<PlayerPopUpsSystem>().OpenPopup((inForm?.Question ?? IForm.Usual) with
    {
        popupType = PopupList.YesOrNoPopup,
        popupIcon = PopUpIconType.Info,
        form = inForm as Component,
        action1 = inLeave,
        // A running request may save the form while the question is open. Then no answer is needed.
        isSettled = () => inForm != null && !LosesWords(inForm)
    });

    public override void ReleaseReferences() => Host.MayClose = null;
}
