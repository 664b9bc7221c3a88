using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>
/// The field for a text that consists of pieces: a paragraph with gaps, the
/// words of a sentence, or wrong words. Every change saves all pieces together.
/// </summary>
public sealed class WordsGenerator(bool inIsMain) : QuizFieldBase()
{
    List<WordModel>? pieces;
    WordsInspector inspector = null!;
    WordsHolder holder = null!;
    WordModel? selected;

    List<WordModel> Words => pieces ??= [.. !inIsMain ? WordGaps.ReadDecoys(model) : WordGaps.ReadWords(model.textA, model.audioData, IsList)];

    /// <summary>Whether the pieces are single words, which pupils put into the right order.</summary>
    bool IsList => template.templateName is TemplateName.InstallPhrase or TemplateName.InstallPhraseDialogTemplate;

    protected override QuizFieldDataType All => QuizFieldDataType.Words;
    /// <summary>The main text counts as filled in when the question can be played, the wrong words as soon as there is one.</summary>
    protected override QuizFieldDataType Filled() => (inIsMain ? TemplatesSystem.WhatIsMissing(question) == null : Words.Count > 0) ? QuizFieldDataType.Words : QuizFieldDataType.None;

    protected override void Lay(FieldHeading inHeading)
    {
        var signs = Separators.Of(model.templateId, inIsMain ? QuizFieldsType.WordsGenerator : QuizFieldsType.DecoysGenerator);
        inspector = new WordsInspector(Row, !inIsMain ? [WordType.Decoy] : IsList ? [WordType.Word] : [WordType.Static, WordType.Field, WordType.Line], template.templateName, signs);
        inspector.OnSubmit += Submit;
        inspector.OnTyped += () =>
        {
            Keep();
            NoteTyping();
        };
        inspector.OnMove += Move;
        inspector.OnRefused += () => Need<EditorPopupsSystem>().Toast(Separators.Named(signs) + " can’t be used here");
    }

    public override void SpecificInitialize(List<FieldsValidation>? inValidation, FieldHeading inHeading)
    {
        base.SpecificInitialize(inValidation, inHeading);
        holder = WordsHolder.Build(this.Inside(), Edge);
        holder.OnClickWord += Click;
        holder.OnDelete += word => Need<EditorPopupsSystem>().YesOrNoWarning(
            $"Delete {(word.Type == WordType.Line ? "this line break" : Quotation.Of(word.TextValue))}?\n{EditorPopUpText.RemoveWord}", () => Remove(word), null, inForm: this);
        // When another voice is chosen, the text that is being typed stays in the input line.
        holder.OnChangeAudio += () =>
        {
            Write();
            Show();
        };
        MLSystem.OnLanguageChanged += Mirror;
        Select(null);
    }

    void Mirror(Language inLanguage) => Show();

    void Show()
    {
        inspector.ShowWays(Words.IndexOf(selected!), Words.Count);
        holder.Show(Words, selected, heading.VoicesIn(Words), inIsMain ? IsList ? "The sentence grows here, word by word." : "The text grows here, piece by piece." : "No wrong word yet.");
    }

    void Click(WordModel inWord)
    {
        var next = inWord == selected ? null : inWord;
        inspector.End();
        Select(next);
        inspector.Focus();
    }

    void Select(WordModel? inWord)
    {
        selected = inWord;
        // All pieces are stored as one text and share its maximum length.
        inspector.Room = StaffLook.MostLetters - Words.Sum(word => word == inWord ? 0 : word.TextValue.Length + 1);
        inspector.Show(inWord);
        Show();
    }

    void Submit()
    {
        pieces = Whole();
        Save(null);
    }

    void Move(int inWay)
    {
        var place = Words.IndexOf(selected!);
        inspector.End();
        (Words[place], Words[place + inWay]) = (Words[place + inWay], Words[place]);
        Save(Words[place + inWay]);
    }

    void Remove(WordModel inWord)
    {
        var place = selected == inWord ? -1 : Words.IndexOf(selected!);
        // Text that is being typed into the removed piece itself is discarded.
        if (selected != inWord) inspector.End();
        var next = Words.ElementAtOrDefault(place);
        Words.Remove(inWord);
        Save(next);
    }

    void Save(WordModel? inSelected)
    {
        Select(inSelected);
        Write();
    }

    void Write()
    {
        Keep();
        ReportChange(QuizFieldEvents.OnTextAChanged, model.textA);
    }

    void Keep() => (model.textA, model.audioData) = WordGaps.Write(Whole());

    /// <summary>Returns all pieces, with the text that is still in the input line: it is saved even before the author adds it.</summary>
    List<WordModel> Whole()
    {
        var (words, place) = (Words.ToList(), selected == null ? Words.Count : Words.IndexOf(selected));
        if (inspector.Pending is var (text, type))
        {
            // A line break has no text that could be changed, so the typed text becomes a new piece after it.
            if (selected is { Type: WordType.Line }) place++;
            else if (selected != null) words.RemoveAt(place);
            // Pupils tap, separate or order single words. A piece that is changed later isn't divided, so it can consist of several words, such as "New York".
            var isDivided = IsList || (template.templateName, type) is (TemplateName.SelectWord, WordType.Static) or (TemplateName.DisassembleSentence, WordType.Field);
            var parts = isDivided && selected is null or { Type: WordType.Line } ? WordGaps.WordsOf(text) : [text];
            words.InsertRange(place, parts.Select(part => new WordModel { TextValue = part, Type = type, AudioId = selected?.AudioId ?? 0 }));
        }
        if (inspector.BreaksLine) words.Insert(Math.Min(place + 1, words.Count), new() { Type = WordType.Line });
        return words;
    }

    /// <summary>Adds the text that is still in the input line to the pieces.</summary>
    public override void EndEdit() => inspector.End();

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        MLSystem.OnLanguageChanged -= Mirror;
    }
}
