using System.Numerics;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

public enum InputFieldBlockType { None = 0, Number = 1, Text = 2 }

/// <summary>A text field on a picture, which pupils fill in or which shows a given text.</summary>
public sealed class InputFieldBlock : BlockBase
{
    const float Height = 90, LeastHeight = 70, FontSize = 46, LeastFont = 34, Shortest = 115, VoiceRoom = 72,
        WidestPart = 0.7f, Between = 8, LineRoom = 24, HighestPart = 0.33f, Margin = 16, Caret = 10;

    /// <summary>Covers a field in the authoring tool, so that authors can drag it. Taps and keys still go to the field.</summary>
    sealed class Grip : Control, IPointerClick, IDragged
    {
        public required TypedAnswer Answer;
        public required StagePlace Place;

        public void OnPointerClick(PointerEvent inEvent)
        {
            if (inEvent.IsDragging) return;
            Answer.Field.Focus();
            Answer.OnPointerClick(inEvent);
        }

        public void OnDragBegin(PointerEvent inEvent) => Place.OnDragBegin(inEvent);
        public void OnDrag(PointerEvent inEvent) => Place.OnDrag(inEvent);
        public void OnDragEnd(PointerEvent inEvent) => Place.OnDragEnd(inEvent);
    }

    readonly LayoutSettings<QuizFieldSettings> settings = new(new() { scale = 1 }, 1);
    // Null while the piece is in the pool.
    PictureStage stage = null!;
    StagePlace place = null!;
    Grip? grip;
    InputFieldBlockType type;

    public TypedAnswer Answer { get; private set; } = null!;

    public static InputFieldBlock Build(Builder inParent)
    {
        var piece = inParent.Add<InputFieldBlock>("Field").Size(Shortest, Height);
        piece.Answer = TypedAnswer.Build(piece.Inside(), "Answer").Fill();
        piece.Answer.OnTyped += piece.UpdateSize;
        piece.audioBtn = piece.Inside().Voice("Voice", 52);
        return piece;
    }

    /// <summary>Must be called before <see cref="Initialize"/>.</summary>
    public void SetBlockType(InputFieldBlockType inType) => type = inType;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        settings.Read(inQuizFieldModel);
        Answer.Initialize(inQuizFieldModel.textA, inQuizFieldModel.toggleA);
        Answer.TakeNumbers(type == InputFieldBlockType.Number);
        // A field that pupils fill in has no voice, because the voice would say the answer.
        BindVoice(inQuizFieldModel is { toggleA: true, HasAudioA: true }, PlayAudio);
        audioBtn!.At(Reading.Chapter, Anchor.Left, -8);
        var voice = audioBtn!.Object.Active ? VoiceRoom - Margin : 0;
        Answer.Field.Text.Rect.Parent!.Object.Get<CanvasGroup>()!.Fill(Reading.Chapter, Margin + voice, 4, Margin, 4);
    }

    public void LieOn(PictureStage inStage)
    {
        stage = inStage;
        place = inStage.Put(this, Model!.Position, default, "", null, MoveTo);
        if (place.Enabled && grip == null) grip = Host.Build(Answer.Object, b => b.Box("Grip", default).Fill().Object.Add(new Grip { Answer = Answer, Place = place, TakesFocus = false }));
        if (grip != null) grip.Object.Active = place.Enabled;
        var usual = new Vector2(type == InputFieldBlockType.Text ? 2 * Shortest : Shortest, Height);
        place.Size = usual * Size;
        place.Least = new Vector2(MathF.Max(usual.X * LeastHeight / Height, WidthFor(LeastFont)), LeastHeight);
    }

    float Size => settings.Values.scale > 0 ? settings.Values.scale : 1;

    /// <summary>Returns the width that the field needs for its right answer at this font size.</summary>
    float WidthFor(float inFont)
    {
        var shown = Answer.Value;
        Answer.SetTextSize(inFont);
        Answer.Field.SetSilently(Answer.Expected);
        var width = Answer.PreferredWidth;
        Answer.Field.SetSilently(shown);
        return MathF.Min(width + Extra, stage.Rect.Width * WidestPart);
    }

    float Extra => audioBtn!.Object.Active ? VoiceRoom : Caret;

    void MoveTo(Vector2 inPlace)
    {
        Model!.Place(inPlace);
        Records.Save(Model);
    }

    /// <summary>Adapts the field to the current scale of the picture.</summary>
    public void FollowStage()
    {
        Answer.SetTextSize(MathF.Max(LeastFont, FontSize * stage.Scale * Size));
        UpdateSize();
    }

    /// <summary>Returns the largest width at which the field covers no other one. Longer texts get smaller letters and then several lines.</summary>
    float Widest()
    {
        var widest = stage.Rect.Width * WidestPart;
        foreach (var other in stage.Things.Object.Children.Where(thing => thing.Active && thing != Object).Select(static thing => thing.Get<InputFieldBlock>()).OfType<InputFieldBlock>())
        {
            var apart = Vector2.Abs(other.place.Center - place.Center) * stage.Scale;
            if (apart.Y < (place.Reach.Y + other.place.Reach.Y) / 2) widest = MathF.Min(widest, 2 * (apart.X - Between) - other.Rect.Width);
        }
        return widest;
    }

    /// <summary>Fits the field to the typed text. It stays centred on its position, but never leaves the card to the left or right.</summary>
    void UpdateSize()
    {
        if (stage == null) return;
        var (room, usual) = (stage.Rect, place.Reach.X);
        var width = Math.Clamp(Answer.IsEmpty ? 0 : Answer.PreferredWidth + Extra, usual, MathF.Max(usual, Widest()));
        Rect.Size = new Vector2(width, place.Reach.Y);
        var at = room.ToLocal(stage.ToScreen(place.Center));
        Rect.Position = room.ToWorld(at with { X = room.KeepInside(at, Rect.Size).X });
        Answer.FitText();
        // If even the smallest letters need several lines, the field becomes higher. Beyond the limit, the text scrolls.
        var text = Answer.Field.Text;
        if (text.Overflow == TextOverflow.Overflow) Rect.Height = Math.Clamp(text.Layout.Height + LineRoom, place.Reach.Y, MathF.Max(place.Reach.Y, room.Height * HighestPart));
    }

    public override bool IsCorrect() => Answer.IsCorrect;
    public override void SetColor() => Answer.Judge();

    public override void ResetBlock()
    {
        stage = null!;
        Answer.Clear();
    }
}
