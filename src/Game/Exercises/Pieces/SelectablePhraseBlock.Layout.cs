/*
 * Builds the phrase piece and lays out its contents: one or two texts in a shared group, with a
 * voice button beside them. Build leaves the second text hidden; Initialize later shows or hides
 * it through ShowSecondText and then calls Turn to follow the reading direction. Turn looks at
 * whether the voice button is active, so that must be settled first.
 */
using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

partial class SelectablePhraseBlock
{
    const float VoiceRoom = 96, Edge = 13;

    public static SelectablePhraseBlock Build(Builder inParent)
    {
        var button = inParent.Button("Phrase", Look.Paper, 28).Size(defaultSize.X, defaultSize.Y);
        var piece = button.Object.Add<SelectablePhraseBlock>();
        var texts = button.Inside().Group("Texts");
        piece.mlText = Text("Phrase text");
        piece.fontMlText = Text("In its font");
        piece.Dress = button.Get<Box>()!.AsPiece(piece.mlText.Renderer);
        piece.Dress.Content = texts;
        // The dress gets only the first text, so the second copies its colour after each change of
        // state.
        piece.Dress.OnStateChanged += _ => piece.fontMlText.SetTextColor(piece.mlText.Renderer.Color);
        piece.audioBtn = button.Inside().Voice("Voice");
        piece.ShowSecondText(false, null);
        return piece;

        MultiStyleText Text(string inName)
        {
            var text = texts.Inside().Text(inName, "", 50, 700, Look.Ink);
            text.Overflow = TextOverflow.Shrink;
            text.Frame = PieceDress.Frame;
            return text.Object.Add<MultiStyleText>();
        }
    }

    void ShowSecondText(bool inShown, string? inFont)
    {
        // Must be set before Arrange, which splits the height only while this text is active.
        fontMlText.Object.Active = inShown;
        fontMlText.SetFont(inFont);
        Arrange();
    }

    // If the phrase is shown in two fonts, each text takes half of the height.
    void Arrange()
    {
        // Stretching both first undoes the anchors of an earlier split, so a reused piece with one
        // text fills the full height again.
        mlText.StretchAll();
        fontMlText.StretchAll();
        if (!fontMlText.Object.Active) return;
        mlText.Rect.AnchorMin = new Vector2(0, 0.5f);
        fontMlText.Rect.AnchorMax = new Vector2(1, 0.5f);
        mlText.Rect.SetTop(Edge);
        fontMlText.Rect.SetBottom(Edge);
    }

    void Turn(Reading inReading)
    {
        mlText.SetAlignment(inReading.Start);
        fontMlText.SetAlignment(inReading.Start);
        // The text gives up 96 units at its start only while there is a button to make room for.
        Dress.StartRoom = audioBtn!.Object.Active ? VoiceRoom : 0;
        audioBtn.At(inReading, Anchor.Left, 27, Dress.Lip / 2);
    }
}
