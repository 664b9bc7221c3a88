using System.Text.RegularExpressions;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Editor.Fields;
using Norvel.Exercises;

namespace Norvel.Content.Building;

/// <summary>Makes the stored records of a question's fields.</summary>
sealed partial class FieldBuilder(ChapterDesk inChapter, TemplateName inKind, KindSource inTemplate, PicturePlaces inPlaces)
{
    /// <summary>Subtitles of a story are timed for a narration of this length.</summary>
    const int StorySeconds = 10;

    /// <summary>The words that the question's paragraph asks for.</summary>
    List<string> answers = [];
    Crossword? crossword;

    /// <summary>The field being built, for the faults.</summary>
    string name = "";

    readonly HashSet<int> unspoken = [];
    readonly Dictionary<int, string> said = [];

    [GeneratedRegex("[,،] ")]
    private static partial Regex Commas();

    /// <summary>Whether something stands where another thing belongs.</summary>
    public bool HasStranger { get; private set; }

    /// <summary>The numbers of the fields whose voice has yet to be recorded.</summary>
    public IReadOnlySet<int> Unspoken => unspoken;

    /// <summary>By the number of its field, what a voice says in place of the text.</summary>
    public IReadOnlyDictionary<int, string> Said => said;

    /// <param name="inName">What its faults call it, such as "field 3".</param>
    /// <param name="inForm">What it should be.</param>
    public Field Add(Question inQuestion, FieldSource inSource, QuizFieldsType inSlot, int inIndex, string inName, FieldForm inForm)
    {
        name = inName;
        var field = new Field
        {
            id = inQuestion.id * 100 + inQuestion.fields.Count + 1, questionId = inQuestion.id, templateId = inQuestion.templateId, index = inIndex,
            // An author who fills in a table gets its answers as check boxes.
            type = QuizFieldHelper.GetQuizFieldType(inSlot == QuizFieldsType.Tab_C1 ? QuizFieldsType.Toggle : inSlot),
            textA = inChapter.Show(inSource.text), textB = inChapter.Show(inSource.text2), toggleA = inSource.right, fontFamily = inSource.font,
            // It points to nothing on a picture; WritePlace may change that.
            groupId = "0",
        };
        // No picture has a name with a blank, nor one of digits alone: that is something else in the wrong place.
        if (new[] { inSource.picture, inSource.picture2 }.FirstOrDefault(static picture => picture.Trim().Contains(' ') || picture != "" && picture.All(char.IsDigit)) is { } words)
            FaultOfStranger($"{name} \"{Faults.Short(words)}\" should be {inForm}");
        else
        {
            if (inSource.picture != "")
                field.iconA = inChapter.Picture(inSource.picture);
            // The first picture is the one on which all others lie.
            if (inIndex == 0 && field.iconA > 0)
                inPlaces.Begin(inSource.picture);
            if (inSource.picture2 != "")
                field.iconB = inChapter.Picture(inSource.picture2);
        }

        WriteWords(field, inSource, inSlot);
        AddVoices(field, inSource, inSlot);
        WritePlace(field, inSource, inSlot);
        CheckContent(inSource, inSlot, inForm);
        inQuestion.fields.Add(field);
        return field;
    }

