using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A message with one button.</summary>
public sealed partial class QuickPopup : CardPopup
{
    const float HeadRoom = 76;

    TumboFigure? tumbo;

    public Button btn = null!;

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        LetClose(btn);
    }

    /// <summary>Shows a Tumbo above the message if the request has a pose for him.</summary>
    public void Prepare(Action<TumboFigure>? inFigure)
    {
        tumbo?.Object.Active = inFigure != null;
        headRoom = inFigure == null ? 0 : HeadRoom;
        if (inFigure == null) return;
        tumbo ??= PopupLayout.Tumbo(this.Inside());
        tumbo.LookLikePet();
        inFigure(tumbo);
    }

    /// <param name="callback">Runs after the user has pressed the button and the pop-up has closed.</param>
    public void Open(string inText, PopUpIconType inIcon, Action? callback, string? inButtonText = null)
    {
        ShowText(inText, inIcon);
        action = callback;
        Open();
        if (!string.IsNullOrEmpty(inButtonText)) btn.Dress().Label!.Value = inButtonText;
        Arrange(btn);
        Await(btn);
    }
}
