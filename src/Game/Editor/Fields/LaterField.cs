using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>A field that can't be changed here yet. What it holds stays as it is.</summary>
public sealed class LaterField() : QuizFieldBase()
{
    protected override QuizFieldDataType All => QuizFieldDataType.TextA;
    protected override QuizFieldDataType Filled() => model.HasTextA ? QuizFieldDataType.TextA : QuizFieldDataType.None;

    protected override void Lay(FieldHeading inHeading)
    {
        var word = model.HasTextA ? "Ready. It can be changed here later" : "Comes later";
        Row.Put(Row.Inside().Text("Later", word, StaffLook.TextSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).Height(StaffLook.Control), inStretches: true);
    }
}
