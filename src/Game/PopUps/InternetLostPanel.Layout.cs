using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.PopUps;

public sealed partial class InternetLostPanel
{
    const int Order = 30;

    /// <summary>Builds the panel as a child of the system that owns it. The owner and its parent objects are enlarged to cover the screen, too.</summary>
    public static InternetLostPanel Build(Builder inOwner)
    {
        inOwner.Object!.CoverScreen();
        var panel = inOwner.CardScreen<InternetLostPanel>("InternetLost", Order, 1000, 440);
        panel.Ground.Color = Look.Scrim.WithAlpha(0);
        var inside = panel.Card.At(Anchor.Bottom).Inside();
        panel.tumbo = PopupLayout.Tumbo(inside);
        panel.Title.At(Anchor.Top, 0, -60);
        panel.message = inside.Text("Message", "", 36, 500, Look.InkSoft).At(Anchor.Top, 0, -146).Size(904, 60);
        panel.message.Overflow = TextOverflow.Shrink;
        panel.retryBtn = inside.Push("Retry", "", Look.Primary, Look.Huge);
        panel.laterBtn = inside.Push("Later", "", Look.White, Look.Huge).Framed();
        return panel;
    }

    /// <summary>Returns the text in the program's language; in a chapter, in the chapter's language.</summary>
    static string Say(string inTextId) => Application.CurrentScene == PlayerSceneName.InGame ? PlayLanguage.Text(inTextId) : UiTexts.Get(inTextId);

    void SpeakOfFolder(string inFolder)
    {
        // A path is written from left to right in Arabic, too.
        message.Value += $"\n\u200E{inFolder}\u200E";
        message.Size(904, Math.Min(message.PreferredHeight, 176));
        Card.Rect.SizeDelta = new(1000, 372 + message.Rect.Height);
        var dress = retryBtn.Dress();
        dress.Label!.Value = Say("LeaveAppYes");
        dress.ShowGlyph("exit", inSize: 48);
    }

    void Speak(string inTitleId, string inTextId, bool inMayWait)
    {
        var isForChildren = PopupStyle.IsForChildren;
        // An EmptyNote on the screen has a Tumbo of its own, so this one is hidden.
        var isAlone = isForChildren && !Host.Scenes.Active.GetAll<EmptyNote>().Any();
        tumbo.Object.Active = isAlone;
        if (isAlone)
        {
            tumbo.Variant = Application.GetPlayerModel()?.currentStudent?.tumboId ?? 1;
            tumbo.Play(TumboState.Sad);
        }
        Title.Value = Say(inTitleId);
        message.Value = Say(inTextId);
        // The button for the next step is at the end of the line.
        var reading = new Reading(Title.Layout.RightToLeft);
        retryBtn.At(reading, Anchor.Bottom, inMayWait ? 202 : 0, 50).Size(500, 128);
        laterBtn.At(reading, Anchor.Bottom, -264, 50).Size(376, 128);
        laterBtn.Object.Active = inMayWait;
        var dress = retryBtn.Dress();
        dress.Colours = isForChildren ? Look.Primary : Look.Adult;
        dress.Label!.Value = Say("ButtonTryAgain");
        dress.ShowGlyph("retry", inSize: 48, inReading: reading);
    }
}
