using Norvel.Data;
using Norvel.Engine;
using Norvel.Play.List;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Tests;

/// <summary>All components of the look on one page. In Arabic the page is mirrored.</summary>
sealed class ComponentsPage(Builder inScene, bool inArabic)
{
    readonly Builder page = inScene.Box("Page", Look.Cream).Fill().Inside().Group("Sheet").At(inArabic ? Anchor.UpperRight : Anchor.UpperLeft).Size(1920, 1080).Inside();
    readonly List<Button> pressed = [];
    readonly List<ExerciseButton> tiles = [];
    InputDress focus = null!, wrong = null!;

    string T(string inLatin, string inArabicText) => inArabic ? inArabicText : inLatin;

    /// <summary>Places a component at these distances from the upper left corner of the page; in Arabic from the upper right one.</summary>
    T Put<T>(T inPart, float inX, float inY) where T : Component => inArabic ? inPart.At(Anchor.UpperRight, -inX, -inY) : inPart.At(Anchor.UpperLeft, inX, -inY);

    void Heading(string inText, float inX, float inY) =>
        Put(page.Text(inText, inText, 30, 800, Look.Ink, inArabic ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft).Size(500, 40), inX, inY);

    void Captions(float inX, float inY, float inWidth, float inStep, params string[] inTexts)
    {
        for (var i = 0; i < inTexts.Length; i++) Put(page.Text(inTexts[i], inTexts[i], 23, 500, Look.InkSoft).Size(inWidth, 30), inX + i * inStep, inY);
    }

    public Component Build()
    {
        Buttons();
        Pieces();
        Lamps();
        Tiles();
        Inputs();
        Switches();
        Colours();
        return page.Object!.Get<CanvasGroup>()!;
    }

    void Buttons()
    {
        Heading(T("Buttons", "أزرار"), 40, 18);
        (string, ButtonLook)[] looks = [(T("Continue", "تابِع"), Look.Primary), (T("Replay", "أعِد"), Look.White), (T("Next", "التالي"), Look.Adult), (T("Collect", "اجمَع"), Look.Right), (T("Delete", "احذِف"), Look.Wrong)];
        for (var i = 0; i < 5; i++) Put(page.Push("Button" + i, looks[i].Item1, looks[i].Item2, Look.Medium).Size(214, 88), 40 + i * 232, 72);
        if (inArabic) Captions(40, 160, 214, 232, "خطوة الطفل", "أي خيار آخر", "خطوة الكبير", "مكافأة", "لا رجعة فيه");
        else Captions(40, 160, 214, 232, "next step, child", "any other choice", "next step, adult", "take a reward", "cannot be undone");
        for (var i = 0; i < 2; i++) pressed.Add(Put(page.Push("Pressed" + i, looks[i].Item1, looks[i].Item2, Look.Medium).Size(214, 88), 40 + i * 232, 204));
        Put(page.Push("Off", looks[2].Item1, Look.Adult, Look.Medium).Size(214, 88), 504, 204).Interactable = false;
        Put(page.Tool("Zoom", "zoom"), 736, 204);
        Put(page.Tool("Bell", "bell"), 840, 204).Badge(3);
        pressed.Add(Put(page.Tool("Grid", "grid"), 944, 204));
        Put(page.Tool("OffTool", inArabic ? "back" : "next"), 1048, 204).Interactable = false;
        Captions(40, 295, 214, 232, T("pressed", "مضغوط"), T("pressed", "مضغوط"), T("disabled", "معطّل"));
        Captions(736, 295, 400, 0, T("tool: normal, badge, pressed, disabled", "أداة: عادية، شارة، مضغوطة، معطّلة"));
    }

    void Pieces()
    {
        Heading(T("Answers", "أجوبة"), 40, 344);
        PieceState[] states = [PieceState.ToUse, PieceState.Chosen, PieceState.Right, PieceState.Wrong];
        for (var i = 0; i < 4; i++)
        {
            var answer = Put(page.Answer("Answer" + i, i == 3 ? T("Le chien", "الكَلْبُ") : T("Le chat", "القِطَّةُ"), 40), 40 + i * 290, 398);
            answer.Label!.Anchor = inArabic ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
            answer.State = states[i];
        }
        Captions(40, 511, 272, 290, T("to choose", "للاختيار"), T("chosen", "مختار"), T("right", "صحيح"), T("wrong", "خطأ"));

        Heading(T("Words and gaps", "كلمات وفراغات"), 40, 560);
        PieceState[] words = [PieceState.ToUse, PieceState.Held, PieceState.Gap, PieceState.Target, PieceState.Placed, PieceState.Right];
        for (var i = 0; i < 6; i++)
        {
            var word = Put(page.Word("Word" + i, words[i] is PieceState.Gap or PieceState.Target ? "" : T("maison", "بَيْتٌ"), 40).Size(180, 84), 40 + i * 196, 616);
            word.MarkSize = 0;
            word.State = words[i];
            if (words[i] == PieceState.Held) word.Turned(4).Scaled(1.06f);
        }
        Captions(40, 707, 180, 196, T("to drag", "للسحب"), T("held", "في اليد"), T("gap", "فراغ"), T("gap under a word", "فراغ تحت كلمة"), T("placed", "موضوعة"), T("right", "صحيحة"));
    }

    void Lamps()
    {
        Heading(T("Question lanterns", "فوانيس الأسئلة"), 40, 760);
        LanternState[] lamps = [LanternState.Right, LanternState.Wrong, LanternState.Now, LanternState.ToCome];
        for (var i = 0; i < 4; i++) Put(Lantern.Build(page, "Lantern" + i, i + 1), 52 + i * 114, 820).State = lamps[i];
        Captions(32, 929, 120, 114, T("right", "صحيح"), T("wrong", "خطأ"), T("now", "الآن"), T("to come", "لاحقًا"));
    }

