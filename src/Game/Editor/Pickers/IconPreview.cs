/*
 * Shows the details of one picture and lets an author rename it. Build creates the dialog, with
 * Facts adding the lines that can only be read, and Show copies a record into it. SaveNewName
 * sends the typed name, and only the reply changes the record, raises OnRenamed and closes the
 * dialog. Show must run before a save, because it sets the record that is renamed.
 */
using System.Globalization;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>The dialog that shows the details of a picture in the library and renames the picture.</summary>
public sealed class IconPreview : StaffDialog
{
    const float Side = 720;

    Image spriteIcon = null!;
    InputDress iconTitle = null!;
    Text iconId = null!, atlasReference = null!, iconCategory = null!;
    IconModel icon = null!;

    /// <summary>Raised when the back-end has stored the new name.</summary>
    public event Action? OnRenamed;

    public static IconPreview Build(Builder inScene)
    {
        var view = inScene.StaffDialog<IconPreview>("IconPreview", "Picture", Side, Side, 11);
        view.Cross(() => view.ClosePanel());
        var inside = view.Card.Inside();
        view.spriteIcon = inside.Box("Plate", StaffLook.Page, 24).At(Anchor.Top, 0, -94).Size(220, 220).Inside().Image("Picture").Size(140, 140);
        view.iconTitle = inside.StaffEntry("New name", "A picture is found by its name").Edge(Anchor.Top, StaffLook.Control, Edge, Edge, 360).Labelled("Name");
        // This only marks a blank name while it is typed; SaveNewName tests again and refuses to
        // send it.
        view.iconTitle.Field.OnChanged += name => view.iconTitle.State = string.IsNullOrWhiteSpace(name) ? EntryState.Wrong : EntryState.Plain;
        view.iconTitle.Field.OnSubmitted += _ => view.SaveNewName();
        view.iconId = Facts.Line(inside, "Number", 436, Edge);
        view.atlasReference = Facts.Line(inside, "Sheet", 488, Edge);
        view.iconCategory = Facts.Line(inside, "Category", 540, Edge);
        inside.StaffPush("Save", "Save", StaffLook.Next, "check").At(Anchor.LowerRight, -Edge, 24).OnClick += view.SaveNewName;
        return view;
    }

    public void Show(IconModel inIcon)
    {
        icon = inIcon;
        spriteIcon.Picture = inIcon.sprite.OrNull();
        iconTitle.Field.Value = inIcon.name;
        iconId.Value = inIcon.id.ToString(CultureInfo.InvariantCulture);
        atlasReference.Value = inIcon.atlasReference;
        iconCategory.Value = inIcon.category.ToString(CultureInfo.InvariantCulture);
        // The dialog doesn't close together with the picker, because a name that is being typed would be lost.
        OpenPanel();
    }

    void SaveNewName()
    {
        // Both values are held here because Show can put another picture into the dialog before
        // the reply arrives, and the reply belongs to the picture that was sent.
        var (renamed, name) = (icon, iconTitle.Field.Value);
        if (string.IsNullOrWhiteSpace(name))
        {
            iconTitle.Field.Focus();
            return;
        }
        // The comparison is exact: an unchanged name closes the dialog without a request, but a
        // change of case or an added space is sent.
        if (renamed.name == name)
        {
            ClosePanel();
            return;
        }
        var form = renamed.ToForm();
        // The name goes into the form and not yet into the record, so a failed request leaves the
        // record with its old name and the dialog open.
        form["name"] = name;
        DataBaseManager.SendRequest(Records.Once(DataBaseManager.CreatePostRequest(ApiList.UpdateIcon(renamed.id)), form), reply =>
        {
            // The record takes the name from the reply, not the typed one, and does so even if the
            // dialog is gone.
            renamed.name = Json.Read<IconModel>(reply).name;
            if (!this.IsAlive()) return;
            OnRenamed?.Invoke();
            // If the dialog shows another picture by now, it stays open so that work on that one
            // goes on.
            if (icon == renamed && IsOpen) ClosePanel();
        }, error => Host.Log.Error("error occured while saving changes : " + error));
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnRenamed = null;
    }
}

static class Facts
{
    /// <summary>Adds a line with one detail of a record, below a thin rule, and returns the text for its value.</summary>
    public static Text Line(Builder inInside, string inName, float inTop, float inEdge)
    {
        // Build places its lines at 436, 488 and 540, which is this height apart, so a change here
        // needs new positions there.
        const float Height = 52, Start = 190;
        var line = inInside.Group(inName).Edge(Anchor.Top, Height, inEdge, inEdge, inTop);
        line.Inside().Box("Rule", StaffLook.Line).Edge(Anchor.Top, 1);
        line.Inside().Text("Caption", inName, StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).Fill();
        var fact = line.Inside().Text("Fact", "", StaffLook.CaptionSize, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(Start, 0, 0, 0);
        fact.Overflow = TextOverflow.Ellipsis;
        return fact;
    }
}
