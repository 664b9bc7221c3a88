using Norvel.Engine;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Tests;

/// <summary>All parts of the look on one page, to be laid beside its drawing.</summary>
static class ComponentsPage
{
    public static void Build(Builder inScene, bool inArabic)
    {
        var page = inScene.Box("Page", Look.Cream).Fill().Inside().Group("Sheet").At(Anchor.UpperLeft).Size(1920, 1080).Inside();
        string T(string inLatin, string inArabicText) => inArabic ? inArabicText : inLatin;
        void Heading(string inText, float inX, float inY) =>
            page.Text(inText, inText, 30, 800, Look.Ink, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, inX, -inY).Size(500, 40);
        void Caption(string inText, float inX, float inY, float inWidth) =>
            page.Text(inText, inText, 22, 600, Look.InkSoft).At(Anchor.UpperLeft, inX, -inY).Size(inWidth, 30);

        Heading(T("Buttons", "أزرار"), 40, 18);
        (string, ButtonLook)[] looks = [(T("Continue", "تابِع"), Look.Primary), (T("Replay", "أعِد"), Look.White), (T("Next", "التالي"), Look.Adult), (T("Collect", "اجمَع"), Look.Right), (T("Delete", "احذِف"), Look.Wrong)];
        for (var i = 0; i < 5; i++) page.Push("Button" + i, looks[i].Item1, looks[i].Item2, Look.Medium).At(Anchor.UpperLeft, 40 + i * 232, -72).Size(214, 88);
        for (var i = 0; i < 2; i++) page.Push("Pressed" + i, looks[i].Item1, looks[i].Item2, Look.Medium).At(Anchor.UpperLeft, 40 + i * 232, -204).Size(214, 88);
        page.Push("Off", T("Next", "التالي"), Look.Adult, Look.Medium).At(Anchor.UpperLeft, 504, -204).Size(214, 88).Interactable = false;
        page.Tool("Zoom", "zoom").At(Anchor.UpperLeft, 736, -204);
        page.Tool("Bell", "bell").At(Anchor.UpperLeft, 840, -204).Badge(3);
        page.Tool("PressedTool", "grid").At(Anchor.UpperLeft, 944, -204);
        page.Tool("OffTool", "next").At(Anchor.UpperLeft, 1048, -204).Interactable = false;

        Heading(T("Answers", "أجوبة"), 40, 344);
        PieceState[] states = [PieceState.ToUse, PieceState.Chosen, PieceState.Right, PieceState.Wrong];
        for (var i = 0; i < 4; i++)
        {
            var answer = page.Answer("Answer" + i, i == 3 ? T("Le chien", "الكَلْبُ") : T("Le chat", "القِطَّةُ")).At(Anchor.UpperLeft, 40 + i * 290, -398);
            answer.State = states[i];
            Caption(states[i].ToString(), 40 + i * 290, 510, 272);
        }
        Heading(T("Words and gaps", "كلمات وفراغات"), 40, 560);
        PieceState[] words = [PieceState.ToUse, PieceState.Held, PieceState.Gap, PieceState.Target, PieceState.Placed, PieceState.Right];
        for (var i = 0; i < 6; i++)
        {
            var word = page.Word("Word" + i, T("maison", "بَيْتٌ")).At(Anchor.UpperLeft, 40 + i * 196, -616).Size(180, 84);
            word.State = words[i];
            word.MarkSize = 0;
            if (words[i] is PieceState.Gap or PieceState.Target) word.Label!.Value = "";
            if (words[i] == PieceState.Held) word.Turned(4).Scaled(1.06f);
            Caption(words[i].ToString(), 40 + i * 196, 706, 180);
        }
        Heading(T("Question lanterns", "فوانيس الأسئلة"), 40, 760);
        LanternState[] lamps = [LanternState.Right, LanternState.Wrong, LanternState.Now, LanternState.ToCome];
        for (var i = 0; i < 4; i++) Lantern.Build(page, "Lantern" + i, i + 1).At(Anchor.UpperLeft, 52 + i * 114, -820).State = lamps[i];

        Heading(T("Inputs", "حقول"), 1240, 18);
        page.Entry("Name", T("Name", "الاسم")).At(Anchor.UpperLeft, 1240, -72).Size(304, 88);
        page.Entry("Focus", "").At(Anchor.UpperLeft, 1568, -72).Size(304, 88).Field.Value = T("Yas", "يا");
        var valid = page.Entry("Valid", "").At(Anchor.UpperLeft, 1240, -204).Size(304, 88);
        valid.Field.Value = T("Yasmine", "ياسمين");
        valid.State = EntryState.Valid;
        var wrong = page.Entry("Wrong", "").At(Anchor.UpperLeft, 1568, -204).Size(304, 88);
        wrong.Field.Value = "20 12";

        Heading(T("Tabs, switches, progress", "تبويبات ومفاتيح"), 1240, 344);
        page.Tab("Now", T("Now", "الآن"), Look.Ink).At(Anchor.UpperLeft, 1240, -398).Width(108).Dress().Colours = new ButtonLook(Look.Ink, SKColors.Transparent, Look.Paper);
        page.Tab("Next", T("Next", "التالي")).At(Anchor.UpperLeft, 1362, -398).Width(108);
        page.Tab("Done", T("Done", "تمّ")).At(Anchor.UpperLeft, 1484, -398).Width(118).Badge(2);
        page.Switch("On", true).At(Anchor.UpperLeft, 1640, -405);
        page.Switch("Off").At(Anchor.UpperLeft, 1764, -405);
        page.Image("Star", inScene.Host.Pictures.Get("star")).At(Anchor.UpperLeft, 1240, -512).Size(44, 44);
        var bar = page.Progress("Progress").At(Anchor.UpperLeft, 1302, -520).Size(490, 28);
        bar.FromRight = inArabic;
        bar.Value = 0.64f;
        page.Text("Percent", "64%", 30, 800, Look.Ink, TextAnchor.MiddleRight).At(Anchor.UpperLeft, 1792, -514).Size(80, 40);
        page.Knob("Volume", 0, 1).At(Anchor.UpperLeft, 1302, -574).Size(570, 56).Value = 0.58f;
        page.Counter("Doughnuts", "doughnut", 12).At(Anchor.UpperLeft, 1240, -652);
        page.Counter("Coins", "coin", 340).At(Anchor.UpperLeft, 1387, -652);
        page.Chip("Year", T("Year 3", "السنة 3")).Object.Parent!.Get<Box>()!.At(Anchor.UpperLeft, 1560, -660);

        Heading(T("Colours", "ألوان"), 1240, 760);
        SKColor[] colours = [Look.Ink, Look.Sun, Look.Lagoon, Look.Leaf, Look.Coral, Look.Locked, Look.Sand];
        for (var i = 0; i < 7; i++) page.Box("Colour" + i, colours[i], 20).At(Anchor.UpperLeft, 1240 + i * 91, -816).Size(80, 80);
        for (var i = 0; i < 6; i++)
        {
            var swatch = page.Box("Subject" + i, Look.Subjects[i].Face, 20).At(Anchor.UpperLeft, 1240 + i * 106, -944).Size(94, 60);
            swatch.LipColor = Look.Subjects[i].Lip;
            swatch.Lip = 8;
        }
    }
}
