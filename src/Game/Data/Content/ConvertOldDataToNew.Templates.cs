using System.Text;

namespace Norvel.Data;

// The repairs for single templates. The numbers are the server's template ids.
partial class ConvertOldDataToNew
{
    void FixTemplate(QuestionModel inQuestion, Action<QuizFieldModel, Action<QuizFieldModel>>? inCreate)
    {
        var fields = inQuestion.Fields;
        switch (inQuestion.templateId)
        {
            // Only for pupils: staff may still be about to fill in the empty fields.
            case 1 when inCreate == null: // SelectPhrases
                inQuestion.Fields = fields.FindAll(field => field.HasTextA || field.HasAudioA);
                break;
            case 7: // ConnectImageToText
                foreach (var field in fields)
                    if (field.iconA == 0 && field.iconB != 0) field.iconA = field.iconB;
                break;
            case 11 or 12: // SortingPictures; 12 is an older id of it
                FixSwitch(inQuestion, inIsOn: inQuestion.templateId == 11, fields.Add, inCreate);
                inQuestion.templateId = 11;
                break;
            case 15: // InstallPhrase
                fields.ForEach(FixQuizFieldAudio);
                if (fields.Count > 0) fields[0].type = "fieldMaker";
                if (fields.Count > 1) fields[1].type = "text";
                break;
            case 30 or 31: // CompleteParagraphByWriting and CompleteParagraphBySentence
                var surplus = fields.FindIndex(field => field.index == 2);
                if (surplus >= 0 && fields.Count >= (inQuestion.templateId == 30 ? 3 : 4)) fields.RemoveAt(surplus);
                FixCompleteParagraphsTextA(inQuestion);
                break;
            case 41: // an older id of ConnectTextToText
                inQuestion.templateId = 6;
                break;
            case 51: // SelectImageDialogTemplate
                foreach (var field in fields)
                    if (field.type == "imageCheckBox") field.type = "toggleImageText";
                break;
            case 57: // WriteOnPicture
                foreach (var field in fields)
                    if (field.QFType == QuizFieldsType.ToggleText) field.toggleA = !field.toggleA;
                break;
            case 59: // DisassembleSentence
                fields.ForEach(FixQuizFieldAudio);
                break;
            case 60: // FillInTables
                FixSwitch(inQuestion, inIsOn: false, toggle => InsertFirst(inQuestion, toggle), inCreate);
                break;
        }
    }

    static QuizFieldModel NewToggle(QuestionModel inQuestion, bool inIsOn) =>
        new(inQuestion.id, inQuestion.templateId, 0) { type = "checkBox", groupId = "0", toggleA = inIsOn };

    /// <summary>Adds the switch that questions of this kind have now, if an older one lacks it.</summary>
    static void FixSwitch(QuestionModel inQuestion, bool inIsOn, Action<QuizFieldModel> inAdd, Action<QuizFieldModel, Action<QuizFieldModel>>? inCreate)
    {
        if (inQuestion.GetFieldByType(QuizFieldsType.Toggle) != null) return;
        var toggle = NewToggle(inQuestion, inIsOn);
        if (inCreate == null) inAdd(toggle);
        // Authors can edit this field, so the back-end must have it, too.
        // If the question has no fields at all, the authoring tool creates them when the question is opened.
        else if (inQuestion.Fields.Count > 0) inCreate(toggle, stored => InsertFirst(inQuestion, stored));
    }

    static void InsertFirst(QuestionModel inQuestion, QuizFieldModel inField)
    {
        inQuestion.Fields.Insert(0, inField);
        for (var i = 0; i < inQuestion.Fields.Count; i++) inQuestion.Fields[i].index = i;
    }

    /// <summary>Converts a question of the templates 30 and 31 from the stored markup to the one that is played.</summary>
    public void FixCompleteParagraphsTextA(QuestionModel inQuestionModel)
    {
        if (inQuestionModel.skipFixingData) return;
        DataLog.Debug("FixCompleteParagraphsTextA");
        foreach (var field in inQuestionModel.Fields)
        {
            FixQuizField(field);
            FixQuizFieldAudio(field);
        }
    }

    public void FixQuizField(QuizFieldModel inQuizField)
    {
        if (!inQuizField.HasTextA) return;
        if (inQuizField.QFType is QuizFieldsType.DecoysGenerator or QuizFieldsType.Text)
            inQuizField.textA = inQuizField.textA.Replace("##", "&").Replace('#', '&');
        if (inQuizField.QFType != QuizFieldsType.WordsGenerator) return;
        DataLog.Debug("---- Fix Symbols");
        inQuizField.textA = StoredContent.ReadParagraph(inQuizField.textA);
        DataLog.Debug("---- " + inQuizField.textA);
    }

    /// <summary>Fills in "no clip" for each word of a field from the time before voice clips existed.</summary>
    public void FixQuizFieldAudio(QuizFieldModel inQuizField)
    {
        if (!inQuizField.HasTextA || inQuizField.audioData != "") return;
        var audio = new StringBuilder();
        foreach (var sign in inQuizField.textA)
            if (sign is '&' or '@' or '#') audio.Append('0').Append(sign);
        if (inQuizField.textA[^1] is not ('&' or '@' or '#')) audio.Append('0');
        inQuizField.audioData = audio.ToString();
    }
}
