/*
 * Edits a path of arrows that model.textA keeps as symbols joined by '#'. The list behind Way is
 * parsed on first use and is the working copy from then on: the arrow buttons append to it, and
 * the delete button replaces it. Both then call Save, which redraws the holder, writes the text
 * and reports the change. Show needs the holder and the delete button, so it may run only when
 * both have been built.
 */
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The field for the path that pupils have to find, as a list of arrows. Every change is saved at once.</summary>
public sealed class ArrowsGenerator() : QuizFieldBase()
{
    List<ArrowType>? way;
    ArrowsHolder holder = null!;
    Button delete = null!;

    List<ArrowType> Way => way ??= Read();

    protected override QuizFieldDataType All => QuizFieldDataType.TextA;
    protected override QuizFieldDataType Filled() => Way.Count > 0 ? QuizFieldDataType.TextA : QuizFieldDataType.None;

    /// <summary>
    /// Reading ends at the first unknown symbol, so the list holds just the arrows before it. A
    /// null or empty text gives an empty path.
    /// </summary>
    List<ArrowType> Read()
    {
        var found = new List<ArrowType>();
        foreach (var symbol in (model.textA ?? "").Split('#', StringSplitOptions.RemoveEmptyEntries))
        {
            if (ArrowBlock.TypeOf(symbol) is not { } type)
            {
                GameHost.Current.Log.Error(ExceptionHandler.NotFound("Saved Arrow Symbol", symbol, "FieldData"));
                break;
            }
            found.Add(type);
        }
        return found;
    }

    protected override void Lay(FieldHeading inHeading)
    {
        // These buttons have the same order in every language.
        foreach (var type in (ArrowType[])[ArrowType.Right, ArrowType.Up, ArrowType.Left, ArrowType.Down])
            Push(type.ToString(), "arrow", StaffLook.Outline, 90 * (int)type).OnClick += () =>
            {
                Way.Add(type);
                Save();
            };
        delete = Push("Delete steps", "erase", StaffLook.White with { Text = Look.CoralLip }, 0);
        delete.OnClick += Delete;
    }

    /// <summary>
    /// The angle turns the picture, so one arrow glyph serves all four directions in steps of 90.
    /// </summary>
    Button Push(string inName, string inGlyph, ButtonLook inLook, float inAngle)
    {
        var button = Row.Put(Row.Inside().StaffTool(inName, inGlyph, inLook).Size(80, StaffLook.Control));
        button.Dress().Picture!.Turned(inAngle);
        return button;
    }

    public override void SpecificInitialize(List<FieldsValidation>? inValidation, FieldHeading inHeading)
    {
        base.SpecificInitialize(inValidation, inHeading);
        holder = ArrowsHolder.Build(this.Inside(), Edge);
        holder.OnSelection += ShowSelection;
        MLSystem.OnLanguageChanged += Mirror;
        Show();
    }

    void Mirror(Language inLanguage) => Show();

    void Show()
    {
        holder.Show(Way);
        ShowSelection();
    }

    /// <summary>
    /// Runs after each rebuild as well as after each click, because a rebuild replaces the arrows
    /// that hold the selection.
    /// </summary>
    void ShowSelection() => delete.Interactable = holder.Arrows.Any(static arrow => arrow.IsSelected);

    void Delete()
    {
        // The holder lists its arrows in path order, so the unselected ones form the new path:
        // Right, Up, Left with Up selected becomes Right, Left.
        way = [.. holder.Arrows.Where(static arrow => !arrow.IsSelected).Select(static arrow => arrow.Type)];
        Save();
    }

    void Save()
    {
        Show();
        model.textA = string.Join('#', Way.Select(static type => ArrowBlock.LetterOf(type)));
        ReportChange(QuizFieldEvents.OnTextAChanged, model.textA);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        // Without this, the language event would keep a reference to the released field and go on
        // calling it.
        MLSystem.OnLanguageChanged -= Mirror;
    }
}
