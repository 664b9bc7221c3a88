/*
 * Provides the frame that subclasses share: a header with a label and a voice button, above an
 * empty group for their own content. Make creates these parts, Initialize then fills in the text,
 * voice and colours, and Divide splits the height between header and content. Initialize uses the
 * parts that Make assigns, so a subclass must be created through Make.
 */
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A box with a heading in the colour of the subject.</summary>
public abstract class HeadedBlock : BlockBase
{
    const float Corner = 24;

    Image header = null!;
    Box ground = null!;

    public Text headerLabel = null!;

    /// <summary>The space below the heading.</summary>
    public CanvasGroup Room { get; private set; } = null!;

    protected static T Make<T>(Builder inParent, string inName) where T : HeadedBlock, new()
    {
        var ground = inParent.Box(inName, default, Corner).Untouchable();
        var block = ground.Object.Add<T>();
        block.ground = ground;
        block.header = ground.Inside().Image("Header").Untouchable();
        block.header.SetCorners(Corner, Corner, 0, 0);
        block.headerLabel = block.header.Inside().Text("Label", "", 38, 800, Look.Paper);
        block.headerLabel.Overflow = TextOverflow.Shrink;
        block.headerLabel.Mode = TextMode.Math;
        block.audioBtn = block.header.Inside().Voice("Voice", 52);
        block.Room = ground.Inside().Group("Room");
        return block;
    }

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        var (subject, reading) = (PlayLanguage.Subject, Reading.Chapter);
        (header.Ground, ground.Color) = (subject.Face, subject.Pale);
        headerLabel.Value = inQuizFieldModel.textA;
        BindVoice(inQuizFieldModel.HasAudioA, PlayAudio);
        var voice = audioBtn!;
        voice.At(reading, Anchor.Left, -8);
        // The voice must be bound before this line, because the label's margin depends on whether
        // the button is active: 76 leaves room for the button of 52, and 12 is enough without it.
        headerLabel.Fill(reading, voice.Object.Active ? 76 : 12, 0, 12, 0);
    }

    /// <param name="inEdge">The margin on both sides of the space below the heading.</param>
    /// <param name="inGap">The margin above and below that space.</param>
    protected void Divide(float inHeader, float inEdge, float inGap)
    {
        header.Edge(Anchor.Top, inHeader);
        // With a header of 80 and a gap of 10, the space starts 90 below the top and ends 10 above
        // the bottom.
        Room.Fill(inEdge, inHeader + inGap, inEdge, inGap);
    }

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
