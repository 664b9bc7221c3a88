using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The text of a paragraph with gaps, the words of a sentence, or wrong words: piece by piece. Every change is written and saved as a whole.</summary>
public sealed class WordsGenerator(bool inIsMain) : QuizFieldBase()
{
    List<WordModel>? pieces;
    WordsInspector inspector = null!;
    WordsHolder holder = null!;
    WordModel? selected;

    List<WordModel> Words => pieces ??= [.. !inIsMain ? WordGaps.ReadDecoys(model) : WordGaps.ReadWords(model.textA, model.audioData, IsList)];

    /// <summary>Only words, which pupils bring into their order.</summary>
    bool IsList => template.templateName is TemplateName.InstallPhrase or TemplateName.InstallPhraseDialogTemplate;

    protected override QuizFieldDataType All => QuizFieldDataType.Words;
    /// <summary>Where the text is the question, it is complete when pupils can play it.</summary>
    protected override QuizFieldDataType Filled() => (inIsMain ? TemplatesSystem.WhatIsMissing(question) == null : Words.Count > 0) ? QuizFieldDataType.Words : QuizFieldDataType.None;

    protected override void Lay(FieldHeading inHeading)
    {
        var signs = Separators.Of(model.templateId, inIsMain ? QuizFieldsType.WordsGenerator : QuizFieldsType.DecoysGenerator);
        inspector = new WordsInspector(Row, !inIsMain ? [WordType.Decoy] : IsList ? [WordType.Word] : [WordType.Static, WordType.Field, WordType.Line], template.templateName, signs);
        inspector.OnSubmit += Submit;
        inspector.OnTyped += KeepPending;
        inspector.OnMove += Move;
        inspector.OnRefused += () => Need<EditorPopupsSystem>().Toast(Separators.Named(signs) + " can’t be used here");
    }

    public override void SpecificInitialize(List<FieldsValidation>? inValidation, FieldHeading inHeading)
    {
        base.SpecificInitialize(inValidation, inHeading);
        holder = WordsHolder.Build(this.Inside(), Edge);
        holder.OnClickWord += Click;
        holder.OnDelete += word => Need<EditorPopupsSystem>().YesOrNoWarning(EditorPopUpText.RemoveWord, () => Remove(word), null);
        // Another voice is saved without touching what is being typed.
        holder.OnChangeAudio += Write;
        MLSystem.OnLanguageChanged += Mirror;
        Select(null);
    }

    void Mirror(Language inLanguage) => Show();

    void Show() => holder.Show(Words, selected, inIsMain ? IsList ? "The sentence grows here, word by word." : "The text grows here, piece by piece." : "No wrong word yet.");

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
        // All pieces are stored as one text.
        inspector.Room = StaffLook.MostLetters - Words.Sum(word => word == inWord ? 0 : word.TextValue.Length + 1);
        inspector.Show(inWord, Words.IndexOf(inWord!), Words.Count);
        Show();
    }

    void Submit(string inText, WordType inType)
    {
        if (selected is { } word) (word.TextValue, word.Type) = (inText, inType);
        else Words.Add(new() { TextValue = inText, Type = inType });
        Save(null);
    }

    void Move(int inWay)
    {
        var (word, place) = (selected!, Words.IndexOf(selected!));
        inspector.End();
        Words.RemoveAt(place);
        Words.Insert(place + inWay, word);
        Save(word);
    }

    void Remove(WordModel inWord)
    {
        var next = selected == inWord ? null : selected;
        // What is typed into the piece itself goes with it.
        if (selected != inWord) inspector.End();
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
        (model.textA, model.audioData) = WordGaps.Write(Words);
        Tell(QuizFieldEvents.OnTextAChanged, model.textA);
    }

    /// <summary>Should the program end now, what stands in the line is part of the text.</summary>
    void KeepPending()
    {
        var words = Words.ToList();
        if (inspector.Pending is var (text, type))
        {
            var piece = new WordModel { TextValue = text, Type = type, AudioId = selected?.AudioId ?? 0 };
            if (selected == null) words.Add(piece);
            else words[words.IndexOf(selected)] = piece;
        }
        (model.textA, model.audioData) = WordGaps.Write(words);
        Note();
    }

    /// <summary>What stands in the line still belongs to the text.</summary>
    public override void EndEdit() => inspector.End();

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        MLSystem.OnLanguageChanged -= Mirror;
    }
}
