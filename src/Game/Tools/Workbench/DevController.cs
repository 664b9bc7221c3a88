using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tools.Workbench;

/// <summary>Converts texts of old exercises to the present format, step by step, so that developers see why a text looks as it does.</summary>
public sealed class DevController : Component
{
    public PhraseSplitConverter phraseSplit = null!;
    public MathText mathText = null!;

    /// <summary>
    /// Converts sentences with gaps. In old texts "&amp;" ended an answer and "@" the text between two answers; today it is the other way round.
    /// </summary>
    public sealed class PhraseSplitConverter
    {
        const string Apart = "\n \n \n";

        public Text displayText = null!;
        public string originalString = "", decoyWord = "";
        public List<string> stringIterations = [];

        public void FixString()
        {
            stringIterations = [];
            var text = originalString;
            void Step(string inWhat, string inResult)
            {
                text = inResult;
                stringIterations.Add($"<color=green>{inWhat}</color>");
                stringIterations.Add(text);
            }
            Step("Remove: #", text.Replace("#", "", StringComparison.Ordinal));
            Step("Replace: @ with: ~", text.Replace('@', '~'));
            Step("Replace: & with: @", text.Replace('&', '@'));
            Step("Replace: ~ with: &", text.Replace('~', '&'));
            Step("Add static word end(&) to line end(_)", text);
            if (text.Length > 0 && text[^1] is not ('#' or '&' or '@')) Step("Add static word end(&) to end of phrase", text + "&");
            displayText.Value = originalString + Apart + string.Concat(stringIterations.Select(static entry => entry + Apart));
        }

        public void FixDecoy() => displayText.Value = decoyWord.Replace("##", "&", StringComparison.Ordinal);
    }

    /// <summary>Splits a calculation of an old exercise into its pieces.</summary>
    public sealed class MathText
    {
        public CustomGridLayout holder = null!;
        public string input = "", convertedInput = "";
        public string[] splitOutput = [];
        public List<MultiStyleText> generatedWords = [];

        public void FixSplitors() => convertedInput = input.Replace("_", "", StringComparison.Ordinal).Replace('&', '@');
        public void SplitWords() => splitOutput = convertedInput.Split('@', StringSplitOptions.RemoveEmptyEntries);

        public void GenerateWords()
        {
            foreach (var word in generatedWords) word.Object.Destroy();
            generatedWords = [];
            foreach (var piece in splitOutput)
            {
                var word = holder.Inside().Text("Word", "", 40, 700, Look.Ink).Size(100, 60).Object.Add<MultiStyleText>();
                word.SetText(piece.Trim(), MultiTypeText.Math, LayoutType.RTL);
                word.SetAutoWidth();
                generatedWords.Add(word);
            }
            holder.UpdateLayout();
        }
    }
}
