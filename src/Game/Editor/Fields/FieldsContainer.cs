using Norvel.App;
using Norvel.Engine;

namespace Norvel.Editor.Fields;

/// <summary>The fields of the question being written, one below the other. It is as high as they are, so it can lie in a longer page.</summary>
public sealed class FieldsContainer : AppPanel
{
    /// <summary>As wide as what it is put into; hangs from its top.</summary>
    public static FieldsContainer Build(Builder inInside)
    {
        var rows = inInside.Column("Fields", 14).Edge(Anchor.Top, 0).Fitted(inWidth: false);
        return rows.Object.Add<FieldsContainer>();
    }
}
