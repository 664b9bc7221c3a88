using System.Collections;
using System.Numerics;
using Norvel.App;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>An area on a picture that pupils look for and tap. It is invisible until they have found it.</summary>
public sealed class SelectableDragZone : SelectableBlock
{
    const float Smallest = 64, VoiceSide = 72, ShownSeconds = 1.4f;

    readonly LayoutSettings<SlotSettingsData> layout;
    PictureStage stage = null!;
    StagePlace? place;
    Box voice = null!;

    public event Action<SelectableDragZone>? OnSelect;

    public SelectableDragZone() => layout = SlotSettingsData.Zone(UpdateSize);

    public static SelectableDragZone Build(Builder inParent)
    {
        var button = inParent.Button("Zone", default, 24);
        var piece = button.Object.Add<SelectableDragZone>();
        piece.voice = button.Inside().Box("Voice", VoiceVerbs.Speaking, VoiceSide / 2).Size(VoiceSide, VoiceSide).Untouchable().Hidden();
        piece.audioAnimations = piece.voice.Object.Add(new AudioAnimation { tweenValue = new(1.2f) });
        var face = piece.voice.Inside().Box("Face", Look.Lagoon, VoiceSide / 2).Fill(6, 6, 6, 6).Untouchable();
        face.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("sound", Look.Paper)).Size(34, 34).Untouchable();
        piece.Object.Add(new StillTells { Press = piece.Tell });
        piece.Dress = button.Get<Box>()!.AsPiece(null, 0, 7);
        piece.Dress.IsOnPicture = piece.Dress.MarkOnCorner = true;
        return piece;
    }

    public override object Signs => this;

    // Handles taps while the question card is locked. In exercises where pupils only explore a picture, a tap shows the area. In others, it plays the voice.
    void Tell()
    {
        if (OnSelect != null) OnSelect(this);
        else PlayAudio();
    }

    protected override void RaiseTap() => OnSelect?.Invoke(this);
    protected override void ForgetListeners() => OnSelect = null;

    /// <summary>Places the area on the picture, with the position, size and rotation of its field.</summary>
    public void LieOn(PictureStage inStage)
    {
        layout.Read(Model!);
        stage = inStage;
        place = inStage.Put(this, Model!, default, layout);
        place.Least = new Vector2(Smallest);
        Shape();
    }

    void Shape() => (place!.Size, place.Angle) = (new Vector2(layout.Values.width, layout.Values.height), layout.Values.rotation);

    void UpdateSize()
    {
        Shape();
        stage.Fit();
    }

    public override void Select()
    {
        base.Select();
        PlayAudio();
    }

    /// <summary>Shows the area while its voice plays, but at least for a moment.</summary>
    public void Explore()
    {
        StopAllRoutines();
        Dress.MarkSize = 0;
        Select();
        voice.Object.Active = Model!.HasAudioA;
        voice.At(Reading.Chapter, Anchor.UpperRight, VoiceSide / 2 - 8, VoiceSide / 2 - 8);
        StartRoutine(Rest(MathF.Max(ShownSeconds, Model.HasAudioA ? Application.GetAudioClip(Model.textAVocal)?.Length ?? 0 : 0)));
    }

    IEnumerator Rest(float inSeconds)
    {
        yield return Wait.Seconds(inSeconds);
        Unselect();
    }

    public override void Unselect()
    {
        base.Unselect();
        voice.Object.Active = false;
    }

    public override void ResetBlock()
    {
        base.ResetBlock();
        Dress.MarkSize = 50;
    }
}