    void WriteWords(Field inField, FieldSource inSource, QuizFieldsType inSlot)
    {
        var text = inSource.text;
        var signs = string.Concat(Separators.Of(inField.templateId, inSlot).Where(text.Contains));
        if (signs != "")
            Fault($"this kind of question can't show the sign{(signs.Length == 1 ? "" : "s")} {Separators.Named(signs)}: write \"{Faults.Short(text)}\" without");
        switch (inSlot)
        {
            case QuizFieldsType.WordsGenerator:
                var brackets = WordMarkup.BracketFaults(text).ToList();
                // A French "»" or "!" alone is nothing to tap on, and no word to part from others.
                (inField.textA, inField.audioData) = WordMarkup.Write(inKind is TemplateName.SelectWord or TemplateName.DisassembleSentence ? inChapter.Show(text) : text, inKind, word => brackets.Count > 0 ? 0 : inChapter.Voice(word));
                var pieces = WordMarkup.Split(text, inKind).Where(piece => piece.End != '_').ToList();
                brackets.ForEach(Fault);
                if (inKind is TemplateName.InstallPhrase or TemplateName.InstallPhraseDialogTemplate or TemplateName.DisassembleSentence)
                {
                    answers = [text, .. pieces.Select(piece => piece.Text)];
                    break;
                }

                answers = pieces.Where(piece => piece.End == '@').Select(piece => piece.Text).ToList();
                if (answers.Count == 0 && brackets.Count == 0 && !IsBlank(text) && !IsOfAnotherField(inSource, inSlot))
                    FaultOfStranger($"no word of \"{Faults.Short(text)}\" stands in brackets: put [ and ] around those to find, such as \"The [cat] sits.\"");
                break;
            case QuizFieldsType.DecoysGenerator:
                var extra = text.Split('|', StringSplitOptions.TrimEntries);
                foreach (var word in extra.Where(answers.Contains))
                    Fault($"the extra word \"{word}\" is an answer, too: put another one in its place");
                // Answers with a comma have wrong ones to match.
                if (!answers.Exists(Commas().IsMatch) && Array.Find(extra, Commas().IsMatch) is { } list)
                    Fault($"\"{Faults.Short(list)}\" would be one word: part wrong words with |, such as \"{Faults.Short(Commas().Replace(list, " | "))}\"");
                foreach (var word in extra.Where(static word => word.Contains('[')))
                    Fault($"wrong words stand without brackets: write \"{Faults.Short(word.Replace("[", "").Replace("]", ""))}\"");
                (inField.textA, inField.audioData) = WordMarkup.WriteDecoys(extra, word => inChapter.Voice(word));
                break;
            case QuizFieldsType.ExtraWord:
                inField.textA = WordMarkup.WriteBoard(text);
                if (Crossword.FaultOf(inField.textA) is { } wrong)
                    FaultOfStranger(wrong);
                else
                    crossword = new Crossword(inField.textA);
                break;
            case QuizFieldsType.Paragraph when inKind == TemplateName.CrossWords && !IsBlank(text):
                inField.textA = inChapter.Show(Crossword.WithoutWords(text));
                // Across comes first.
                foreach (var fault in crossword?.FaultsOf(text, isDown: inField.index > 1) ?? [])
                    FaultOfStranger(fault);
                break;
            case QuizFieldsType.ArrowsGenerator:
                inField.textA = text.Replace(' ', '#');
                break;
        }
    }

    void AddVoices(Field inField, FieldSource inSource, QuizFieldsType inSlot)
    {
        if (inSource.says != "")
        {
            said[inField.id] = inSource.says;
            if (inChapter.IsMisspelt(inSource.text, inSource.says))
                Fault($"\"{inSource.text}\" is spoken as \"{inSource.says}\": which one is meant? Write it in both places");
            Speak(inField, inSource.says, inKind == TemplateName.Story ? StorySeconds : 0);
            return;
        }

        // Words carry their clips with them; the others have nothing to say.
        if (inKind is TemplateName.ViewPDF or TemplateName.CrossWords || inSlot is QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator
            or QuizFieldsType.ExtraWord or QuizFieldsType.ArrowsGenerator or QuizFieldsType.Toggle or QuizFieldsType.Font or QuizFieldsType.ToggleFont or QuizFieldsType.Tab_C1)
            return;
        if (FieldHeading.Of(inKind, inField.index, inSlot is QuizFieldsType.ChildToggleText or QuizFieldsType.ChildToggleImage) is { IsSilent: true } or { IsSought: true })
            return;
        Speak(inField, inSource.text);
        inField.textBVocal = inChapter.Voice(inSource.text2);
        if (inKind == TemplateName.SelectAudioTemplate && inSlot == QuizFieldsType.ToggleText && inField.textAVocal == 0 && !unspoken.Contains(inField.id))
            Fault($"nobody can speak \"{inSource.text}\": write how it is said, {{ \"text\": \"{inSource.text}\", \"says\": \"…\" }}");
    }

    void Speak(Field inField, string inText, int inSeconds = 0)
    {
        inField.textAVocal = inChapter.Voice(inText, inSeconds);
        if (inField.textAVocal == 0 && inText.Any(char.IsLetter))
            unspoken.Add(inField.id);
    }