    void Tiles()
    {
        Heading(T("Exercise tiles", "بلاطات التمارين"), 540, 760);
        for (var i = 0; i < 3; i++) tiles.Add(Put(ExerciseButton.Build(page), 522 + i * 208, 798).Scaled(0.84f));
        Captions(540, 999, 186, 208, T("to do", "للعمل"), T("playing", "جارٍ"), T("done", "تمّ"));
    }

    void Inputs()
    {
        Heading(T("Inputs", "حقول"), 1240, 18);
        InputDress Field(string inName, string inText, float inX, float inY)
        {
            var entry = Put(page.Entry(inName, T("Name", "الاسم")).Size(304, 88), inX, inY);
            entry.Reading = new(inArabic);
            entry.Field.Value = inText;
            return entry;
        }
        Field("Empty", "", 1240, 72);
        focus = Field("Focus", T("Yas", "ياس"), 1568, 72);
        Field("Valid", T("Yasmine", "ياسمين"), 1240, 204).State = EntryState.Valid;
        wrong = Field("Wrong", "20 12", 1568, 204);
        Captions(1240, 160, 304, 328, T("empty", "فارغ"), T("focus", "قيد الكتابة"));
        Captions(1240, 293, 304, 0, T("valid", "مقبول"));
    }

    void Switches()
    {
        Heading(T("Tabs, switches, progress", "تبويبات ومفاتيح وتقدّم"), 1240, 344);
        Put(page.Tab("Now", T("Now", "الآن")).Width(108), 1240, 398).Dress().Colours = new ButtonLook(Look.Ink, SKColors.Transparent, Look.Paper);
        Put(page.Tab("Next", T("Next", "التالي")).Width(108), 1362, 398);
        Put(page.Tab("Done", T("Done", "تمّ")).Width(118), 1484, 398).Badge(2);
        Put(page.Switch("On", true), 1640, 405);
        Put(page.Switch("Off"), 1764, 405);
        Put(page.Image("Star", inScene.Host.Pictures.Get("star")).Size(44, 44), 1240, 512);
        var bar = Put(page.Progress("Progress").Size(490, 28), 1302, 520);
        bar.FromRight = inArabic;
        bar.Value = 0.64f;
        Put(page.Text("Percent", "64%", 32, 800, Look.Ink, inArabic ? TextAnchor.MiddleLeft : TextAnchor.MiddleRight).Size(80, 40), 1792, 514);
        Put(page.Image("Sound", inScene.Host.Pictures.Glyph("sound", Look.InkSoft)).Size(44, 44), 1240, 580).Mirrored = inArabic;
        var volume = Put(page.Knob("Volume", 0, 1).Size(570, 56), 1302, 574);
        if (inArabic) volume.Direction = SliderDirection.RightToLeft;
        volume.Value = 0.58f;
        Put(page.Counter("Doughnuts", "doughnut", 12), 1240, 652);
        Put(page.Counter("Coins", "coin", 340), 1387, 652);
        Put(page.Chip("Year", T("Year 3", "السنة 3")).Object.Parent!.Get<Box>()!, 1560, 660);
        var done = page.Chip("Finished", T("Done", "تمّ"), Look.LeafPale, Look.LeafLip);
        var ground = done.Object.Parent!.Get<Box>()!;
        Put(ground.Width(ground.Rect.Width + 38), 1695, 660);
        done.Fill(inArabic ? 16 : 52, 0, inArabic ? 52 : 16);
        ground.Inside().Image("Tick", inScene.Host.Pictures.Glyph("check", Look.LeafLip)).At(inArabic ? Anchor.Right : Anchor.Left, inArabic ? -20 : 20).Size(34, 34);
    }

    void Colours()
    {
        Heading(T("Colours", "ألوان"), 1240, 760);
        SKColor[] colours = [Look.Ink, Look.Sun, Look.Lagoon, Look.Leaf, Look.Coral, Look.Locked, Look.Sand];
        for (var i = 0; i < 7; i++) Put(page.Box("Colour" + i, colours[i], 20).Size(80, 80), 1240 + i * 91, 816);
        Captions(1240, 896, 80, 91, T("ink", "حبر"), T("sun", "شمس"), T("lagoon", "بحيرة"), T("leaf", "ورقة"), T("coral", "مرجان"), T("locked", "مقفل"), T("sand", "رمل"));
        for (var i = 0; i < 6; i++)
        {
            var swatch = Put(page.Box("Subject" + i, Look.Subjects[i].Face, 20).Size(94, 60), 1240 + i * 106, 944);
            swatch.LipColor = Look.Subjects[i].Lip;
            swatch.Lip = 8;
        }
        Captions(1240, 1005, 94, 106, T("arabic", "العربية"), T("french", "الفرنسية"), T("english", "الإنجليزية"), T("maths", "الرياضيات"), T("science", "العلوم"), T("world", "العالم"));
    }

    /// <summary>
    /// Puts components into states that appear only in use: pressed buttons, a focused field, a refused entry, exercises of a chapter.
    /// </summary>
    public void Use()
    {
        foreach (var button in pressed) button.OnPointerDown(new PointerEvent());
        focus.Field.Focus();
        wrong.SayWrong(T("8 digits, please", "ثمانية أرقام من فضلك"));
        for (var i = 0; i < 3; i++)
            tiles[i].BindData(new ExerciseModel { displayIndex = 5 - i - i / 2, score = i == 2 ? new ScoreModel { isDone = true, stars = 2 } : null }, inPlace: i + 1);
        tiles[1].SetOutline(true);
    }
}
