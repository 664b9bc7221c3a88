using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Play;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A heading with room below it, which shows what was put into a place.</summary>
public sealed class DragAnswerBlocksHolder : BlockBase
{
    const float Corner = 24, Header = 72, LowHeader = 54, Edge = 12, Low = 200;

    static readonly Vector2 apart = new(16);

    Image header = null!;
    Box ground = null!;
    CanvasGroup room = null!;
    Vector2 home, shift;

    public Text holderLabel = null!;
    public CustomGridLayout customGridLayout = null!;

    public static DragAnswerBlocksHolder Build(Builder inParent)
    {
        var ground = inParent.Box("Answers", default, Corner).Untouchable();
        var holder = ground.Object.Add(new DragAnswerBlocksHolder { ground = ground });
        holder.header = ground.Inside().Image("Header").Untouchable();
        holder.header.SetCorners(Corner, Corner, 0, 0);
        holder.holderLabel = holder.header.Inside().Text("Label", "", 38, 800, Look.Paper);
        holder.holderLabel.Overflow = TextOverflow.Shrink;
        holder.audioBtn = holder.header.Inside().Voice("Voice", 52);
        holder.audioAnimations = holder.audioBtn.Get<AudioAnimation>();
        holder.room = ground.Inside().Group("Room");
        holder.customGridLayout = holder.room.Inside().Add<CustomGridLayout>("Pictures");
        return holder;
    }

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        var (subject, reading) = (PlayLanguage.Subject, Reading.Chapter);
        (header.Ground, ground.Color) = (subject.Face, subject.Pale);
        holderLabel.Value = inQuizFieldModel.textA;
        BindVoice(inQuizFieldModel.HasAudioA, PlayAudio);
        var voice = audioBtn!;
        voice.TurnVoice(reading);
        voice.At(reading, Anchor.Left, -8);
        holderLabel.Fill(reading, voice.Object.Active ? 66 : 12, 0, 12, 0);
        customGridLayout.layout = reading.Layout;
    }

    public void Arrange(Reading inReading, Anchor inCorner, float inDown, Vector2 inSize)
    {
        this.Size(inSize.X, inSize.Y).At(inReading, inCorner, 0, -inDown);
        home = Rect.AnchoredPosition;
        Shift(shift);
        var (top, edge) = inSize.Y < Low ? (LowHeader, Edge / 2) : (Header, Edge);
        header.Edge(Anchor.Top, top);
        room.Fill(Edge, top + edge, Edge, edge);
        Fit();
    }

    /// <summary>How far an author has moved it from its usual place.</summary>
    public void Shift(Vector2 inWay)
    {
        shift = inWay;
        Rect.AnchoredPosition = home + shift;
    }

    void Fit() => customGridLayout.FitRows(room.Rect.Size, apart);

    /// <summary>The option's picture glides to the others.</summary>
    public void AddBlock(DraggableOption inOption) => AddCard(inOption.Card);

    public void AddCard(BlockBase inCard)
    {
        inCard.Object.SetParent(customGridLayout.Object, inKeepPlace: true);
        UpdateLayout();
    }

    public void UpdateLayout() => customGridLayout.Glide(Fit);

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