    void WritePlace(Field inField, FieldSource inSource, QuizFieldsType inSlot)
    {
        var at = Place(inSource.at, "at", 2);
        if (inSource.pointsTo != "")
        {
            var point = Place(inSource.pointsTo.Replace('/', ' '), "pointsTo", 2);
            inField.groupId = FormattableString.Invariant($"{point[0]}/{point[1]}");
        }

        if (inSlot == QuizFieldsType.ParentImage)
        {
            inField.additionalData = LayoutBook.WritePlace(0, 0, 0, at[0], at[1], inSource.size);
            return;
        }

        // 0, 0 is stored where nobody has placed anything; what belongs there lies one unit beside.
        (inField.xPos, inField.yPos) = inSource.at != "" && at is [0, 0, ..] ? (1, 0) : (at[0], at[1]);
        if (inSource.zone == "")
            return;
        var zone = Place(inSource.zone, "zone", 3);
        inField.additionalData = LayoutBook.WritePlace(zone[0], zone[1], zone[2], 0, 0, 500);
    }

    /// <summary>What isn't given is 0.</summary>
    double[] Place(string inText, string inName, int inMost)
    {
        var numbers = Numbers.Read(inText) ?? [];
        if (inText != "" && (numbers.Length < 2 || numbers.Length > inMost))
            Fault($"\"{inName}\" should be {(inMost == 2 ? "two numbers" : "two numbers, or three with the rotation,")} such as {(inName == "pointsTo" ? "\"-48/-24\"" : "\"230 210\"")}, not \"{inText}\"");
        return [.. numbers, .. new double[inMost]];
    }

    /// <summary>A field without the thing it is there for would show an empty piece.</summary>
    void CheckContent(FieldSource inSource, QuizFieldsType inSlot, FieldForm inForm)
    {
        var needsPicture = inSlot is QuizFieldsType.Image or QuizFieldsType.ToggleImage or QuizFieldsType.ChildToggleImage or QuizFieldsType.ParentImage or QuizFieldsType.ImageImage
                or QuizFieldsType.ToggleImageText or QuizFieldsType.Tab_C1
            || inSlot == QuizFieldsType.ImageText && inKind is TemplateName.SortingPictures or TemplateName.ConnectImageToText;
        var needsText = inSlot is QuizFieldsType.Text or QuizFieldsType.TextText or QuizFieldsType.ToggleText or QuizFieldsType.Paragraph or QuizFieldsType.WordsGenerator
                or QuizFieldsType.ParentText or QuizFieldsType.ParentToggleTextField or QuizFieldsType.ArrowsGenerator or QuizFieldsType.ExtraWord
            || inSlot == QuizFieldsType.ImageText && inKind == TemplateName.ConnectImageToText
            || inSlot == QuizFieldsType.ChildToggleText && inKind is TemplateName.CorrectMistake or TemplateName.WriteOnPictures;
        var isOther = needsPicture && inSource.picture == ""
            || inSource.picture + inSource.picture2 != "" && !needsPicture && inSlot is not (QuizFieldsType.ImageText or QuizFieldsType.ImageABTextAB)
            || inKind is TemplateName.MathApproach or TemplateName.SelectNumber or TemplateName.SortingNumbers && inForm.Sample.Any(char.IsDigit) && !inSource.text.Any(char.IsNumber)
            || needsText && IsBlank(inSource.text) || inSlot == QuizFieldsType.TextText && IsBlank(inSource.text2)
            || inSlot == QuizFieldsType.ImageABTextAB && (inSource.picture == "" && IsBlank(inSource.text) || inSource.picture2 == "" && IsBlank(inSource.text2));
        var written = inSource.text + inSource.picture;
        if (inKind == TemplateName.MatchCards && inSlot == QuizFieldsType.Text && !IsBlank(written) && !inSource.text.Any(char.IsDigit))
            FaultOfStranger($"put {inForm.Sample} and a comma before \"{Faults.Short(written)}\": that place says for how many seconds all cards are seen at first");
        else if (isOther)
            FaultOfStranger($"{name} {(IsBlank(written) ? "is empty: it" : $"\"{Faults.Short(written)}\"")} should be {inForm}");
        else if (IsOfAnotherField(inSource, inSlot))
            FaultOfStranger($"{name} \"{Faults.Short(written)}\" should be {inForm}. A field before it may be missing. (If the words themselves are meant, write {{ \"text\": \"{Faults.Short(written)}\" }})");
        if (inSlot == QuizFieldsType.Toggle && (inSource.text != "" || inSource.children.Count > 0))
            FaultOfStranger($"{name} should be {inForm.Thing}: put {inForm.Sample} and a comma before \"{Faults.Short(written)}\"");
        if (inSlot == QuizFieldsType.ToggleFont && !FontTable.All.Exists(font => font.name == inSource.font))
            Fault($"the font \"{inSource.font}\" doesn't exist: write {string.Join(" or ", FontTable.All.Select(font => $"\"{font.name}\""))}");
        // Pupils may leave ° out, but whoever asks for degrees says so in the question.
        if (inKind == TemplateName.WriteNumber && !IsBlank(inSource.text) && (!TypedText.FitsKeys(inSource.text) || inSource.text.Contains('°')))
            Fault($"\"{inSource.text}\" can't be typed with the number keys: they have digits and + − × : / = < > . , (say the unit in the question)");
        if (inKind == TemplateName.ViewPDF)
            foreach (var address in new[] { inSource.text, inSource.text2 })
                inChapter.CheckAddress(address);
        if (inSlot == QuizFieldsType.ParentImage && inSource.size <= 0)
            Fault($"the picture \"{inSource.picture}\" has no \"size\" yet: write it such as {inForm.Sample}");
        CheckPlace(inSource, inSlot, inForm);
    }

    /// <summary>Where a field was forgotten, the next ones stand in the places of others: a picture's name would be read as a word.</summary>
    bool IsOfAnotherField(FieldSource inSource, QuizFieldsType inSlot)
    {
        if (!inSource.isShort || inSlot is not (QuizFieldsType.Text or QuizFieldsType.ToggleText or QuizFieldsType.Paragraph or QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator))
            return false;
        var takes = inTemplate.simpleTypes.Select(static slot => slot.type).ToList();
        var parts = inSource.text.Split(" = ", 2);
        // "cat" may be an answer, but no sentence.
        return takes.Exists(static type => type is QuizFieldsType.Image or QuizFieldsType.ImageImage) && (inSource.text.Contains('-') || inSlot == QuizFieldsType.WordsGenerator) && inChapter.IsPicture(inSource.text)
            || takes.Exists(static type => type is QuizFieldsType.ImageImage or QuizFieldsType.ImageText or QuizFieldsType.ToggleImageText or QuizFieldsType.Tab_C1) && parts.Length > 1 && parts.Any(part => inChapter.IsPicture(part.Trim()))
            || takes.Contains(QuizFieldsType.DecoysGenerator) && inSlot != QuizFieldsType.DecoysGenerator && inSource.text.Contains(" | ");
    }

    /// <summary>What belongs to a part of the picture needs a place there. The authoring tool gives it one to begin with; a file has to name it.</summary>
    void CheckPlace(FieldSource inSource, QuizFieldsType inSlot, FieldForm inForm)
    {
        (string Key, string Value)[] needed = (inKind, inSlot) switch
        {
            (TemplateName.SelectZoneTemplate, QuizFieldsType.ToggleText) or (TemplateName.SelectOnImageTemplate, QuizFieldsType.Text) or (TemplateName.DragMultipleImageTemplate, QuizFieldsType.ParentText) =>
                [("at", inSource.at), ("zone", inSource.zone)],
            (TemplateName.CompleteFields, QuizFieldsType.Text) => [("at", inSource.at), ("pointsTo", inSource.pointsTo)],
            (TemplateName.WriteOnPicture, QuizFieldsType.ToggleText) or (TemplateName.WriteOnPictures, QuizFieldsType.ParentImage or QuizFieldsType.ChildToggleText) => [("at", inSource.at)],
            _ => [],
        };
        var missing = needed.Where(static part => part.Value == "").Select(static part => part.Key).ToList();
        if (missing.Count > 0)
            inChapter.Fault($"\"{inSource.text}{inSource.picture}\" has no place {(inKind == TemplateName.WriteOnPictures ? "" : "on the picture ")}yet: it needs {string.Join(" and ", missing.Select(static key => $"\"{key}\""))}, such as {inForm.Sample}", $"{name}, {missing[0]}");
        else if (inPlaces.FaultOf(inSource, inSlot) is var (fault, key))
            inChapter.Fault($"{fault}. Mend \"{key}\" of \"{inSource.text}{inSource.picture}\"", $"{name}, {key}");
    }

    void FaultOfStranger(string inText)
    {
        HasStranger = true;
        Fault(inText);
    }

    void Fault(string inText) => inChapter.Fault(inText, name);

    static bool IsBlank(string inText) => string.IsNullOrWhiteSpace(inText);
}
