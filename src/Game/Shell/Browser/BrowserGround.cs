using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Shell.Browser;

/// <summary>
/// The background of the subjects and, in a subject's colours, of its chapters. It belongs to the scene and stays while panels change.
/// </summary>
public sealed class BrowserGround : Component
{
    const float FadeSeconds = 0.3f;

    SubjectLook? look;
    Backdrop shown = null!;

    internal static BrowserGround Build(Builder inScene, SubjectLook? inLook)
    {
        var ground = inScene.Add<BrowserGround>("Ground").Fill();
        ground.look = inLook;
        ground.shown = ground.Make();
        return ground;
    }

    Backdrop Make() => this.Inside().Scenery(look == null ? SceneryKind.Hills : SceneryKind.Play, look, Reading.Program.FromRight);

    /// <param name="inLook">The look of the subject; null for the hills behind all subjects.</param>
    public void Show(SubjectLook? inLook)
    {
        if (look == inLook) return;
        look = inLook;
        var old = shown;
        shown = Make();
        var group = shown.Object.Add<CanvasGroup>();
        group.Alpha = 0;
        group.FadeTo(1, FadeSeconds).OnComplete(old.Object.Destroy);
    }

    /// <summary>Returns the language in which a subject is described: a language subject uses its own, all others that of the program.</summary>
    public static ContentLanguage LanguageOf(SubjectModel inSubject) => inSubject.isLanguage ? inSubject.Language : UiTexts.Language;

    public static SubjectLook LookOf(SubjectModel inSubject) => Look.Subject(inSubject.id, NameOf(inSubject.iconId));

    /// <summary>Returns the picture of a subject or chapter. If its author hasn't chosen one, that is the usual picture of the subject.</summary>
    public static Picture? PictureOf(int inIcon, SubjectLook inLook) => inIcon > 0 ? Application.GetLevelIcon(inIcon) : GameHost.Current.Pictures.Get(inLook.Picture);

    /// <summary>Returns the icon of a chapter. If its author hasn't chosen one, that is the icon of the subject.</summary>
    public static int IconOf(ChapterModel inChapter) => inChapter.iconId > 0 ? inChapter.iconId : Application.GetPlayerModel()!.selectedSubject!.iconId;

    static string? NameOf(int inIcon) => Application.GetPlayerModel()!.levelIconsHolder.Icons.Find(icon => icon.id == inIcon)?.name;
}
